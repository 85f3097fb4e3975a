/** What the lists of collections and of collection plans have in common. */
import { hasWorked, type Envelope, type ListQuery, type PageResult } from '@/common/reply'
import type { CollectionRecord } from '@/api/records'
import type { RecordListConfig } from '@/mixins/lists/recordList'
import type { Params } from '@/shell/address'

/** What of the list's choices the server knows here. */
const members = [
  'current',
  'size',
  'q',
  'beginTime',
  'endTime',
  'arrivalBeginTime',
  'arrivalEndTime',
  'isArrival',
  'companyInvoiceId',
  'arrivalWay',
  'moneyMin',
  'moneyMax',
  'dataPermission',
  'typeDataPermission',
  'dataPermissions',
  'ticketTemplateId',
  'permission',
]

type PageCall<Row> = (body: unknown, query: Params) => Promise<Envelope<PageResult<Row>>>

export const collectionList = <Row extends CollectionRecord>(call: PageCall<Row>) =>
  ({
    request: ({ current, size, permission, ...choices }: ListQuery) => {
      const all: Record<string, unknown> = { ...choices, current, size, permission }
      const body = Object.fromEntries(members.filter(name => name in all).map(name => [name, all[name]]))
      return call(body, { current, size, ...permission })
    },
    succeeded: hasWorked,
    showSwitch: false,
    showRadius: true,
    showTotal: false,
    isSort: false,
  }) satisfies Partial<RecordListConfig<Row>>
