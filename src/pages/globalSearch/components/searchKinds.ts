/** The kinds of records that one word is searched in: how they are listed, and where they open. */
import { crmApi } from '@/api/crm'
import type { ReplyCall } from '@/api/factories'
import type { ListQuery, PageResult } from '@/common/reply'
import { listRows } from '@/components/crm/listRows'
import { records, type RecordName } from '@/config/records'
import type { CardText } from '@/components/record/RecordCard.vue'
import type { Params } from '@/shell/address'
import type { FieldReader } from '@/util/defineForm/values'

export interface FoundRecord {
  id: string
  /** Of a contract, 1: not yet its final version. */
  type?: number
}

export interface SearchKind {
  record: RecordName
  /** Of its form. */
  form: string
  request: ReplyCall<[query: ListQuery], PageResult>
  /** What every kind's rows say is read from the record that this kind's list brings. */
  row: (record: never, fields: FieldReader) => CardText
  query?: (record: FoundRecord, poolId: string) => Params
  /** Whom a row calls: the record itself, or the customer's contacts. */
  calls?: 'record' | 'contacts'
}

/** By the names under which the server answers, in the order of the tabs. */
export const searchKinds: Record<string, SearchKind> = {
  clue: {
    record: 'clue',
    form: 'clue',
    request: crmApi.getClueList,
    row: listRows.clue,
    query: () => ({ poolId: '', pageType: 'clue' }),
    calls: 'record',
  },
  cluePool: {
    record: 'cluePool',
    form: 'clue',
    request: crmApi.getCluePoolList,
    row: listRows.cluePool,
    query: (_record, poolId) => ({ poolId, pageType: 'cluePool' }),
    calls: 'record',
  },
  customer: {
    record: 'customer',
    form: 'customer',
    request: crmApi.getCustomerList,
    row: listRows.customer,
    query: () => ({ pageType: 'customer' }),
    calls: 'contacts',
  },
  contacts: {
    record: 'contacts',
    form: 'contacts',
    request: crmApi.getContactsList,
    row: listRows.contacts,
    calls: 'record',
  },
  opportunity: {
    record: 'opportunity',
    form: 'opportunity',
    request: crmApi.getOpportunityList,
    row: listRows.opportunity,
  },
  quotation: {
    record: 'quotation',
    form: 'quotation',
    request: crmApi.getQuotationList,
    row: listRows.quotation,
  },
  follow: {
    record: 'follow',
    form: 'follow',
    request: crmApi.getFollowPageList,
    row: listRows.follow,
  },
  agent: {
    record: 'agent',
    form: 'agent',
    request: crmApi.getAgentList,
    row: listRows.agent,
  },
  contract: {
    record: 'contract',
    form: 'contract',
    request: crmApi.getContractList,
    row: listRows.contract,
    query: ({ type }) => (type === 1 ? {} : { pageType: 'finally' }),
  },
  arrival: {
    record: 'collection',
    form: 'arrival',
    request: crmApi.getArrivalList,
    row: listRows.collection,
  },
  deputy: {
    record: 'deputy',
    form: 'deputy',
    request: crmApi.getDeputyList,
    row: listRows.deputy,
  },
  make_invoice: {
    record: 'invoice',
    form: 'make_invoice',
    request: crmApi.getInvoiceList,
    row: listRows.invoice,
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
        : [{ poolId: '', name: records[kind.record].name, ids: (found[key] as string[] | undefined) ?? [] }]
    return groups
      .filter(({ ids }) => ids?.length)
      .map(({ name, ids, poolId }) => ({ name: `${name}(${ids.length})`, kind, ids, poolId }))
  })
