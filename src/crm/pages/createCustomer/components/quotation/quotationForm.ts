/** A quotation while it is created or edited, with its lines. An opportunity brings its products along. */
import { shallowReactive } from 'vue'
import { crmApi } from '@/api/crm'
import { bodyOf } from '@/common/reply'
import type { ProductLine } from '@/components/crm/products/productRows'
import { records } from '@/config/records'
import {
  pickOf,
  useFixedForm,
  type PickedProduct,
  type PickedRecord,
  type Row,
} from '@/mixins/forms/fixedForm'
import { useFormRows } from '@/mixins/forms/formRows'
import type { FormReply } from '@/mixins/forms/recordForm'
import { useRecordPage } from '@/mixins/forms/recordPage'
import { useOpportunityState } from '@/mixins/records/opportunityState'
import { productReader } from '@/mixins/records/products'
import { dataOf } from '@/mixins/server/loaded'
import { useSavesNeed } from '@/mixins/server/unfinished'
import { useScreen } from '@/shell/screen'
import type { DefineFormContentVo } from '@/util/defineForm/model'
import type { FormSetVo } from '@/util/defineForm/rules'
import { zeroAmounts } from '@/util/defineForm/values'
import { setMoney } from '@/util/money'
import { latestOnly } from '@/util/requests'
import { lineProduct } from './lineProduct'

/**
 * A line as the server returns it; its product is held apart from the values of its defined
 * fields.
 */
interface StoredLine {
  id: string
  quotationId?: string
  formStyleId?: string
  productId?: string
  productName?: string
  quotationParticularDetailVoList?: DefineFormContentVo[] | null
}

interface QuotationReply extends FormReply {
  quotation?: {
    customerId?: string
    customerName?: string
    opportunityId?: string
    opportunityName?: string
    quotationParticularVoList?: StoredLine[] | null
  } | null
}

/** What a line starts from: a stored one, the product of an opportunity, or nothing. */
interface GivenLine {
  stored?: StoredLine
  product?: PickedProduct
}

/**
 * Builds the state of one line from what it starts with. Each line gets its own head with a
 * product field, and choosing a product there writes the price into the `selling_price` field of
 * that same line's form.
 */
const useQuotationLines = () =>
  useFormRows('quotation_particular', (form, { stored, product }: GivenLine) => {
    // The product of an opportunity goes first; a line given neither starts with no product
    // chosen.
    const given = product ?? pickOf(stored?.productId, stored?.productName)
    const values = shallowReactive({ product: given as PickedProduct | undefined })
    const head = useFixedForm(values, [lineProduct(() => form)])

    // A stored line sends its id under two names so that it can be matched, while a new one sends
    // neither. The layout is the stored one for a stored line, empty for a line copied from an
    // opportunity, and the current form's for a line added by hand. A copied line also sends the
    // price of the product now chosen, which may differ from the one it started with.
    const toSend = () => ({
      ...(stored && { id: stored.id, quotationParticularId: stored.id }),
      quotationId: stored?.quotationId ?? '',
      formStyleId: stored ? stored.formStyleId : product ? '' : form.formStyleId.value,
      productId: values.product?.id,
      productName: values.product?.name,
      ...(product && { price: setMoney(values.product?.price) }),
      quotationParticularDetailList: zeroAmounts(form.toSend()),
    })
    return { head, toSend }
  })

/**
 * Ties three things together: the head with customer and opportunity, the lines, and the page that
 * loads and saves them. Choosing an opportunity copies its products into lines, and changing the
 * customer drops the opportunity again.
 */
