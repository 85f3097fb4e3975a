/**
 * Where a contract comes from: its customer with the agent, an opportunity, a quotation. The latter two bring
 * their products and their amount along.
 */
import { shallowReactive } from 'vue'
import { crmApi } from '@/api/crm'
import type { CopiedProduct, ProductRows } from '@/components/crm/products/productRows'
import { pickOf, useFixedForm, type PickedRecord, type Row } from '@/mixins/forms/fixedForm'
import { useOpportunityState, type OpportunityChoice } from '@/mixins/records/opportunityState'
import { loadable } from '@/mixins/server/loaded'
import { useSavesNeed, useSavesWaitFor } from '@/mixins/server/unfinished'
import { useScreen } from '@/shell/screen'
import { getMoney, type Amount } from '@/util/money'
import { latestOnly } from '@/util/requests'
import { showMessage } from '@/util/toasts'
import {
  opportunityProducts,
  quotationProducts,
  useAgents,
  useQuotations,
  valueIn,
  type QuotationChoice,
} from './contractSources'

/**
 * Names come with the ids because the fields show a name; takeOver shows the id of an agent or an
 * opportunity whose name is missing.
 */
export interface StoredOrigin {
  customerId?: string
  customerName?: string
  agentId?: string
  agentName?: string
  opportunityId?: string
  opportunityName?: string
  quotationId?: string
  quotationName?: string
}

/** A stage of opportunities. */
interface Stage {
  id: string
  isTrade?: number
}

/**
 * What the contract form lends to this part: its product rows, and access to an amount that lives
 * among the company's own fields, not here.
 */
interface Host {
  products: ProductRows
  /** The amount, in units. */
  money: () => unknown
  setMoney: (money: Amount) => void
  /** The amount comes with this. */
  expectMoney: (work: Promise<void>) => Promise<void>
  customerChanged: () => void
}

