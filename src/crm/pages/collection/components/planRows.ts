/** The plans of a batch, each a form of its own. */
import { computed, shallowReactive, shallowRef } from 'vue'
import { contractText } from '@/config/businessTypes'
import { arrivalWayType } from '@/config/statuses'
import { lookup } from '@/config/vocabulary'
import { useFixedForm, type Row } from '@/mixins/forms/fixedForm'
import { addUp, getMoney, setMoney } from '@/util/money'
import { splitMoney } from './batchPlan'
import { useCompanyAccounts } from './paymentForm'

/**
 * Keeps the rows of the batch, each with its own values and form, while one list of accounts is
 * loaded once and shared by all of them.
 */
export function usePlanRows() {
  const accounts = useCompanyAccounts()
  // Only ever counts up, so the key of a removed row is not given out again, not even after
  // `divide` has replaced all rows.
  let lastKey = 0

  // The index is fixed when the row is made and does not move up when an earlier row is removed;
  // `remove` therefore goes by key.
  function rowOf(index: number, arrivalTime = '', money?: number) {
    const values = shallowReactive({
      arrivalTime,
      money: String(getMoney(money) ?? ''),
      account: undefined as Row | undefined,
      arrivalWay: '',
      remark: '',
    })
    const form = useFixedForm(values, [
      {
        key: 'arrivalTime',
        label: '计划回款日期',
        kind: 'date',
        hint: '请输入计划回款日期',
        missing: '请填写计划回款日期',
        required: true,
      },
      {
        key: 'money',
        label: `${contractText}金额`,
        kind: 'amount',
        hint: `请输入${contractText}金额`,
        missing: '请填写计划回款金额',
        required: true,
        // Also catches parts that came out as nothing: 20 thousandths over three days split into
        // 10, 10 and 0, and the last row is refused until it is changed.
        check: money => !(Number(money) > 0) && '请填写计划回款金额',
      },
      { key: 'account', label: '公司收款账户', kind: 'row', hint: '请输入公司收款账户', rows: accounts },
      {
        key: 'arrivalWay',
        label: '回款方式',
        kind: 'radio',
        hint: '请输入回款方式',
        options: arrivalWayType,
      },
      { key: 'remark', label: '备注', hint: '请输入备注' },
    ])
    return { key: ++lastKey, index, values, form }
  }

  const rows = shallowRef<ReturnType<typeof rowOf>[]>([])

  return {
    rows,
    /** In units. */
    total: computed(() => addUp(rows.value.map(({ values }) => values.money))),
    // The array is replaced, not pushed to, because a `shallowRef` notices only a new value;
    // `total` would otherwise stay as it was.
    add: () => void (rows.value = [...rows.value, rowOf(rows.value.length)]),
    remove: (key: number) => void (rows.value = rows.value.filter(row => row.key !== key)),
    /** One for each day, in place of those that stand. The amount is in thousandths. */
    divide(money: number, days: string[]): void {
      // There are as many parts as days, so each day finds its amount at the same index. No days
      // give no rows, and `complaint` then asks for them to be generated.
      const parts = splitMoney(money, days.length)
      rows.value = days.map((day, index) => rowOf(index, day, parts[index]))
    },
    // The first complaint in row order is reported; an empty batch is a complaint in itself.
    complaint: (): string =>
      rows.value.length
        ? (rows.value.map(({ form }) => form.complaint()).find(Boolean) ?? '')
        : '请生成批量添加数据',
    /** Each with whose money it is, and with the place at which it was made. */
    toSend: (owner: object) =>
      rows.value.map(({ index, values }) => ({
        ...owner,
        index,
        arrivalTime: `${values.arrivalTime} 00:00:00`,
        money: setMoney(values.money),
        arrivalWay: values.arrivalWay,
        arrivalWayName: lookup(arrivalWayType, values.arrivalWay) ?? '',
        companyInvoiceId: values.account?.id ?? '',
        companyInvoiceName: values.account?.name ?? '',
        remark: values.remark,
      })),
  }
}
