/** A request for an invoice while it is written or edited. It may not exceed what its contract has left. */
import { computed, shallowReactive, shallowRef, watch } from 'vue'
import { crmApi } from '@/api/crm'
import { contractText } from '@/config/businessTypes'
import { t } from '@/config/i18n'
import { invoiceType, invoicingProject, invoicingType } from '@/config/statuses'
import { useFilled } from '@/mixins/forms/filled'
import { pickOf, useFixedForm, type PickedRecord } from '@/mixins/forms/fixedForm'
import { storedFile, type StoredFile, type UploadFileRef } from '@/mixins/forms/uploads'
import { contractNote, useCustomerContracts, type ContractRow } from '@/mixins/records/customerContracts'
import { rowsOf, useLoadedFor } from '@/mixins/server/loaded'
import { useSubmit } from '@/mixins/server/submit'
import { useSavesWaitFor } from '@/mixins/server/unfinished'
import { useScreen } from '@/shell/screen'
import { isNodeEmpty, wantedFor, type AssignNode, type NodeValue } from '@/util/assignNodes'
import { getMoney, multiplyNum, type Amount } from '@/util/money'
import { formatTime_, timeOnDay } from '@/util/time'
import type { InvoiceDetail } from '../../invoiceDetail/components/invoiceRecord'
import { useInvoiceRecipient, useInvoiceTitle } from './invoiceTexts'

type Handlers = Record<string, NodeValue['id']>

interface StoredRequest extends Omit<InvoiceDetail, 'uploadFileList'> {
  flowTaskIn?: Handlers | null
  uploadFileList?: StoredFile[] | null
}

const NO_AMOUNT = '请输入正确金额'

interface FormReply {
  /** The steps of the approval whose handlers the user names. */
  flowTaskIn?: AssignNode[] | null
  makeInvoice?: StoredRequest | null
}