export function useQuotationForm() {
  const { id = '', customerId, customerName, ...query } = useScreen().query
  const savesNeed = useSavesNeed('产品')
  const opener = pickOf(query.opportunityId, query.opportunityName)

  const values = shallowReactive({
    customer: pickOf(customerId, customerName) as PickedRecord | undefined,
    opportunity: opener as Row | undefined,
    /** It came with the screen or the stored quotation, and stays. */
    isOpportunityFixed: Boolean(opener),
  })
  const lines = useQuotationLines()
  const opportunities = useOpportunityState(() => values.customer?.id)

  const head = useFixedForm(values, [
    {
      key: 'customer',
      label: '所属客户',
      kind: 'record',
      required: true,
      missing: '请选择客户',
      locked: Boolean(customerId || id),
      // An opportunity belongs to one customer, so it cannot outlive a change. Starting a new copy
      // without using it makes the check in a running `copyProducts` fail, and the need is then
      // renewed without a task.
      changed: () => {
        values.opportunity = undefined
        // products on their way are those of another customer
        newCopy()
        savesNeed()
      },
    },
    {
      key: 'opportunity',
      label: '所属商机',
      kind: 'row',
      hint: '请选择商机',
      rows: opportunities,
      settings: { title: '选择商机' },
      // A function, unlike the customer's lock, because `prepare` may still fix the opportunity
      // once the stored quotation has come.
      locked: () => values.isOpportunityFixed,
      // Choosing one hands over the copying as a task; clearing the field hands over undefined, so
      // nothing is copied.
      changed: opportunity => savesNeed(opportunity && (() => copyProducts(opportunity.id))),
    },
  ])

  const newCopy = latestOnly()

  /** Each product of the opportunity becomes a line, below those that stand. */
  async function copyProducts(opportunityId: string): Promise<void> {
    // Taken before the first wait, so that a later copy or a change of customer can outdate this
    // one.
    const isLatest = newCopy()
    const [read, reply] = await Promise.all([
      productReader(),
      crmApi.getOpportunityDetail<{ crmOpportunityProductVoList?: ProductLine[] | null }>({
        id: opportunityId,
      }),
    ])
    const products = dataOf(reply)?.crmOpportunityProductVoList ?? []
    // Checked after the wait and before the first line is added; from here on nothing waits, so
    // the products arrive all together or not at all.
    if (!isLatest()) return
    for (const { productId, productVo } of products) {
      // The id of the product is set over whatever `productVo` carries, so the reader works with
      // the same id that the line sends.
      const { name, price } = read({ ...productVo, id: productId })
      lines.add({ product: { id: productId, name, price } })
    }
  }

  // Fetches the fields of a line and defines them before any row is added, since the rows are
  // built from them. Stored lines then bring their values along. A reply without fields throws,
  // which also ends `prepare`.
  async function loadLines(stored: StoredLine[] = []): Promise<void> {
    const { data } = bodyOf(await crmApi.addQuotationParticularList<FormReply & { formSetVo?: FormSetVo }>())
    if (!data?.defineFormList) throw new Error('The fields of a line did not come')
    const { defineFormList, formStyle, formSetVo } = data
    lines.define({ defineFormList, formStyle, formSetVo })
    for (const line of stored) lines.add({ stored: line }, line.quotationParticularDetailVoList ?? [])
  }

  const page = useRecordPage<QuotationReply>({
    name: 'quotation',
    label: records.quotation.name,
    heading: '报价单信息',
    id,
    head,
    request: () => crmApi.addQuotationList({ quotationId: id }),
    // The order counts: the head is filled first, then the lines are defined, and just then can
    // products be copied into them.
    async prepare({ quotation }) {
      if (quotation) {
        const { opportunityId, opportunityName } = quotation
        values.customer = pickOf(quotation.customerId, quotation.customerName)
        // A stored opportunity without a name is shown by its id, so that the field does not look
        // empty.
        values.opportunity = pickOf(opportunityId, opportunityName || opportunityId)
        values.isOpportunityFixed = Boolean(opportunityId)
      }
      await loadLines(quotation?.quotationParticularVoList ?? [])
      // Only a new quotation opened from an opportunity copies here. A stored one already has its
      // lines, and copying would add the products a second time.
      if (!id && opener) await copyProducts(opener.id)
    },
    parts: [lines],
    // The lines are read at the moment of saving, in the order shown. An opportunity that is not
    // chosen is sent as an empty string.
    save: record =>
      (id ? crmApi.updateQuotation : crmApi.addQuotation)({
        ...record,
        customerId: values.customer?.id,
        opportunityId: values.opportunity?.id ?? '',
        quotationParticularList: lines.rows.value.map(line => line.toSend()),
      }),
    refresh: id
      ? [{ key: 'getDetails', val: id }]
      : customerId
        ? [{ key: 'getCustometQuotationList' }, { key: 'getEventList' }]
        : [{ key: 'getDataList' }, { key: 'getConfig' }],
    members: id || customerId ? {} : { currentPage: 1 },
  })

  return { page, lines }
}
