/**
 * A customer while it is created or edited. Opened from an agent or a partner, the new customer becomes theirs,
 * and customers that exist already can be linked to them instead.
 */
import { ref, shallowRef } from 'vue'
import { crmApi } from '@/api/crm'
import type { RegistryEntry } from '@/mixins/forms/definedForm'
import { useFlowAssignees } from '@/mixins/forms/flowAssignees'
import { useMapping } from '@/mixins/forms/mapping'
import { useRecordForm, type FormReply } from '@/mixins/forms/recordForm'
import type { ScreenCall } from '@/mixins/screens/backToFun'
import { toPc } from '@/mixins/screens/toPc'
import { useSubmit } from '@/mixins/server/submit'
import { useScreen } from '@/shell/screen'
import type { AssignNode } from '@/util/assignNodes'
import type { DefineFormContentVo } from '@/util/defineForm/model'
import { navigateTo } from '@/util/navigate'
import { showMessage } from '@/util/toasts'
import { getInformationCompletion, withoutSecondName, withSecondName } from './customerValues'

/** Through whom the customer came. */
interface Channel {
  channel?: 'agent' | 'deputy' | null
  agentId?: string | null
  deputyId?: string | null
}

interface StoredCustomer extends Channel, Partial<RegistryEntry> {
  source?: string
  /** The owner. */
  userId?: string
  status?: number
  /** Who was to approve it, by step. */
  flowTaskIn?: Record<string, unknown> | null
}

interface CustomerReply extends FormReply {
  customer?: StoredCustomer | null
  /** The steps of the approval whose handlers the user names. */
  flowTaskIn?: AssignNode[] | null
}

const REJECTED = 3

/** Where both are named, the partner counts. */
function channelOf({ channel, agentId, deputyId }: Channel) {
  const named = deputyId ? 'deputy' : agentId ? 'agent' : channel
  return { channel: named || 'agent', agentId: agentId || '', deputyId: deputyId || '' }
}

export function useCustomerForm() {
  const { query } = useScreen()
  const { id = '', pageType = '', pc: isPc = '' } = query
  const isPool = pageType === 'customerPool'
  const opener = channelOf({ agentId: query.agentId, deputyId: query.deputyId })
  const openerId = opener.deputyId || opener.agentId

  const assignees = useFlowAssignees()
  const { submit, isBusy } = useSubmit()

  /** "1": the customer of this form; "2": existing ones, to be linked to whom the screen was opened from. */
  const formType = ref<'1' | '2'>('1')
  const customerIdList = shallowRef<string[]>([])
  /** What the form sends, but does not show. */
  let unseen = { ...opener, userId: '', source: 'app' }

  const { form, state, load, ...record } = useRecordForm<CustomerReply>({
    name: 'customer',
    id,
    request: () => crmApi.addCustomerList({ customerId: id }),
    prepare({ customer, flowTaskIn }) {
      if (!id || customer?.status === REJECTED) assignees.ask(flowTaskIn ?? [], customer?.flowTaskIn ?? {})
      return customer ? takeOver(customer) : mapping.fill(opener.channel, openerId)
    },
  })
  /** A new customer starts from what is known of whom it was opened from. */
  const mapping = useMapping(form, 'customer')

  function takeOver(customer: StoredCustomer): void {
    const { entryMode, creditCode, businessMsg, userId = '', source = '' } = customer
    unseen = { ...channelOf(customer), userId, source }
    Object.assign(form.registry, {
      entryMode: entryMode || 'enter',
      creditCode: creditCode || '',
      businessMsg: businessMsg ?? null,
    })
    const name = form.findBySystemField('name')
    const second = form.findBySystemField('secondName')
    if (name) name.defineFormContent = withoutSecondName(name.defineFormContent, second?.defineFormContent)
  }

  function complaint(): string {
    if (!form.registry.isTyc) return '请先搜索客户名称！'
    return form.complaint() || assignees.complaint()
  }

  function detailList(list: DefineFormContentVo[]) {
    const second = list.find(({ systemField }) => systemField === 'secondName')?.defineFormContent
    return list.map((item, index) => ({
      ...item,
      identification: form.fields.value[index]!.identification,
      defineFormContent:
        item.systemField === 'name' ? withSecondName(item.defineFormContent, second) : item.defineFormContent,
    }))
  }

  function toSend() {
    const { customerDetailList: values = [], ...sent } = record.toSend()
    const customerDetailList = detailList(values)
    return {
      ...sent,
      ...unseen,
      ...form.registry,
      ...assignees.toSend(),
      customerDetailList,
      contactsList: [],
      informationCompletion: getInformationCompletion(form.entries.value, customerDetailList),
    }
  }

  function save() {
    const [create, update] = isPool
      ? [crmApi.addCustomerPool, crmApi.poolUpdateCustomer]
      : [crmApi.addCustomer, crmApi.updateCustomer]
    return (id ? update : create)<{ id: string; name: string }>(toSend())
  }

  /** What the screen below shows of it. */
  function refreshed(): ScreenCall[] {
    if (openerId) return [{ key: 'getDataList' }, { key: 'getCustomerList' }]
    return [id ? { key: 'getDetails', val: id } : { key: 'searchData' }]
  }

  function openContact({ id: customerId, name: customerName }: { id?: string; name?: string } = {}): void {
    const { friendsId = '', name = '' } = query
    // from there the way back leads past this form
    navigateTo('/crm/pages/newContact/newContact', {
      customerId,
      customerName,
      friendsId,
      name,
      backPage: '2',
      isPc,
    })
  }

  function link(): void {
    if (!customerIdList.value.length) return showMessage('请选择关联客户')
    const bind = opener.channel === 'deputy' ? crmApi.deputyBindCustomer : crmApi.bindCustomer
    void submit({
      send: () => bind({ id: openerId, customerIdList: customerIdList.value }),
      refresh: [{ key: 'getCustomerList' }],
    })
  }

  /** What was created from the desktop's sidebar leads back to it. */
  const leave = isPc && !id ? () => toPc(isPc) : undefined

  /** 1: save; 2: save, and go on with a contact of the new customer. */
  function submitForm(mode: 1 | 2): void {
    if (formType.value === '2') return link()
    void submit({
      forms: [{ complaint }],
      send: save,
      done: id ? '提交成功' : '添加成功',
      refresh: refreshed(),
      next: mode === 2 ? ({ data }) => openContact(data) : leave,
    })
  }

  return {
    id,
    pageType,
    isPc,
    isLinkable: Boolean(openerId),
    formType,
    customerIdList,
    form,
    state,
    load,
    assignees,
    toSend,
    submitForm,
    isBusy,
  }
}
