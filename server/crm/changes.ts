/** What can be done to a record beside editing its form: each changes a few columns, and is told in its journey. */
import { textOf, type StaffCall } from '../call.ts'
import { Refusal } from '../reply.ts'
import { friendsOf } from '../wecom/seeds/friends.ts'
import { now, type Columns, type Row } from './store.ts'

interface Change {
  /** Type of the journey's entry. */
  event: string
  columns: (call: StaffCall, row: Row) => Columns
  message?: string
}

const toUser = ({ fields }: StaffCall): Columns => ({ userId: fields.userId, isAssign: 1 })

/** From the body, under the same names. */
const taken =
  (...names: string[]) =>
  ({ fields }: StaffCall): Columns =>
    Object.fromEntries(names.map(name => [name, fields[name]]))

/** Whose money an incoming payment is. */
const bonds = ['branchId', 'customerId', 'contractId', 'makeInvoiceId']

export const changes: Record<string, Change> = {
  updateUserId: { event: 'transfer', columns: toUser, message: '转移成功' },
  transfer: { event: 'transfer', columns: toUser, message: '转移成功' },
  assign: { event: 'assign', columns: toUser, message: '分配成功' },
  draw: {
    event: 'draw',
    columns: ({ me }) => ({ userId: me.id, isAssign: 1, drawTime: now(), isCanDraw: 0, isCanAssign: 0 }),
    message: '领取成功',
  },
  abandon: {
    event: 'abandon',
    columns: ({ fields }, { columns }) => ({
      userId: '',
      isAssign: 0,
      abandonTime: now(),
      poolId: fields.poolId ?? columns.poolId,
      isCanDraw: 1,
      isCanAssign: 1,
    }),
    message: '放弃成功',
  },
  make: { event: 'trade', columns: () => ({ isMake: 1 }), message: '已标记为成交' },
  updateNotes: { event: 'modify', columns: taken('notes') },
  updateTag: { event: 'modify', columns: taken('tagIdList') },
  bindContacts: { event: 'modify', columns: taken('contactsIdList') },
  cancelled: { event: 'cancelled', columns: () => ({ isCancelled: 1 }), message: '作废成功' },
  isBound: {
    event: 'associate',
    columns: (call, { columns }) => {
      if (columns.isBound === 1) throw new Refusal(500, '该到账信息已绑定')
      if (!call.company.store.rows.has(textOf(call.fields.customerId))) throw new Refusal(500, '请选择客户')
      return { isBound: 1, ...taken(...bonds)(call) }
    },
  },
  isNotBound: {
    event: 'associate',
    // whose money it was said to be is still known
    columns: ({ company: { store } }, { columns }) => ({
      isBound: 0,
      impCustomerName: columns.impCustomerName || store.nameOf(store.find(columns.customerId)),
      arrivalPlanId: undefined,
      ...Object.fromEntries(bonds.map(name => [name, undefined])),
    }),
  },
}

/** Links with friends in chat apps. */
export const linkChanges: Record<string, Change> = {
  relevanceCorpFriends: {
    event: 'bound_friends',
    // not everybody tells the name
    columns: ({ company, fields: { corpFriendsId, corpFriendsName } }) => ({
      corpFriendsId,
      corpFriendsName:
        corpFriendsName ||
        friendsOf(company).find(({ friends }) => friends.id === corpFriendsId)?.friends.name,
    }),
  },
  untieCorpFriends: {
    event: 'un_bound_friends',
    columns: () => ({ corpFriendsId: '', corpFriendsName: '' }),
  },
  relevanceWxFriends: { event: 'bound_wx_friends', columns: taken('wxFriendsId', 'wxFriendsName') },
  untieWxFriends: { event: 'un_bound_wx_friends', columns: () => ({ wxFriendsId: '', wxFriendsName: '' }) },
}
