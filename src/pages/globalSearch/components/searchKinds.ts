/** The kinds of records that one word is searched in: how they are listed, and where they open. */
import { crmApi } from '@/api/crm'
import type { ReplyCall } from '@/api/factories'
import type { ListQuery, PageResult } from '@/common/reply'
import { listRows } from '@/components/crm/listRows'
import { records } from '@/config/records'
import type { Address } from '@/config/screens'
import type { CardText } from '@/components/record/RecordCard.vue'
import type { Params } from '@/shell/address'
import type { FieldReader } from '@/util/defineForm/values'

export interface FoundRecord {
  id: string
  /** Of a contract, 1: not yet its final version. */
  type?: number
}

export interface SearchKind {
  name: string
  /** Of its form. */
  form: string
  request: ReplyCall<[query: ListQuery], PageResult>
  /** What every kind's rows say is read from the record that this kind's list brings. */
  row: (record: never, fields: FieldReader) => CardText
  address: Address
  query?: (record: FoundRecord, poolId: string) => Params
  /** Whom a row calls: the record itself, or the customer's contacts. */
  calls?: 'record' | 'contacts'
}

/** By the names under which the server answers, in the order of the tabs. */
export const searchKinds: Record<string, SearchKind> = {
  clue: {
    name: records.clue.name,
    form: 'clue',
    request: crmApi.getClueList,
    row: listRows.clue,
    address: records.clue.detail,
    query: () => ({ poolId: '', pageType: 'clue' }),
    calls: 'record',
  },
  cluePool: {
    name: records.cluePool.name,
    form: 'clue',
    request: crmApi.getCluePoolList,
    row: listRows.cluePool,
    address: records.clue.detail,
    query: (_record, poolId) => ({ poolId, pageType: 'cluePool' }),
    calls: 'record',
  },
  customer: {
    name: records.customer.name,
    form: 'customer',
    request: crmApi.getCustomerList,
    row: listRows.customer,
    address: records.customer.detail,
    query: () => ({ pageType: 'customer' }),
    calls: 'contacts',
  },
  contacts: {
    name: records.contacts.name,
    form: 'contacts',
    request: crmApi.getContactsList,
    row: listRows.contacts,
    address: records.contacts.detail,
    calls: 'record',
  },
  opportunity: {
    name: records.opportunity.name,
    form: 'opportunity',
    request: crmApi.getOpportunityList,
    row: listRows.opportunity,
    address: records.opportunity.detail,
  },
  quotation: {
    name: records.quotation.name,
    form: 'quotation',
    request: crmApi.getQuotationList,
    row: listRows.quotation,
    address: records.quotation.detail,
  },
  follow: {
    name: records.follow.name,
    form: 'follow',
    request: crmApi.getFollowPageList,
    row: listRows.follow,
    address: records.follow.detail,
  },
  agent: {
    name: records.agent.name,
    form: 'agent',
    request: crmApi.getAgentList,
    row: listRows.agent,
    address: records.agent.detail,
  },
  contract: {
    name: records.contract.name,
    form: 'contract',
    request: crmApi.getContractList,
    row: listRows.contract,
    address: records.contract.detail,
    query: ({ type }) => (type === 1 ? {} : { pageType: 'finally' }),
  },
  arrival: {
    name: records.collection.name,
    form: 'arrival',
    request: crmApi.getArrivalList,
    row: listRows.collection,
    address: records.collection.detail,
  },
  deputy: {
    name: records.deputy.name,
    form: 'deputy',
    request: crmApi.getDeputyList,
    row: listRows.deputy,
    address: records.deputy.detail,
  },
  make_invoice: {
    name: records.invoice.name,
    form: 'make_invoice',
    request: crmApi.getInvoiceList,
    row: listRows.invoice,
    address: records.invoice.detail,
  },
}

/** By kind the ids of what was found; of the pools, each with its own. */
export type SearchResult = Partial<Record<string, string[]>> & {
  cluePool?: { id: string; name: string; dataList: string[] }[]
}

export interface ResultTab {
  name: string
  kind: SearchKind
  ids: string[]
  poolId: string
}

export const resultTabs = (found: SearchResult): ResultTab[] =>
  Object.entries(searchKinds).flatMap(([key, kind]) => {
    const groups =
      key === 'cluePool'
        ? (found.cluePool ?? []).map(({ id, name, dataList }) => ({ poolId: id, name, ids: dataList }))
        : [{ poolId: '', name: kind.name, ids: (found[key] as string[] | undefined) ?? [] }]
    return groups
      .filter(({ ids }) => ids?.length)
      .map(({ name, ids, poolId }) => ({ name: `${name}(${ids.length})`, kind, ids, poolId }))
  })
