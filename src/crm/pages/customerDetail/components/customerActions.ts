/** What the user may do with a customer. */
import { computed, ref, shallowRef } from 'vue'
import { crmApi } from '@/api/crm'
import type { DetailAction } from '@/components/crm/detail/RecordDetailPage.vue'
import { contractText } from '@/config/businessTypes'
import { t } from '@/config/i18n'
import type { CustomerRecord } from '@/mixins/customerRecord'
import { useRecordActions } from '@/mixins/recordActions'
import type { RecordDetail } from '@/mixins/recordDetail'
import { useRootStore } from '@/store/root'
import { useCustomerForms, type Creatable } from './customerForms'
import type { CustomerLists } from './customerLists'

/**
 * The person picked to take a customer over: handOverTo builds it from the picker's answer, the id
 * goes to the server and the name into the question.
 */
interface Colleague {
  id: string
  name: string
}

const action = (
  type: string,
  text: string,
  icon: string,
  authority: string,
  show: boolean,
  run: () => unknown,
): DetailAction => ({ type, text, icon, authority, show, run })

export function useCustomerActions(
  detail: RecordDetail<CustomerRecord>,
  lists: CustomerLists,
  reload: () => void,
) {
  // Read once at setup, so the operations below stay bound to the customer this screen was opened
  // for.
  const { id } = detail
  const root = useRootStore()
  const forms = useCustomerForms(detail)

  const operations = useRecordActions(
    {
      delete: {
        ask: '确认删除客户？',
        send: () => crmApi.deletCustomer([id]),
        done: '删除成功',
        leave: [{ key: 'getDataList' }],
      },
      get: { ask: '确认领取客户？', send: () => crmApi.drawCustomer({ id }), done: '领取成功' },
      deal: { ask: '确认成交？', send: () => crmApi.customerMake({ id }) },
      transfer: {
        // What start is given reaches both ask and send, so the name in the question belongs to
        // the same colleague whose id is sent.
        ask: ({ name }: Colleague) => `确认将客户转移到【${name}】？`,
        send: (user: Colleague) => crmApi.moveCustomerUser({ id, userId: user.id }),
        done: '转移成功',
        isSilent: true,
      },
      allocation: {
        ask: ({ name }: Colleague) => `确认将客户分配到【${name}】？`,
        send: (user: Colleague) => crmApi.customerAssign({ id, userId: user.id }),
        done: '分配成功',
        isSilent: true,
      },
      giveup: {
        // Has no question of its own; the reason the user typed is handed to start and travels to
        // the server with the customer's id.
        send: (reason: string) => crmApi.abandonCustomer({ id, reason }),
        done: '操作成功',
        isSilent: true,
      },
      invoiceInfo: {
        ask: '确认删除开票信息？',
        // Expects the id of an invoice title, not of the customer, and names the list of titles as
        // what to load again afterwards.
        send: (titleId: string) => crmApi.delInvoiceInfo(titleId),
        done: '删除成功',
        reload: lists.invoiceTitles.load,
      },
      invoiceRecipients: {
        ask: '确认删除开票收件人？',
        send: (recipientId: string) => crmApi.delInvoiceRecipients(recipientId),
        done: '删除成功',
        reload: lists.recipients.load,
      },
    },
    reload,
  )

  // One value for all sheets, so at most one is open at a time; undefined means that none is.
  const sheet = ref<'colleagues' | 'reason' | 'templates'>()

  /** Who takes the customer over: the last choice stands when the picker opens again. */
  const colleague = shallowRef<Colleague>()
  // A plain variable, since handOverTo reads it at the moment of the answer and nothing else
  // depends on it. It has to be set before the picker opens, or the answer would start the
  // previous kind of hand-over.
  let handOver: 'transfer' | 'allocation' = 'transfer'

  function chooseColleague(kind: typeof handOver) {
    handOver = kind
    sheet.value = 'colleagues'
  }

  // Second half of a hand-over: chooseColleague has noted the kind and opened the picker, and this
  // receives the choice, closes the picker and starts the matching operation.
  function handOverTo(userId: string, name: string) {
    colleague.value = { id: userId, name }
    sheet.value = undefined
    void operations.start(handOver, colleague.value)
  }

  const reason = ref('')

  async function abandon() {
    // The text is emptied only after start has answered with success; otherwise it stays, so the
    // user can try again without retyping the reason.
    if (await operations.start('giveup', reason.value)) reason.value = ''
  }

  const actions = computed((): DetailAction[] => {
    // Read inside the computed, not once at setup, because the record may still be absent then and
    // may be replaced by a reload.
    const { record } = detail
    if (!record || record.isDeleted === 1) return []
    const { status, isAssign, isMake, isEdit, isShareEdit, userId } = record
    // A status of 1 holds back nearly everything: with status 1 and isAssign 1, isOwned is false,
    // and of the entries below just 'attention' is shown.
    const isReviewed = status !== 1
    // Owned and pooled exclude each other, and a record whose isAssign is neither 1 nor 0 is
    // neither of them.
    const isOwned = isAssign === 1 && isReviewed
    const isPooled = isAssign === 0 && isReviewed
    // Status 3 bars editing, yet leaves follow-ups, transfer and deal as they are.
    const mayEdit = isEdit === 1 && isReviewed && status !== 3
    const mayShare = isShareEdit === 1 && userId === root.userInfo.id

    const creation = (type: Creatable, text: string, icon: string, right: string) =>
      action(type, text, icon, right, isReviewed, () => forms.create(type))

    return [
      action(
        'follow',
        t('crm.writeFollowup'),
        'tianjiagenjinjilu',
        'crm/production/follow:add',
        isReviewed,
        forms.writeFollowup,
      ),
      action('attention', '关注', 'favorites', '', true, detail.toggleFollow),
      action('edit', t('common.update'), 'editor', 'crm/customer/customer:update', mayEdit, forms.edit),
      action('transfer', '转移', 'resonserate', 'crm/customer/customer:trans', isOwned, () =>
        chooseColleague('transfer'),
      ),
      action('deal', '成交', 'trust', 'crm/customer/customer:deal', isOwned && isMake !== 1, () =>
        operations.start('deal'),
      ),
    ]
  })
}
