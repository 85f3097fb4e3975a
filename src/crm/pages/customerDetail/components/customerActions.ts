/** What the user may do with a customer, and where the forms for what hangs on it are. */
import { computed, ref, shallowRef } from 'vue'
import { crmApi } from '@/api/crm'
import type { GlyphName } from '@/components/common/glyphs'
import type { DetailAction } from '@/components/crm/detail/RecordDetailPage.vue'
import { contractText } from '@/config/businessTypes'
import { t } from '@/config/i18n'
import type { CustomerRecord } from '@/mixins/customerRecord'
import { useRecordActions } from '@/mixins/recordActions'
import type { RecordDetail } from '@/mixins/recordDetail'
import { useScreen } from '@/shell/screen'
import { useRootStore } from '@/store/root'
import { navigateTo } from '@/util/navigate'
import type { CustomerLists } from './customerLists'
import type { TicketTemplate } from './TicketTemplateSheet.vue'

interface Colleague {
  id: string
  name: string
}

const createRoutes = {
  contacts: '/crm/pages/newContact/newContact',
  opportunity: '/crm/pages/createCustomer/createOpportunity',
  quotation: '/crm/pages/createCustomer/createQuotation',
  contract: '/crm/pages/newContract/newContract',
  collection: '/crm/pages/collection/editCollection',
  plan: '/crm/pages/collection/editPlan',
  invoice: '/crm/pages/newInvoice/newInvoice',
  invoiceInfo: '/crm/pages/newInvoiceInfo/newInvoiceInfo',
  addressee: '/crm/pages/newAddressee/newAddressee',
} as const

export type Creatable = keyof typeof createRoutes | 'ticket'

export function useCustomerActions(
  detail: RecordDetail<CustomerRecord>,
  lists: CustomerLists,
  reload: () => void,
) {
  const { id } = detail
  const { query } = useScreen()
  const root = useRootStore()
  const customer = () => ({ customerId: id, customerName: detail.name })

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
        send: (reason: string) => crmApi.abandonCustomer({ id, reason }),
        done: '操作成功',
        isSilent: true,
      },
      invoiceInfo: {
        ask: '确认删除开票信息？',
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

  /** Who takes the customer over: the last choice stands when the picker opens again. */
  const colleague = shallowRef<Colleague>()
  const handOver = shallowRef<'transfer' | 'allocation'>('transfer')
  const showColleagues = ref(false)

  function chooseColleague(kind: 'transfer' | 'allocation') {
    handOver.value = kind
    showColleagues.value = true
  }

  function handOverTo(userId: string, name: string) {
    colleague.value = { id: userId, name }
    showColleagues.value = false
    void operations.start(handOver.value, colleague.value)
  }

  const showAbandon = ref(false)
  const abandonReason = ref('')

  async function abandon() {
    if (await operations.start('giveup', abandonReason.value)) abandonReason.value = ''
  }

  const showTemplates = ref(false)

  const createTicket = ({ id: templateId, name: templateName, templateTypeId: typeId }: TicketTemplate) =>
    navigateTo('/tallwick/pages/addTicket/addTicket', { templateId, templateName, typeId, ...customer() })

  function create(kind: Creatable) {
    if (kind === 'ticket') {
      showTemplates.value = true
      return
    }
    const { agentId, agentName } = detail.record ?? {}
    navigateTo(createRoutes[kind], {
      ...customer(),
      ...(kind === 'contract' && { agentId, agentName }),
      ...(kind === 'invoice' && { type: '2' }),
    })
  }

  const writeFollowup = () =>
    navigateTo('/crm/pages/newFollowupRecord/newFollowupRecord', {
      ...customer(),
      dataType: 'customer',
      dataId: id,
      isTransferPlan: true,
    })

  const edit = () =>
    navigateTo('/crm/pages/createCustomer/createCustomer', { id, pageType: query.pageType ?? '' })

  const share = () => navigateTo('/crm/pages/customerDetail/share', { id })

  const actions = computed((): DetailAction[] => {
    const { record } = detail
    if (!record || record.isDeleted === 1) return []
    const { status, isAssign, isMake, isEdit, isShareEdit, userId } = record
    const isReviewed = status !== 1
    const isOwned = isAssign === 1 && isReviewed
    const isPooled = isAssign === 0 && isReviewed

    const creation = (type: Creatable, text: string, icon: GlyphName, authority: string): DetailAction => ({
      type,
      text,
      icon,
      authority,
      show: isReviewed,
      run: () => create(type),
    })

    return [
      {
        type: 'follow',
        text: t('crm.writeFollowup'),
        icon: 'tianjiagenjinjilu',
        authority: 'crm/production/follow:add',
        show: isReviewed,
        run: writeFollowup,
      },
      { type: 'attention', text: '关注', icon: 'favorites', run: detail.toggleFollow },
      {
        type: 'edit',
        text: t('common.update'),
        icon: 'editor',
        authority: 'crm/customer/customer:update',
        show: isEdit === 1 && isReviewed && status !== 3,
        run: edit,
      },
      {
        type: 'transfer',
        text: '转移',
        icon: 'resonserate',
        authority: 'crm/customer/customer:trans',
        show: isOwned,
        run: () => chooseColleague('transfer'),
      },
      {
        type: 'deal',
        text: '成交',
        icon: 'trust',
        authority: 'crm/customer/customer:deal',
        show: isOwned && isMake !== 1,
        run: () => operations.start('deal'),
      },
      creation('contacts', t('crm.createContacts'), 'customer1', 'crm/customer/contacter:add'),
      creation('opportunity', '新建商机', 'money-tax-rebate', 'crm/customer/opportunity:add'),
      creation('quotation', '新建报价单', 'baojiadan', 'crm/customer/quotation:add'),
      creation('contract', `新建${contractText}`, 'zhengshuyanzhen', 'crm/contract:add'),
      creation('collection', '新建回款', 'money-finance-seller', 'crm/finance/collection:add'),
      creation('plan', '新建回款计划', 'money-quick-refund-plan', 'crm/finance/collection:add'),
      creation('ticket', '新建工单', 'image-text', 'ticket/ticketList:add'),
      {
        type: 'allocation',
        text: '分配',
        icon: 'share',
        authority: 'crm/customer/customerPool:trans',
        show: isPooled,
        run: () => chooseColleague('allocation'),
      },
      {
        type: 'get',
        text: '领取',
        icon: 'customer-certified',
        authority: 'crm/customer/customerPool:get',
        show: isPooled,
        run: () => operations.start('get'),
      },
      {
        type: 'giveup',
        text: '放弃',
        icon: 'fangqi-01',
        authority: 'crm/customer/customer:abandon',
        show: isOwned,
        run: () => (showAbandon.value = true),
      },
      {
        type: 'share',
        text: '分享',
        icon: 'fenxiang',
        show: isShareEdit === 1 && userId === root.userInfo.id,
        run: share,
      },
      {
        type: 'delete',
        text: t('common.delete'),
        icon: 'ashbin',
        authority: 'crm/customer/customer:del',
        run: () => operations.start('delete'),
      },
    ]
  })

  return {
    operations,
    actions,
    create,
    colleague,
    showColleagues,
    handOverTo,
    showAbandon,
    abandonReason,
    abandon,
    showTemplates,
    createTicket,
  }
}
