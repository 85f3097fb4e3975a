/** What a contract can come from: its customer's agent, opportunities and quotations, with their products. */
import { crmApi } from '@/api/crm'
import type { CopiedProduct, ProductLine } from '@/components/crm/products/productRows'
import { contractText } from '@/config/businessTypes'
import type { Row } from '@/mixins/forms/fixedForm'
import { titleReader, type ListedRecord } from '@/mixins/records/businessRecords'
import { productReader } from '@/mixins/records/products'
import { dataOf, readRows, useLoadedFor } from '@/mixins/server/loaded'
import type { DefineFormContentVo } from '@/util/defineForm/model'
import { getMoney, timesPrice, type Amount } from '@/util/money'

/**
 * Carries the quotation's field values along, so that its amount can be read on choosing it
 * without another request.
 */
export type QuotationChoice = Row & { quotationDetailVoList?: DefineFormContentVo[] | null }

/** The agents in whose line the customer's own stands. */
export const useAgents = (agentId: () => string | undefined) =>
  useLoadedFor(agentId, async id => {
    // Fetched before the rows, because the function that turns an agent into a row uses it without
    // waiting.
    const titleOf = await titleReader('agent')
    return readRows(crmApi.getAgentByAgent<ListedRecord[]>({ agentId: id }), agent => ({
      id: agent.id,
      name: titleOf(agent),
    }))
  })

/**
 * A quotation as the list returns it; its number becomes the row's name, and isBound 1 turns into
 * a disabled row with a remark.
 */
interface ListedQuotation extends QuotationChoice {
  generateNum?: string
  isBound?: number
}

/** A quotation that has led to a contract already can't be chosen. */
export const useQuotations = (
  customerId: () => string | undefined,
  opportunityId: () => string | undefined,
) =>
  useLoadedFor(
    () => customerId() && [customerId(), opportunityId()].join(),
    () =>
      readRows(
        crmApi.getCustomerQuotationList<ListedQuotation[]>({
          customerId: customerId(),
          opportunityId: opportunityId() ?? '',
        }),
        ({ id, generateNum, isBound, quotationDetailVoList }): QuotationChoice => ({
          id,
          name: generateNum,
          quotationDetailVoList,
          ...(isBound === 1 && { disabled: true, remark: `(已绑定${contractText})` }),
        }),
      ),
  )

/**
 * Brings the products of an opportunity into the shape that the contract's rows copy; no data
 * gives an empty list.
 */
export async function opportunityProducts(id: string): Promise<CopiedProduct[]> {
  // Neither request needs the other, so they run side by side.
  const [read, reply] = await Promise.all([
    productReader(),
    crmApi.getOpportunityProductList<ProductLine[]>({ id }),
  ])
  // The id is set after productVo is spread, so the line's productId wins, and a null productVo
  // still leaves an id to read by. A total that isn't a number becomes 0.
  return (dataOf(reply) ?? []).map(({ productId, productVo, unitPrice, count, totalPrice }) => ({
    productId,
    name: read({ ...productVo, id: productId }).name,
    unitPrice: getMoney(unitPrice),
    count: count ?? 0,
    totalPrice: Number(getMoney(totalPrice)) || 0,
  }))
}

/**
 * Price and quantity aren't keys of the line; they stand among its field values and are found by
 * their role.
 */
interface QuotationLine {
  productId: string
  productName?: string
  quotationParticularDetailVoList?: DefineFormContentVo[] | null
}

/**
 * Returns the content of the first field whose systemField equals the role, or undefined if the
 * list or the field is missing. With 'quantity', an entry holding '3' under that systemField
 * yields '3'.
 */
export const valueIn = (values: DefineFormContentVo[] | null | undefined, role: string): unknown =>
  values?.find(({ systemField }) => systemField === role)?.defineFormContent

/**
 * Works the total out from price and quantity: '3' becomes the number 3 and is multiplied by the
 * unit price. A missing or unreadable quantity counts as 0.
 */
export async function quotationProducts(quotationId: string): Promise<CopiedProduct[]> {
  const lines = dataOf(await crmApi.getParticularByQuotationId<QuotationLine[]>({ quotationId })) ?? []
  return lines.map(({ productId, productName = '', quotationParticularDetailVoList: values }) => {
    const unitPrice = getMoney(valueIn(values, 'price') as Amount)
    const count = Number(valueIn(values, 'quantity')) || 0
    return { productId, name: productName, unitPrice, count, totalPrice: timesPrice(unitPrice, count) }
  })
}
