/** The star by which a user follows a CRM record. The server only knows how to turn it over. */
import { crmApi } from '@/api/crm'
import { showToast } from '@/shell/feedback'
import { debounce } from '@/util/timing'

export type Followable = 'customer' | 'contacts' | 'opportunity' | 'clue'

const QUIET_TIME = 200

interface FollowMark {
  wanted: boolean
  /** Counts the quiet time anew. */
  wait: () => void
  /** What the server holds in the end. */
  settled: Promise<boolean>
}

const marks = new Map<string, FollowMark>()
/** Where a change was refused the star stands as the user set it, and the server holds this. */
const refused = new Map<string, boolean>()

/**
 * Gives a record's mark the state that its screen shows already, once the taps have paused. Answers the state
 * that the server holds then: another one when the change was refused.
 */
export function updateAttention(object: Followable, id: string, isFollow: boolean): Promise<boolean> {
  const key = `${object}/${id}`
  const mark = marks.get(key) ?? startMark(key, object, id, refused.get(key) ?? !isFollow)
  mark.wanted = isFollow
  mark.wait()
  return mark.settled
}

function startMark(key: string, object: Followable, id: string, held: boolean): FollowMark {
  const mark = { wanted: held } as FollowMark
  const quiet = new Promise<void>(resolve => (mark.wait = debounce(resolve, QUIET_TIME)))
  mark.settled = quiet.then(async () => {
    while (mark.wanted !== held && (await turnOver(object, id))) {
      held = !held
      showToast(held ? '关注成功!' : '取消关注成功！', { icon: 'success' })
    }
    marks.delete(key)
    if (held === mark.wanted) refused.delete(key)
    else refused.set(key, held)
    return held
  })
  marks.set(key, mark)
  return mark
}

/** The request client tells the user why it failed. */
const turnOver = (object: Followable, id: string): Promise<boolean> =>
  crmApi[`${object}Attention`]({ id }).then(
    ({ success }) => success === 0,
    () => false,
  )
