/** What the lists of collections and of collection plans have in common. */
import { hasWorked, type Envelope, type ListQuery, type PageResult } from '@/common/reply'
import type { CollectionRecord } from '@/api/records'
import type { RecordListConfig } from '@/mixins/lists/recordList'
import type { Params } from '@/shell/address'
import { knownMembers } from './knownMembers'

/**
 * The filters that these lists hand on in the body of the request.
 */
const members = ['arrivalBeginTime', 'arrivalEndTime', 'isArrival', 'companyInvoiceId', 'arrivalWay']

type PageCall<Row> = (body: unknown, query: Params) => Promise<Envelope<PageResult<Row>>>

/**
 * Takes the call that fetches a page and returns the shared part of a list's configuration, to be
 * completed by each list.
 */
export const collectionList = <Row extends CollectionRecord>(call: PageCall<Row>) =>
  ({
    // Splits the query in two: the filters go into the body, while the page, its size and the
    // members of `permission` go into the address. Without a permission the spread adds nothing.
    request: (query: ListQuery) => {
      const { current, size, permission } = query
      return call(knownMembers(query, members), { current, size, ...permission })
    },
    succeeded: hasWorked,
    // their client has told them
    isQuiet: true,
    showSwitch: false,
    showRadius: true,
    showTotal: false,
    isSort: false,
  }) satisfies Partial<RecordListConfig<Row>>
