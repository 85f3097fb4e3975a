/** What can be done with records. Actions that many kinds have in common look the same everywhere. */
import type { ActionBarItem } from './BottomActionBar.vue'
import { contractText } from '@/config/businessTypes'
import { t } from '@/config/i18n'
import type { GlyphName } from '@/config/glyphs'
import { jurisdiction } from '@/store/rights'

interface ActionLook {
  text: string
  icon: GlyphName
}

const commonLooks = () =>
  ({
    follow: { text: t('crm.writeFollowup'), icon: 'tianjiagenjinjilu' },
    attention: { text: '关注', icon: 'favorites' },
    edit: { text: t('common.update'), icon: 'editor' },
    del: { text: t('common.delete'), icon: 'ashbin' },
    get: { text: '领取', icon: 'customer-certified' },
    assign: { text: '分配', icon: 'share' },
    trans: { text: '转移', icon: 'resonserate' },
    abandon: { text: '放弃', icon: 'fangqi-01' },
    share: { text: '分享', icon: 'fenxiang' },
    contacts: { text: t('crm.createContacts'), icon: 'customer1' },
    opportunity: { text: '新建商机', icon: 'money-tax-rebate' },
    quotation: { text: '新建报价单', icon: 'baojiadan' },
    contract: { text: `新建${contractText}`, icon: 'zhengshuyanzhen' },
    collection: { text: '新建回款', icon: 'money-finance-seller' },
    plan: { text: '新建回款计划', icon: 'money-quick-refund-plan' },
    ticket: { text: '新建工单', icon: 'image-text' },
  }) satisfies Record<string, ActionLook>

type CommonAction = keyof ReturnType<typeof commonLooks>

interface Deed {
  /** Without this right the action is not offered. */
  authority?: string
  show?: boolean
  /** It has left a mark of the user's own, which stands. */
  isOn?: boolean
  run: () => unknown
}

export type RecordAction = Deed &
  ({ type: CommonAction } | ({ type: string; followedText?: string } & ActionLook))

/** They need nothing of the record, and take it as it stands. */
const marks = ['attention', 'collect', 'like', 'comment', 'reply']

export const needsRecord = ({ type }: RecordAction): boolean => !marks.includes(type)

/** The record allows it, and so do the user's rights. */
export const isOffered = ({ authority, show = true }: Pick<RecordAction, 'authority' | 'show'>): boolean =>
  show && (!authority || jurisdiction(authority))

export function barItems(actions: RecordAction[]): ActionBarItem[] {
  const looks: Partial<Record<string, ActionLook>> = commonLooks()
  return actions.map(action => ({ text: '', icon: 'ellipsis', ...looks[action.type], ...action }))
}