export function useContractOrigin({ products, money, setMoney, expectMoney, customerChanged }: Host) {
  const { id, ...query } = useScreen().query
  const savesWaitFor = useSavesWaitFor()
  const savesNeed = useSavesNeed('产品')
  // Decided once at setup: a customer given by the calling screen, or an existing contract, locks
  // both customer and agent.
  const isFixed = Boolean(query.customerId || id)

  const values = shallowReactive({
    customer: pickOf(query.customerId, query.customerName) as PickedRecord | undefined,
    isMake: '0',
    agent: pickOf(query.agentId, query.agentName) as Row | undefined,
    opportunity: pickOf(query.opportunityId, query.opportunityName) as Row | undefined,
    quotation: undefined as Row | undefined,
  })
  const state = shallowReactive({
    /** In whose line the offered agents stand. */
    agentId: query.agentId,
    /** The customer has bought nothing yet. */
    isFirstDeal: false,
    isOpportunityFixed: Boolean(query.opportunityId),
    isQuotationFixed: false,
  })
  /** The server hears of these only once they were chosen here. */
  const isChosen = { customer: false, opportunity: false }

  // Given as a function, so the offered opportunities follow the customer that is chosen at the
  // time.
  const opportunities = useOpportunityState(() => values.customer?.id)
  const stages = loadable(() => crmApi.getOpportunityProcessFormList<Stage[]>())
  // Calling it starts a new turn and returns a test that stays true until the next call. Copies
  // use the test to notice that they were overtaken.
  const newCopy = latestOnly()

  /**
   * The products of another deal take the place of all that stand in the contract, and its amount that of the
   * contract's. What the user adds or enters until they have come stays.
   */
  function copyFrom(source: () => Promise<CopiedProduct[]>, amountWith: (copied: CopiedProduct[]) => Amount) {
    // Clears at once, before anything is fetched, so rows found when the answer comes are rows
    // that the user added meanwhile. The amount is read after clearing, so that a change made by
    // the clearing isn't mistaken for the user's entry.
    products.clear()
    const before = money()

    // Fetches the products and then settles the amount, in this order: drop an outdated answer,
    // note whether the contract is still empty, add the rows, set the amount. The emptiness has to
    // be noted before the rows are added, or it would never hold.
    async function copy(): Promise<void> {
      const isLatest = newCopy()
      const copied = await source()
      if (!isLatest()) return
      const isAlone = !products.rows.value.length
      products.copy(copied)
      const amount = amountWith(copied)
      // With rows of the user's own, the source's amount no longer fits and the total of all rows
      // counts: copied products worth 500 beside an added one of 100 give 600. Without them the
      // source's amount is taken, unless the user has changed the amount since the clearing.
      if (!isAlone) setMoney(products.total.value)
      else if (amount !== undefined && money() === before) setMoney(amount)
    }
    // The old rows are gone by now, but the fetching begins when the returned function is called.
    return () => expectMoney(copy())
  }

  // Shows a refusal as a message and doesn't throw for it; isWon then leaves its answer out.
  async function loadStages(): Promise<void> {
    await stages.load()
    if (stages.refusal) showMessage(stages.refusal)
  }

  /** Answers what brings its products. */
  function takeOpportunity({ id, money }: Row & Partial<OpportunityChoice>): () => Promise<void> {
    // From here on isWon has something to tell the server.
    isChosen.opportunity = true
    // A quotation chosen earlier goes, since its products are replaced by those of the
    // opportunity.
    values.quotation = undefined
    // Loaded on the first need and again as long as there are none. The products don't wait for
    // the stages.
    if (!stages.data?.length) void savesWaitFor(loadStages())
    // An opportunity without products answers undefined, which leaves the amount as it is.
    return copyFrom(
      () => opportunityProducts(id),
      copied => (copied.length ? (getMoney(money) ?? '') : undefined),
    )
  }

  // The amount is read from the values that came with the choice; where there are none, the
  // contract's amount is left alone.
  const takeQuotation = ({ id, quotationDetailVoList: values }: QuotationChoice) =>
    copyFrom(
      () => quotationProducts(id),
      () => (values ? (getMoney(valueIn(values, 'quote_amount') as Amount) ?? '') : undefined),
    )

  // Everything that hung on the previous customer is reset. The opportunity counts as chosen too,
  // since emptying it is a change the server must hear of.
  function takeCustomer({ isMake, agentId, agentName }: PickedRecord): void {
    isChosen.customer = isChosen.opportunity = true
    // A customer with isMake 0 becomes a first deal: the radio appears with '1' preset, and toSend
    // reports customerIsMake 1 unless the user switches it.
    state.isFirstDeal = isMake === 0
    state.agentId = agentId as string
    Object.assign(values, {
      isMake: state.isFirstDeal ? '1' : '0',
      agent: pickOf(agentId as string, agentName as string),
      opportunity: undefined,
      quotation: undefined,
    })
    // products on their way are those of another customer
    newCopy()
    // Called without new work, because the opportunity or quotation whose products were needed is
    // no longer chosen.
    savesNeed()
    customerChanged()
  }

  const head = useFixedForm(values, [
    {
      key: 'customer',
      label: '所属客户',
      kind: 'record',
      required: true,
      missing: '请选择所属客户',
      locked: isFixed,
      // Emptying the field brings no customer, and then nothing is reset.
      changed: customer => customer && takeCustomer(customer),
    },
    {
      key: 'isMake',
      label: '是否成交',
      kind: 'radio',
      options: [
        { id: '1', name: '是' },
        { id: '0', name: '否' },
      ],
      attributes: { mode: 'tiled' },
      shown: () => state.isFirstDeal,
    },
    {
      key: 'agent',
      label: '所属代理商',
      kind: 'row',
      hint: '请选择代理商',
      required: true,
      rows: useAgents(() => state.agentId),
      settings: { title: '选择代理商' },
      locked: isFixed,
      shown: () => Boolean(state.agentId),
    },
    {
      key: 'opportunity',
      label: '所属商机',
      kind: 'row',
      hint: '请选择商机',
      rows: opportunities,
      settings: { title: '选择商机' },
      locked: () => state.isOpportunityFixed,
      // takeOpportunity runs right here and clears the rows; what it returns, the fetching, is
      // handed to savesNeed.
      changed: opportunity => opportunity && savesNeed(takeOpportunity(opportunity)),
    },
    {
      key: 'quotation',
      label: '所属报价单',
      kind: 'row',
      hint: '请选择报价单',
      rows: useQuotations(
        () => values.customer?.id,
        () => values.opportunity?.id,
      ),
      settings: { title: '选择报价单' },
      locked: () => state.isQuotationFixed,
      changed: quotation => quotation && savesNeed(takeQuotation(quotation)),
    },
  ])

  // Fills in a stored contract without marking anything as chosen, so saving it untouched sends
  // neither customerIsMake nor opportunityIsTrade. A stored opportunity or quotation is locked
  // from then on.
  function takeOver(stored: StoredOrigin): void {
    const { agentId, opportunityId, opportunityName, quotationId } = stored
    Object.assign(values, {
      customer: pickOf(stored.customerId, stored.customerName),
      agent: pickOf(agentId, stored.agentName || agentId),
      opportunity: pickOf(opportunityId, opportunityName || opportunityId),
      quotation: pickOf(quotationId, stored.quotationName),
    })
    Object.assign(state, {
      agentId,
      isOpportunityFixed: Boolean(opportunityId),
      isQuotationFixed: Boolean(quotationId),
    })
  }

  /** Whether the contract wins its opportunity: unknown without the stages. */
  function isWon(): { opportunityIsTrade?: 0 | 1 } {
    // Untouched means no statement at all, whereas an opportunity that was emptied answers 0.
    if (!isChosen.opportunity) return {}
    if (!values.opportunity) return { opportunityIsTrade: 0 }
    if (stages.state !== 'ready') return {}
    // If several stages carry isTrade 1, the last one counts.
    const won = stages.data?.filter(({ isTrade }) => isTrade === 1).at(-1)
    const chosen = opportunities.value.data?.find(row => row.id === values.opportunity!.id)
    // Answers 1 when the opportunity isn't yet at the winning stage: with '9' as that stage, an
    // opportunity at '5' gives 1 and one at '9' gives 0. One that isn't among the loaded rows
    // gives 0 as well.
    return { opportunityIsTrade: chosen && chosen.processId !== won?.id ? 1 : 0 }
  }

  const toSend = () => ({
    customerId: values.customer?.id,
    agentId: values.agent?.id ?? '',
    opportunityId: values.opportunity?.id ?? '',
    quotationId: values.quotation?.id ?? '',
    ...(isChosen.customer && { customerIsMake: Number(values.isMake) }),
    ...isWon(),
  })

  return { values, head, takeOver, takeOpportunity, toSend }
}
