/** Access that colleagues were given to a record, or to all records of a kind under it. */
import { textOf, type Fields, type PersonCall, type Routes, type StaffCall } from '../call.ts'
import { toPage } from '../paging.ts'
import { Said } from '../reply.ts'
import type { Row } from './store.ts'
import { tableOf } from './tables.ts'

/**
 * One share is one thing given to one colleague; a thing given to three people is three entries.
 * The thing is told by objectType and objectId together, since "all" as an id says nothing without
 * its type.
 */
export interface Share {
  id: string
  /** The record under which it was shared. */
  customerId: string
  /**
   * The type of a table, not its name: shareStatus compares it with table.type, so lines of a
   * quotation stand here as quotation_particular.
   */
  objectType: string
  /** Or "all". */
  objectId: string
  /** The colleague. */
  dataShareId: string
}

/** 1: mine, and shared with others, 2: shared with me, else 0. */
export function shareStatus({ company: { store }, me }: PersonCall, { id, table, columns }: Row): 0 | 1 | 2 {
  const isMine = columns.userId === me.id
  // An owner looks for shares to somebody else, anyone else for shares to themselves; the
  // comparison with isMine covers both. If A owns a record shared with B, A gets 1, B gets 2 and C
  // gets 0. A share of "all" counts only for the same type under the same customer.
  const isShared = store.shares.some(
    share =>
      (share.dataShareId === me.id) !== isMine &&
      (share.objectId === id ||
        (share.objectId === 'all' &&
          share.objectType === table.type &&
          share.customerId === columns.customerId)),
  )
  return isShared ? (isMine ? 1 : 2) : 0
}

/**
 * An empty customerId in the query falls through to the one in the body.
 */
const sharesOf = ({ company: { store }, query, fields }: StaffCall) =>
  store.shares.filter(share => share.customerId === (query.customerId || fields.customerId))

function shownShare({ company: { store, users } }: StaffCall, share: Share) {
  // No record has the id "all", so such a share is named by its kind: for contract it reads 全部订单.
  const row = store.rows.get(share.objectId)
  return {
    ...share,
    objectName: row ? store.nameOf(row) : `全部${tableOf(share.objectType)?.label ?? ''}`,
    dataShareName: users.find(user => user.id === share.dataShareId)?.name ?? '',
  }
}

/** One row for each thing shared, with all who may see it. */
function summary(call: StaffCall) {
  const shares = sharesOf(call)
  // Keeps the first share of each thing, so the rows stand in the order in which things were first
  // shared.
  const isFirst = (share: Share, index: number) => shares.findIndex(other => isSame(other, share)) === index
  return shares.filter(isFirst).map(first => {
    // Two shares of one contract, to A and to B, become one row with "A、B". Its id remains that of
    // the first share.
    const names = shares
      .filter(share => isSame(share, first))
      .map(share => shownShare(call, share).dataShareName)
    return { ...shownShare(call, first), dataShareName: names.join('、') }
  })
}

/**
 * Leaves customer and colleague out. The lists compare within sharesOf, which is already narrowed
 * to one customer, and the batch withdrawal tests the customer itself.
 */
const isSame = (share: Share, { objectType, objectId }: Pick<Share, 'objectType' | 'objectId'>) =>
  share.objectType === objectType && share.objectId === objectId

function save(call: StaffCall) {
  const { newId, store } = call.company
  const customerId = call.query.customerId ?? ''
  // The body is a list, which is why the customer comes from the query. The search runs anew for
  // each entry, after the earlier ones were added, so an entry that is sent twice is stored once.
  for (const { dataShareId, objectId, objectType } of call.body as Fields[]) {
    const share = {
      customerId,
      objectType: textOf(objectType),
      objectId: textOf(objectId),
      dataShareId: textOf(dataShareId),
    }
    const isShared = store.shares.some(
      other => isSame(other, share) && other.dataShareId === share.dataShareId,
    )
    if (!isShared) store.shares.push({ id: newId(), ...share })
  }
  return new Said('分享成功')
}

function withdraw({ company: { store } }: StaffCall, isWithdrawn: (share: Share) => boolean) {
  const left = store.shares.filter(share => !isWithdrawn(share))
  // Empties and refills the same array, so whoever holds store.shares goes on seeing the current
  // list.
  store.shares.splice(0, Infinity, ...left)
  return new Said('删除成功')
}

export const shareRoutes: Routes = {
  'GET /crm/dataShare/list': summary,
  'POST /crm/dataShare/saveBatch': save,
  'POST /crm/dataShare/saveBatchCustomer': save,
  'POST /crm/dataShare/pageDetailByType': call => {
    // The fields are passed whole, but isSame reads only objectType and objectId from them.
    const shares = sharesOf(call).filter(share => isSame(share, call.fields as unknown as Share))
    return toPage(
      shares.map(share => shownShare(call, share)),
      call,
    )
  },
  'POST /crm/dataShare/deleteBatchByObjectType': call =>
    withdraw(call, share =>
      (call.body as Share[]).some(row => share.customerId === row.customerId && isSame(share, row)),
    ),
  'DELETE /crm/dataShare/:id': call => withdraw(call, share => share.id === call.path.id),
}
