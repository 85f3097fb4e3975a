/** The records that the business-record picker offers: where each module's come from, and what they are called. */
import { crmApi } from '@/api/crm'
import type { BodyCall, ReplyCall } from '@/api/factories'
import { systemApi } from '@/api/system'
import type { Envelope, PageResult } from '@/common/reply'
import type { DefineFormVo } from '@/util/defineForm/model'
import { getFindFormValById, type RecordWithValues } from '@/util/defineForm/values'
import { delHtmlTag } from '@/util/text'
import type { BusinessCommonPick } from './businessCommon'
import { getFormItem } from './formValues'
import type { PageParams, PageReply } from './pagedList'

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

type Received = RecordWithValues &
  Partial<BusinessRow> & {
    id: string
    title?: string
    ticketTemplateTypeName?: string
    generateNum?: string
    followVo?: { content?: string }
  }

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

type Ask = (query: object, page: PageParams) => Promise<PageReply<Received>>

const paged =
  (call: BodyCall<[data?: unknown, query?: object]>): Ask =>
  async (query, page) => {
    const { success, data } = await call<PageResult<Received>>(query, page)
    return success === 0 ? (data ?? unpaged([])) : 'refused'
  }

/** All came at once: no count leads to a next page. */
const unpaged = (records: Received[]) => ({ records, total: 0 })

const listOf = ({ success, data }: Envelope<Received[]>): PageReply<Received> =>
  success === 0 ? unpaged(data ?? []) : 'refused'

const ofCustomer =
  (call: ReplyCall<[query?: unknown]>): Ask =>
  async query =>
    listOf((await call<Received[]>(query)).data)

const customerRecords: Record<string, Ask> = {
  contacts: ofCustomer(crmApi.getCustomerContactsList),
  contract: ofCustomer(crmApi.getCustomerContractList),
  opportunity: ofCustomer(crmApi.getCustometOpportunityList),
}

const organisation: Record<string, Ask> = {
  user: paged(systemApi.getCommonUserList),
  branch: async query => listOf(await systemApi.getCommonBranchList<Received[]>(query)),
}

function sourceOf({ apiType, modular }: RecordsQuery): Ask {
  if (apiType === 'customer' && customerRecords[modular]) return customerRecords[modular]
  return (
    organisation[modular] ??
    paged(apiType === 'ticket' ? systemApi.getTicketCommonModular : systemApi.getCommonModular)
  )
}

/** These do not belong to a customer. */
const independent = ['customer', 'friends', 'wx_friends']

export async function loadRecords(query: RecordsQuery, page: PageParams): Promise<PageReply<BusinessRow>> {
  const { apiType, modular, q, poolId, customerId, customerIdList } = query
  const reply = await sourceOf(query)(
    {
      modular,
      q,
      poolId,
      ...(!independent.includes(modular) && { customerIdList }),
      ...(apiType === 'customer' && { customerId }),
    },
    page,
  )
  return reply === 'refused' ? reply : { ...reply, records: await named(modular, reply.records) }
}

/** Clues go by several codes. */
const formOf = (modular: string) => (modular.includes('clue') ? 'clue' : modular)

const ownNames: Record<string, (record: Received) => string> = {
  friends: ({ friends }) => friends?.name ?? '',
  wx_friends: ({ friends }) => friends?.name ?? '',
  follow: ({ followVo }) => delHtmlTag(followVo?.content),
  ticket: ({ name, title, ticketTemplateTypeName = '' }) =>
    name || `${title || '--'} ${ticketTemplateTypeName}`,
  quotation: ({ name, generateNum = '' }) => name || generateNum,
  quotation_particular: ({ name, generateNum = '' }) => name || generateNum,
}

async function named(modular: string, records: Received[]): Promise<BusinessRow[]> {
  const nameOf = ownNames[modular] ?? (await nameReader(formOf(modular), records))
  return records.map(record => ({ modularType: modular, ...record, name: nameOf(record) }))
}

async function nameReader(type: string, records: Received[]): Promise<(record: Received) => string> {
  const field = records.every(({ name }) => name) ? undefined : await nameFieldOf(type)
  return record => record.name || (field ? getFindFormValById(`${type}DetailVoList`, record, field) : '')
}

/** The field that holds the name of a type's records. */
export const nameFieldOf = async (type: string): Promise<DefineFormVo | undefined> =>
  (await getFormItem(type)).find(({ systemField }) => systemField === 'name')

/** What is handed back of a record; of a friend, all that is known. */
export const toPick = (row: BusinessRow): BusinessCommonPick =>
  row.friends ? row : { id: row.id, name: row.name, modularType: row.modularType }
