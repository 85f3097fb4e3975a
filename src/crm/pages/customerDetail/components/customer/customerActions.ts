/** What can be done with a customer. */
import { crmApi } from '@/api/crm'
import type { CustomerRecord } from '@/components/crm/customerRecord'
import type { RecordAction } from '@/components/record/actions'
import type { RecordDetail } from '@/mixins/records/recordDetail'
import { useRootStore } from '@/store/root'
import type { CustomerForms } from './customerForms'

/**
 * The caller's part in two actions: `askReason` runs for `abandon` and `chooseTemplate` for
 * `ticket`, so neither sends a request from here.
 */
interface Sheets {
  askReason: () => void
  chooseTemplate: () => void
}

/**
 * Takes the helpers apart once and returns a function from record to actions. Requests are made
 * here, while the screens to open come from the forms and the dialogs from the sheets.
 */
export function useCustomerActions(
  { id, star, start, handOver }: RecordDetail<CustomerRecord>,
  { create, writeFollowup, edit, share }: CustomerForms,
  { askReason, chooseTemplate }: Sheets,
) {
  const root = useRootStore()

  const claim = () =>
    start({ ask: '确认领取客户？', send: () => crmApi.drawCustomer({ id }), done: '领取成功' })

  // Gives no `done` text, unlike the other requests here.
  const deal = () => start({ ask: '确认成交？', send: () => crmApi.customerMake({ id }) })

  const transfer = () =>
    handOver('选择转移人', {
      ask: ({ name }) => `确认将客户转移到【${name}】？`,
      send: user => crmApi.moveCustomerUser({ id, userId: user.id }),
      done: '转移成功',
    })

  // Shares the chooser's title with `transfer` but calls another endpoint. The list offers this
  // one for pooled customers and `transfer` for owned ones, so they never show together.
  const assign = () =>
    handOver('选择转移人', {
      ask: ({ name }) => `确认将客户分配到【${name}】？`,
      send: user => crmApi.customerAssign({ id, userId: user.id }),
      done: '分配成功',
    })

  // The one action here that names a `leave`: the list below is asked to load its data again, as
  // the customer is gone from it.
  const remove = () =>
    start({
      ask: '确认删除客户？',
      deletes: true,
      send: () => crmApi.deletCustomer([id]),
      done: '删除成功',
      leave: [{ key: 'getDataList' }],
    })

  // Works from the record it is given, so it has to be called again after a change. With `{
  // status: 3, isAssign: 1, isEdit: 1 }` the customer counts as reviewed and owned: `trans` is
  // shown, but `edit` is not, because status 3 rules out editing.
  return ({ status, isAssign, isMake, isEdit, isShareEdit, userId }: CustomerRecord): RecordAction[] => {
    const isReviewed = status !== 1
    const isOwned = isAssign === 1 && isReviewed
    const isPooled = isAssign === 0 && isReviewed
    const mayEdit = isEdit === 1 && isReviewed && status !== 3
    // The user's id is read from the store at each call, not when the actions are set up. Sharing
    // does not depend on the review status.
    const mayShare = isShareEdit === 1 && userId === root.knownUser.id
    // Supplies type, condition and handler for whatever is created under the customer. The
    // authority is added at each use because it does not follow from the type: `collection` and
    // `plan` share one.
    const creates = (
      type: 'contacts' | 'opportunity' | 'quotation' | 'contract' | 'collection' | 'plan',
    ) => ({
      type,
      show: isReviewed,
      run: () => create(type),
    })

    return [
      { type: 'follow', authority: 'crm/production/follow:add', show: isReviewed, run: writeFollowup },
      star,
      { type: 'edit', authority: 'crm/customer/customer:update', show: mayEdit, run: edit },
      { type: 'trans', authority: 'crm/customer/customer:trans', show: isOwned, run: transfer },
      {
        type: 'deal',
        text: '成交',
        icon: 'trust',
        authority: 'crm/customer/customer:deal',
        show: isOwned && isMake !== 1,
        run: deal,
      },
      { ...creates('contacts'), authority: 'crm/customer/contacter:add' },
      { ...creates('opportunity'), authority: 'crm/customer/opportunity:add' },
      { ...creates('quotation'), authority: 'crm/customer/quotation:add' },
      { ...creates('contract'), authority: 'crm/contract:add' },
      { ...creates('collection'), authority: 'crm/finance/collection:add' },
      { ...creates('plan'), authority: 'crm/finance/collection:add' },
      { type: 'ticket', authority: 'ticket/ticketList:add', show: isReviewed, run: chooseTemplate },
      { type: 'assign', authority: 'crm/customer/customerPool:trans', show: isPooled, run: assign },
      { type: 'get', authority: 'crm/customer/customerPool:get', show: isPooled, run: claim },
      { type: 'abandon', authority: 'crm/customer/customer:abandon', show: isOwned, run: askReason },
      { type: 'share', show: mayShare, run: share },
      { type: 'del', authority: 'crm/customer/customer:del', run: remove },
    ]
  }
}
