/** The company's knowledge: bases with trees of articles. */
import dayjs from 'dayjs'
import { staffToken } from '@/common/session'
import { appConfig } from '@/config/app'
import { createMarks } from '@/mixins/records/serverMarks'
import { withQuery } from '@/shell/address'
import { useScreen } from '@/shell/screen'
import { today } from '@/util/time'

export interface KnowledgeBase {
  id: string
  name: string
  /** The introduction. */
  content?: string
  /** To all members. */
  notice?: string
  authUserCount?: number
  pageCount?: number
  /** May be read by whoever has the link. */
  isOpen?: boolean | number
  modifierName?: string
  updateTime?: string
}

/** An article or a base that the user has to do with. */
export interface RecentItem {
  id: string
  title?: string
  objectName?: string
  knowledgeBaseName?: string
  recordTime?: string
  collectTime?: string
  /** 2: a base. */
  objectType?: number
  objectId?: string
}

/** Of articles. */
export const stars = createMarks(500)

const WEEK = 7

/** Within this month and the last one by days; whatever is older is just that. */
function ageOf({ recordTime, collectTime }: RecentItem): number {
  const time = dayjs(recordTime ?? collectTime)
  const now = dayjs(today())
  if (time.isSame(now, 'day')) return 0
  const days = now.diff(time.startOf('day'), 'day')
  const isThisMonth = time.isSame(now, 'month')
  return days <= (isThisMonth ? WEEK : WEEK - 1) ? 1 : 2
}

export const byAge = (items: RecentItem[]) =>
  ['今日', '最近一周', '更早以前'].map((name, age) => ({
    name,
    list: items.filter(item => ageOf(item) === age),
  }))

/** For whoever gets it: it carries no sign-in. */
export const shareLink = (screen: 'listData' | 'detail', id: string): string =>
  withQuery(`${appConfig.MOBILE_URL}/#/qwAssistant/pages/knowledge/${screen}`, { id, contentType: 'share' })

/** How the user came to a screen: through the app or by such a link, which needs no sign-in. */
export function useVisit() {
  const { query, isRoot } = useScreen()
  const isShared = query.contentType === 'share'
  const isGuest = isShared && !staffToken()
  return {
    isShared,
    isGuest,
    /** Below a guest's first screen there is only the login of the staff. */
    hasWayBack: !isGuest || !isRoot(),
    /** What the screens opened from here are told. */
    handedOn: isShared ? { contentType: 'share' } : {},
  }
}
