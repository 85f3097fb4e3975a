/** What is asked for of money, whether it is planned or has come in. */
import { shallowReactive } from 'vue'
import { crmApi } from '@/api/crm'
import type { Payment } from '@/components/crm/payment'
import { contractText } from '@/config/businessTypes'
import { t } from '@/config/i18n'
import { arrivalWayType } from '@/config/statuses'
import { pickOf, type FixedField, type PickedRecord, type Row } from '@/mixins/forms/fixedForm'
import { contractNote, useCustomerContracts, type ContractRow } from '@/mixins/records/customerContracts'
import { loadable, readRows } from '@/mixins/server/loaded'
import { getMoney, setMoney } from '@/util/money'
import { formatTime_, timeOnDay } from '@/util/time'

/** One of the company's own, where customers pay to. */
export interface Account extends Row {
  /** In whose name it is. */
  invoiceRise?: string
}

/**
 * Each call makes a list of its own and starts loading it at once, without waiting. The bank's
 * name arrives as `openingBank` and is renamed to `name`, because a row is shown and sent by that
 * member; `invoiceRise` is carried along unchanged.
 */
export function useCompanyAccounts() {
  const accounts = loadable(() =>
    readRows(
      crmApi.getCompanyInvoiceList<(Account & { openingBank: string })[]>(),
      ({ id, openingBank: name, invoiceRise }): Account => ({ id, name, invoiceRise }),
    ),
  )
  void accounts.load()
  return accounts
}

interface PaymentValues {
  customer: PickedRecord | undefined
  contract: ContractRow | undefined
  /** The plan that it settles, by its number among those of the contract. */
  plan: Row | undefined
  account: Account | undefined
  /** In units, as it is typed. */
  money: string
  arrivalTime: string
  arrivalWay: string
  remark: string
}

/**
 * Ties each key to the field type made for that very key, so that `check` and `changed` get the
 * right value type and a missing or misnamed field fails to compile. The plan is exempt, as no
 * field is defined for it here.
 */
type Fields = {
  [Key in Exclude<keyof PaymentValues, 'plan'>]: Extract<FixedField<PaymentValues>, { key: Key }>
}

interface Opener {
  customerId?: string
  customerName?: string
  contractId?: string
  contractName?: string
}

/** `isLocked`: whose money it is was settled before. */
export function usePayment({ customerId, customerName, contractId, contractName }: Opener, isLocked = false) {
  // A contract is taken from the opener only together with a customer, because contracts are
  // listed by customer. The object is shallow: replacing a member is noticed, changing something
  // inside a picked record is not.
  const values = shallowReactive<PaymentValues>({
    customer: pickOf(customerId, customerName),
    contract: customerId ? pickOf(contractId, contractName) : undefined,
    plan: undefined,
    account: undefined,
    money: '',
    arrivalTime: '',
    arrivalWay: '',
    remark: '',
  })
  // Passed as a function, so that the list follows whichever customer is chosen at the moment.
  const contracts = useCustomerContracts(() => values.customer?.id)
  /** A contract that came with the form is known by its name alone. */
  const contract = () => contracts.value.data?.find(({ id }) => id === values.contract?.id) ?? values.contract

  const fields: Fields = {
    customer: {
      key: 'customer',
      label: t('crm.belongCustomer'),
      kind: 'record',
      required: true,
      missing: '请选择所属客户',
      locked: isLocked,
      // Contract and plan belong to the former customer, so both are dropped; otherwise the
      // payment could be sent with another customer's contract.
      changed: () => (values.contract = values.plan = undefined),
    },
    contract: {
      key: 'contract',
      label: `关联${contractText}`,
      kind: 'row',
      hint: `请选择${contractText}`,
      rows: contracts,
      settings: { title: `选择关联${contractText}` },
      locked: isLocked,
      // While the list loads, `contract()` can only fall back on the picked record, which lacks
      // the details the note is made from, so no note is given until then.
      note: () =>
        values.contract && contracts.value.state === 'loading' ? undefined : contractNote(contract()),
      // Plans are numbered within one contract, so a plan chosen before means nothing under
      // another.
      changed: () => (values.plan = undefined),
    },
    account: {
      key: 'account',
      label: '公司收款账户',
      kind: 'row',
      hint: '选择公司收款账户',
      rows: useCompanyAccounts(),
    },
    money: {
      key: 'money',
      label: '回款金额',
      kind: 'amount',
      hint: '请输入回款金额',
      missing: '请输入回款金额',
      required: true,
      // Written as "not greater than zero" so that text which is no number is refused too: `NaN <=
      // 0` would be false and let it through.
      check: money => !(Number(money) > 0) && '请输入正确金额',
    },
    arrivalTime: {
      key: 'arrivalTime',
      label: '回款日期',
      kind: 'date',
      hint: '选择回款日期',
      missing: '请选择回款日期',
      required: true,
    },
    arrivalWay: {
      key: 'arrivalWay',
      label: '回款方式',
      kind: 'radio',
      hint: '选择回款方式',
      options: arrivalWayType,
    },
    remark: { key: 'remark', label: '备注', hint: '请输入备注' },
  }

  /** As it was stored: the form shows its day alone. */
  let storedTime: string | undefined

  // Fills the form from a stored payment. An amount of zero becomes an empty field rather than a
  // 0. The plan is not touched here, so it keeps whatever was set before.
  function take(payment: Payment): void {
    const { money, arrivalTime, arrivalWay, companyInvoiceId, companyInvoiceName, remark } = payment
    // Kept for `toSend`, which hands it to `timeOnDay` along with the day in the form. An edit
    // therefore has to go through `take` first.
    storedTime = arrivalTime
    Object.assign(values, {
      customer: pickOf(payment.customerId, payment.customerName),
      contract: pickOf(payment.contractId, payment.contractName),
      account: pickOf(companyInvoiceId, companyInvoiceName),
      money: String(getMoney(money) || ''),
      arrivalTime: formatTime_(arrivalTime, 'YYYY-MM-DD', 'page'),
      arrivalWay: arrivalWay ?? '',
      remark: remark ?? '',
    })
  }

  // Reads the values at the time of the call. Contract and account are sent as empty text when
  // none is chosen. The plan is not part of the result; a caller that needs it reads
  // `values.plan`.
  const toSend = () => ({
    customerId: values.customer?.id,
    customerName: values.customer?.name,
    contractId: values.contract?.id ?? '',
    contractName: values.contract?.name ?? '',
    money: setMoney(values.money),
    arrivalTime: timeOnDay(values.arrivalTime, storedTime),
    arrivalWay: values.arrivalWay,
    companyInvoiceId: values.account?.id ?? '',
    remark: values.remark,
  })

  return { values, fields, contract, take, toSend }
}
