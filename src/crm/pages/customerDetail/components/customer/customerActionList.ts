/*
 * Turns a customer record into the ordered items of a bottom action bar. The record's flags are
 * first reduced to a few conditions, then a table pairs each action with one of them or with a
 * fixed true, and the last step gives the columns their names. An action whose condition fails
 * stays in the result with `show` false, so the caller has to heed that flag.
 */
import type { ActionBarItem } from '@/components/common/BottomActionBar.vue'
import { contractText } from '@/config/businessTypes'
import { t } from '@/config/i18n'
import type { CustomerRecord } from '@/mixins/customerRecord'

/**
 * A tuple is matched by position: a new row must keep this order, and the last step must unpack it
 * in the same order.
 */
type Row = [type: string, text: string, icon: ActionBarItem['icon'], authority: string, show: boolean]

/** What can be done with a customer as it stands now. Whether the user has the right is the bar's question. */
export function customerActionList(record: CustomerRecord, ownId?: string): ActionBarItem[] {
  // A deleted customer gets no items, not even `attention` and `delete`, which are otherwise shown
  // in every state.
  if (record.isDeleted === 1) return []
  const { status, isAssign, isMake, isEdit, isShareEdit, userId } = record
  // A missing status counts as reviewed, since status 1 alone is excluded.
  const isReviewed = status !== 1
  // Owned and pooled exclude each other, and both are false when `isAssign` is neither 1 nor 0:
  // transfer, deal, giveup, allocation and get are then hidden together.
  const isOwned = isAssign === 1 && isReviewed
  const isPooled = isAssign === 0 && isReviewed
  const mayEdit = isEdit === 1 && isReviewed && status !== 3
  const mayShare = isShareEdit === 1 && userId === ownId

  const rows: Row[] = [
    ['follow', t('crm.writeFollowup'), 'tianjiagenjinjilu', 'crm/production/follow:add', isReviewed],
    ['attention', '关注', 'favorites', '', true],
    ['edit', t('common.update'), 'editor', 'crm/customer/customer:update', mayEdit],
    ['transfer', '转移', 'resonserate', 'crm/customer/customer:trans', isOwned],
    ['deal', '成交', 'trust', 'crm/customer/customer:deal', isOwned && isMake !== 1],
    ['contacts', t('crm.createContacts'), 'customer1', 'crm/customer/contacter:add', isReviewed],
    ['opportunity', '新建商机', 'money-tax-rebate', 'crm/customer/opportunity:add', isReviewed],
    ['quotation', '新建报价单', 'baojiadan', 'crm/customer/quotation:add', isReviewed],
    ['contract', `新建${contractText}`, 'zhengshuyanzhen', 'crm/contract:add', isReviewed],
    ['collection', '新建回款', 'money-finance-seller', 'crm/finance/collection:add', isReviewed],
    ['plan', '新建回款计划', 'money-quick-refund-plan', 'crm/finance/collection:add', isReviewed],
    ['ticket', '新建工单', 'image-text', 'ticket/ticketList:add', isReviewed],
    ['allocation', '分配', 'share', 'crm/customer/customerPool:trans', isPooled],
    ['get', '领取', 'customer-certified', 'crm/customer/customerPool:get', isPooled],
    ['giveup', '放弃', 'fangqi-01', 'crm/customer/customer:abandon', isOwned],
    ['share', '分享', 'fenxiang', '', mayShare],
    ['delete', t('common.delete'), 'ashbin', 'crm/customer/customer:del', true],
  ]
  return rows.map(([type, text, icon, authority, show]) => ({ type, text, icon, authority, show }))
}