export function useInvoiceForm() {
  const { id = '', customerId, customerName, contractId, contractName } = useScreen().query

  const values = shallowReactive({
    customer: pickOf(customerId, customerName) as PickedRecord | undefined,
    contract: (customerId ? pickOf(contractId, contractName) : undefined) as ContractRow | undefined,
    money: '',
    makeTime: '',
    makeItem: '',
    type: '',
    invoiceType: '',
    remark: '',
    files: [] as UploadFileRef[],
  })
  const nodes = shallowRef<AssignNode[]>([])
  const handlers = shallowRef<Handlers>({})

  const remainder = useLoadedFor(
    () => values.contract?.id,
    contractId => crmApi.makeInvoiceCanMakeMoney<Amount>({ contractId }),
    { succeeded: ({ success }) => success === 0 },
  )

  /** The request as it was stored; of a new one what its opener knows. */
  const known = shallowRef<Partial<StoredRequest>>({ customerId, contractId, contractName })

  const listed = useCustomerContracts(() => values.customer?.id)
  /** The list of its own customer may lack the order that the request is for. */
  const contracts = computed(() => {
    const { customerId, contractId: id, contractName: name, generateNum } = known.value
    const rows = rowsOf(listed.value)
    const isOwn = listed.value.state === 'ready' && customerId && customerId === values.customer?.id
    if (!isOwn || !id || rows.some(row => row.id === id)) return listed.value
    return { ...listed.value, data: [...rows, { id, name, generateNum }] }
  })

  const isLeftComing = () => remainder.value.state === 'loading'

  /** In thousandths; below nothing while it is not known. */
  function left(): number {
    const { state, data } = remainder.value
    if (state !== 'ready') return -1000
    // what it asks for already is free for it again, as long as it stays with its contract
    const own = values.contract?.id === known.value.contractId ? Number(known.value.money) : 0
    return (Number(data) || 0) + (own || 0)
  }

  function moneyComplaint(money: string): string | false {
    if (!(Number(money) > 0)) return NO_AMOUNT
    if (!values.contract || isLeftComing()) return false
    return Number(multiplyNum(money)) > left() && `开票金额超出，剩余开票金额：${getMoney(left())}`
  }

  /** What came with a stored request stays, until another customer is chosen. */
  let fillsIn = !id
  const source = { customerId: () => values.customer?.id, fillsIn: () => fillsIn }
  const title = useInvoiceTitle(source)
  const recipient = useInvoiceRecipient(source)

  const form = useFixedForm(values, [
    {
      key: 'customer',
      label: '所属客户',
      kind: 'record',
      required: true,
      missing: '请选择所属客户',
      locked: Boolean(customerId),
      changed() {
        fillsIn = true
        values.contract = undefined
      },
    },
    {
      key: 'contract',
      label: `关联${contractText}`,
      kind: 'row',
      hint: `请选择${contractText}`,
      required: true,
      missing: `请选择关联${contractText}`,
      rows: contracts,
      note: () => contractNote(values.contract),
    },
    {
      key: 'money',
      label: '开票金额',
      kind: 'amount',
      hint: '请输入开票金额',
      required: true,
      check: moneyComplaint,
    },
    {
      key: 'makeTime',
      label: '开票日期',
      kind: 'date',
      hint: '选择开票日期',
      attributes: { dateFormat: 'Y-m-d' },
    },
    { key: 'makeItem', label: '开票项目', kind: 'radio', hint: '选择开票项目', options: invoicingProject },
    { key: 'type', label: '开票类型', kind: 'radio', hint: '选择开票类型', options: invoicingType },
    { key: 'invoiceType', label: '发票类型', kind: 'radio', hint: '选择发票类型', options: invoiceType },
    { key: 'remark', label: '备注', hint: '请输入备注' },
    { key: 'files', label: t('common.attachment'), kind: 'upload', hint: t('common.uploadAttachment') },
  ])

  function takeOver(stored: StoredRequest): void {
    const { contractId, contractName, generateNum } = stored
    known.value = stored
    Object.assign(values, {
      customer: pickOf(stored.customerId, stored.customerName),
      contract: contractId && { id: contractId, name: contractName, generateNum },
      money: String(getMoney(stored.money) ?? ''),
      makeTime: formatTime_(stored.makeTime, 'YYYY-MM-DD', 'page'),
      makeItem: stored.makeItem ?? '',
      type: stored.type ?? '',
      invoiceType: stored.invoiceType ?? '',
      remark: stored.remark ?? '',
      files: (stored.uploadFileList ?? []).map(storedFile),
    })
    Object.assign(title.texts, stored.invoice)
    Object.assign(recipient.texts, stored.invoiceRecipients)
    handlers.value = stored.flowTaskIn ?? {}
  }

  const { state, load } = useFilled(
    () => crmApi.getInvoiceInfo<FormReply>({ makeInvoiceId: id }),
    ({ flowTaskIn, makeInvoice }) => {
      nodes.value = flowTaskIn ?? []
      if (makeInvoice) takeOver(makeInvoice)
    },
  )

  function setAssignNodeValue({ key, id }: { key: string; id: NodeValue['id'] }): void {
    handlers.value = { ...handlers.value, [key]: id }
  }

  const refusals = shallowRef(0)

  function handlerComplaint(): string {
    const node = nodes.value.find(
      node => wantedFor(node) && isNodeEmpty({ id: handlers.value[node.taskKey] }),
    )
    if (!node) return ''
    refusals.value++
    return `请选择${node.name ?? ''}${wantedFor(node)}`
  }

  function toSend() {
    const { customer, contract, money, makeTime, makeItem, type, invoiceType, remark, files } = values
    return {
      remark,
      // what was never chosen is not sent
      makeItem: makeItem || undefined,
      type: type || undefined,
      invoiceType: invoiceType || undefined,
      id,
      customerId: customer?.id,
      customerName: customer?.name,
      customerData: customer && { id: customer.id, name: customer.name },
      contractId: contract?.id,
      contractName: contract?.name,
      generateNum: contract?.generateNum,
      money: multiplyNum(money),
      // without a day it is wanted now
      makeTime: timeOnDay(makeTime, known.value.makeTime),
      uploadFileId: files.map(file => file.id),
      invoice: { ...title.texts },
      invoiceRecipients: { ...recipient.texts },
      flowTaskIn: handlers.value,
    }
  }

  const { submit, isBusy } = useSubmit()
  const savesWaitFor = useSavesWaitFor()

  /** It may have taken its part of what is left: another one like it has to find out. */
  const askAgain = () => void savesWaitFor(remainder.value.load())

  function submitForm(): void {
    // without an answer nothing can be sent
    if (remainder.value.state === 'failed') void remainder.value.load()
    if (isLeftComing())
      void savesWaitFor(new Promise(known => watch(isLeftComing, known, { once: true, flush: 'sync' })))
    // told below the field alone
    if (!handlerComplaint() && form.complaint() === NO_AMOUNT) return
    void submit({
      forms: [{ complaint: handlerComplaint }, form],
      send: () => (id ? crmApi.putInvoice : crmApi.makeInvoice)(toSend()),
      done: '操作成功',
      lost: id ? undefined : askAgain,
      refresh: id
        ? [{ key: 'getDetails', val: id }, { key: 'getInvoiceListByID' }]
        : [{ key: 'getInvoiceListByID' }],
    })
  }

  return {
    id,
    state,
    load,
    nodes,
    handlers,
    refusals,
    setAssignNodeValue,
    form,
    title,
    recipient,
    submitForm,
    isBusy,
  }
}
