/** The records that the business-record picker offers: where each module's come from, and what they are called. */
import { crmApi } from '@/api/crm'
import type { BodyCall, ReplyCall } from '@/api/factories'
import { systemApi } from '@/api/system'
import type { Envelope, PageResult } from '@/common/reply'
import { getFormItem } from '@/mixins/forms/formDefinitions'
import type { PageParams, PageReply } from '@/mixins/lists/pagedList'
import type { Params } from '@/shell/address'
import { getFindFormValById, type RecordWithValues } from '@/util/defineForm/values'
import { delHtmlTag } from '@/util/richText'
import type { BusinessCommonPick } from './businessCommon'

/** A record of any module, as far as the picker shows it. */
export type BusinessRow = BusinessCommonPick & {
  customerId?: string
  customerName?: string
  /** The record that a follow-up belongs to. */
  objectType?: string
  objectName?: string
  /** Whom a friend's record is about; `type` 1: on WeChat, else on WeCom. */
  friends?: { name?: string; avatar?: string; type?: number }
  remark?: string
  /** The colleagues who know the friend. */
  wxUserList?: { name?: string }[]
}

/** A record as it is listed, with whatever else its type has. */
export type ListedRecord = RecordWithValues & { id: string }

type Received = ListedRecord & Partial<BusinessRow> & { followVo?: { content?: string } }

export interface RecordsQuery {
  /** "customer": what belongs to one customer, unpaged. Else the system that is asked. */
  apiType: string
  modular: string
  q: string
  poolId: string
  customerId: string
  /** Customers that were picked: records of theirs are wanted. */
  customerIdList: string[]
}

type Ask = (query: Partial<RecordsQuery>, page: PageParams) => Promise<PageReply<Received>>

const paged =
  (call: BodyCall<[data?: unknown, query?: Params]>): Ask =>
  async (query, page) => {
    const { success, data } = await call<PageResult<Received>>(query, page)
    return success === 0 ? (data ?? unpaged([])) : 'refused'
  }

/** All came at once: no count leads to a next page. */
const unpaged = (records: Received[]) => ({ records, total: 0 })

const listOf = ({ success, data }: Envelope<Received[]>): PageReply<Received> =>
  success === 0 ? unpaged(data ?? []) : 'refused'

const inAddress = ({ customerIdList, ...query }: Partial<RecordsQuery>): Params => ({
  ...query,
  customerIdList: customerIdList?.join(),
})

const ofCustomer =
  (call: ReplyCall<[query?: Params]>): Ask =>
  async query =>
    listOf((await call<Received[]>(inAddress(query))).data)

const customerRecords: Record<string, Ask> = {
  contacts: ofCustomer(crmApi.getCustomerContactsList),
  contract: ofCustomer(crmApi.getCustomerContractList),
  opportunity: ofCustomer(crmApi.getCustometOpportunityList),
}

const organisation: Record<string, Ask> = {
  user: paged(systemApi.getCommonUserList),
  branch: async query => listOf(await systemApi.getCommonBranchList<Received[]>(inAddress(query))),
}

function sourceOf({ apiType, modular }: RecordsQuery): Ask {
  if (apiType === 'customer' && customerRecords[modular]) return customerRecords[modular]
  return (
    organisation[modular] ??
    paged(apiType === 'ticket' ? systemApi.getTicketCommonModular : systemApi.getCommonModular)
  )
}

/** Whether records of the module belong to a customer. */
export const isOfCustomer = (modular = ''): boolean =>
  !['customer', 'friends', 'wx_friends'].includes(modular)

export async function loadRecords(query: RecordsQuery, page: PageParams): Promise<PageReply<BusinessRow>> {
  const { apiType, modular, q, poolId, customerId, customerIdList } = query
  const reply = await sourceOf(query)(
    {
      modular,
      q,
      poolId,
      ...(isOfCustomer(modular) && { customerIdList }),
      ...(apiType === 'customer' && { customerId }),
    },
    page,
  )
  return reply === 'refused' ? reply : { ...reply, records: await named(modular, reply.records) }
}

const numbered = ['quotation', 'quotation_particular']

/** Reads what records of a type are called: most by a field of their form, some by their number. */
export async function titleReader(type: string): Promise<(record: ListedRecord) => string> {
  if (numbered.includes(type)) return ({ generateNum }) => String(generateNum ?? '')
  if (type === 'ticket')
    return ({ title, ticketTemplateTypeName }) => `${title || '--'} ${ticketTemplateTypeName ?? ''}`
  const field = (await getFormItem(type)).find(({ systemField }) => systemField === 'name')
  return record => (field ? getFindFormValById(`${type}DetailVoList`, record, field) : '')
}

/** These have no form with a name in it. */
const selfNamed = ['friends', 'wx_friends', 'follow']

async function named(modular: string, records: Received[] = []): Promise<BusinessRow[]> {
  const rows = records.map(record => ({ modularType: modular, ...record, name: ownName(record) }))
  if (selfNamed.includes(modular) || rows.every(({ name }) => name)) return rows
  // clues go by several codes
  const titleOf = await titleReader(modular.includes('clue') ? 'clue' : modular)
  return rows.map(row => ({ ...row, name: row.name || titleOf(row) }))
}

const ownName = ({ friends, followVo, name }: Received): string =>
  friends?.name ?? (followVo ? delHtmlTag(followVo.content) : name) ?? ''

/** What is handed back of a record; of a friend, all that is known. */
export const toPick = (row: BusinessRow): BusinessCommonPick =>
  row.friends ? row : { id: row.id, name: row.name, modularType: row.modularType }
