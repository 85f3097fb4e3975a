/*
 * Builds the items of a bottom action bar for one customer, in the order they are listed. A few
 * conditions drawn from the record decide the `show` of most items, while `attention` and `delete`
 * carry no `show` at all. Items that do not apply are still returned, with `show` false, and the
 * bar gets the authority string with those that have one.
 */
import type { ActionBarItem } from '@/components/common/BottomActionBar.vue'
import { contractText } from '@/config/businessTypes'
import { t } from '@/config/i18n'
import type { CustomerRecord } from '@/mixins/customerRecord'

/** What can be done with a customer as it stands now. Whether the user has the right is the bar's question. */
export function customerActionList(record: CustomerRecord, ownId?: string): ActionBarItem[] {
  // This comes before anything else, so a deleted customer yields an empty list and not a list of
  // hidden items.
  if (record.isDeleted === 1) return []
  const { status, isAssign, isMake, isEdit, isShareEdit, userId } = record
  // Named after the property it fills, so that items which need nothing more can use the shorthand
  // `show`.
  const show = status !== 1
  // Both this and the next condition need a status other than 1. For `{ status: 2, isAssign: 0 }`
  // the customer is pooled: `allocation` and `get` are shown, `transfer`, `deal` and `giveup` are
  // not.
  const isOwned = isAssign === 1 && show
  const isPooled = isAssign === 0 && show
  // Status 3 stops editing but leaves the creating actions, which depend on `show` alone.
  const mayEdit = isEdit === 1 && show && status !== 3
  const mayShare = isShareEdit === 1 && userId === ownId
  // Common start of the customer authorities. Follow-ups, contracts, finance and tickets lie
  // outside it and are written in full.
  const right = 'crm/customer'

  return [
    {
      type: 'follow',
      text: t('crm.writeFollowup'),
      icon: 'tianjiagenjinjilu',
      authority: 'crm/production/follow:add',
      show,
    },
    { type: 'attention', text: '关注', icon: 'favorites' },
    {
      type: 'edit',
      text: t('common.update'),
      icon: 'editor',
      authority: `${right}/customer:update`,
      show: mayEdit,
    },
    { type: 'transfer', text: '转移', icon: 'resonserate', authority: `${right}/customer:trans`, show: isOwned },
    { type: 'deal', text: '成交', icon: 'trust', authority: `${right}/customer:deal`, show: isOwned && isMake !== 1 },
    { type: 'contacts', text: t('crm.createContacts'), icon: 'customer1', authority: `${right}/contacter:add`, show },
    { type: 'opportunity', text: '新建商机', icon: 'money-tax-rebate', authority: `${right}/opportunity:add`, show },
    { type: 'quotation', text: '新建报价单', icon: 'baojiadan', authority: `${right}/quotation:add`, show },
    { type: 'contract', text: `新建${contractText}`, icon: 'zhengshuyanzhen', authority: 'crm/contract:add', show },
    { type: 'collection', text: '新建回款', icon: 'money-finance-seller', authority: 'crm/finance/collection:add', show },
    { type: 'plan', text: '新建回款计划', icon: 'money-quick-refund-plan', authority: 'crm/finance/collection:add', show },
    { type: 'ticket', text: '新建工单', icon: 'image-text', authority: 'ticket/ticketList:add', show },
    { type: 'allocation', text: '分配', icon: 'share', authority: `${right}/customerPool:trans`, show: isPooled },
    { type: 'get', text: '领取', icon: 'customer-certified', authority: `${right}/customerPool:get`, show: isPooled },
    { type: 'giveup', text: '放弃', icon: 'fangqi-01', authority: `${right}/customer:abandon`, show: isOwned },
    { type: 'share', text: '分享', icon: 'fenxiang', show: mayShare },
    { type: 'delete', text: t('common.delete'), icon: 'ashbin', authority: `${right}/customer:del` },
  ]
}
