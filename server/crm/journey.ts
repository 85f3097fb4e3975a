/** The journey of a record: what happened to it, newest first. */
import { textOf, type Fields, type Routes, type StaffCall } from '../call.ts'
import { fileInfo } from '../files/index.ts'
import { tell } from '../notices/index.ts'
import { commentNotice } from '../notices/tasks.ts'
import { toPage, wantedValues } from '../paging.ts'
import { Refusal, Said } from '../reply.ts'
import { usersInScope } from '../staff/index.ts'
import { submitFollow } from './review.ts'
import { completeTask } from './stages.ts'
import { now, type JourneyEvent } from './store.ts'

export function shownEvent({ company, me }: StaffCall, event: JourneyEvent) {
  const { likes, comments, more, about: _about, ...common } = event
  const { name = '', head } = company.users.find(user => user.id === event.creator) ?? {}
  return {
    ...common,
    ...more,
    creatorName: name,
    head,
    creatorUser: { id: event.creator, name, head },
    isLike: likes.has(me.id) ? 1 : 0,
    likeCount: likes.size,
    commentVoList: comments,
  }
}

const newest = (events: JourneyEvent[]) => [...events].sort((a, b) => (a.createTime < b.createTime ? 1 : -1))

export function journeyOf(call: StaffCall) {
  const { store } = call.company
  const types = wantedValues(call.fields.type)
  const objectId = textOf(call.fields.objectId ?? call.query.objectId)
  const events = newest(store.events).filter(
    event => event.about.includes(objectId) && (types.length === 0 || types.includes(event.type)),
  )
  const page = toPage(events, call)
  return { ...page, records: page.records.map(event => shownEvent(call, event)) }
}

const eventOf = ({ company, query, fields, path }: StaffCall) =>
  company.store.events.find(({ id }) => id === (path.id ?? query.eventId ?? fields.eventId))

/** Likes and unlikes by turns. */
function like(call: StaffCall) {
  const likes = eventOf(call)?.likes
  if (!likes?.delete(call.me.id)) likes?.add(call.me.id)
}

function comment(call: StaffCall) {
  const { me, company, fields } = call
  const event = eventOf(call)
  if (!event) throw new Refusal(500, '该记录已被删除')
  event.comments.push({
    id: company.newId(),
    creatorName: me.name,
    content: textOf(fields.content),
    createTime: now(),
  })
  if (event.creator !== me.id) tell(company, [event.creator], commentNotice(me, event))
  return new Said('评论成功')
}

/** Writes down a contact with the customer, and answers its id. */
export function follow(call: StaffCall): string {
  const { store } = call.company
  const row = store.find(call.fields.objectId)
  const sent = (call.fields.follow ?? {}) as Fields
  const nameOf = (id: unknown) => {
    const other = store.rows.get(textOf(id))
    return other ? store.nameOf(other) : ''
  }
  const followVo = {
    ...sent,
    id: call.company.newId(),
    contactsName: nameOf(sent.contactsId),
    followTypeName: nameOf(sent.followTypeId),
    uploadFileVoList: ((sent.uploadFileList ?? []) as Fields[]).map(({ id }) =>
      fileInfo(call.world, textOf(id)),
    ),
  }
  const event = store.record(row, 'follow', call.me, { followVo })
  if (row.table.name !== 'approval') submitFollow(store, event, { by: call.me })
  Object.assign(row.columns, { lastFollowTime: now(), lastFollowUserId: call.me.id })
  if (sent.nextContactTime) row.columns.nextContactTime = sent.nextContactTime
  if (row.table.name === 'clue' && row.columns.status === 1) row.columns.status = 2
  if (call.fields.processTaskId) completeTask(call, row, call.fields.processTaskId)
  return event.id
}

/** The follow-ups in which a word stands, newest first. */
export function followsWith(call: StaffCall, q = ''): JourneyEvent[] {
  const users = usersInScope(call)
  return newest(call.company.store.events).filter(
    ({ type, creator, more }) =>
      type === 'follow' && users.has(creator) && (!q || JSON.stringify(more.followVo).includes(q)),
  )
}

function followPage(call: StaffCall) {
  const { q, beginTime, endTime, scope } = call.fields as Record<string, string>
  const ids = wantedValues(call.fields.id)
  const events = followsWith(call, q).filter(
    ({ id, creator, createTime }) =>
      (ids.length === 0 || ids.includes(id)) &&
      (!beginTime || createTime >= beginTime) &&
      (!endTime || createTime <= endTime) &&
      (scope !== 'my' || creator === call.me.id),
  )
  const { rows, nameOf } = call.company.store
  const customerOf = ({ about }: JourneyEvent) =>
    about.map(id => rows.get(id)).find(row => row?.table.name === 'customer')
  const page = toPage(events, call)
  return {
    ...page,
    records: page.records.map(event => {
      const customer = customerOf(event)
      return { ...shownEvent(call, event), customerName: customer && nameOf(customer) }
    }),
  }
}

export const journeyRoutes: Routes = {
  'GET /crm/:table/eventList': call => journeyOf({ ...call, query: { ...call.query, size: '1000' } }).records,
  'POST /crm/event/followPage': followPage,
  'GET /crm/event/:id': call => {
    const event = eventOf(call)
    return event && shownEvent(call, event)
  },
  'GET /crm/eventComment/like': like,
  'GET /crm/eventComment/unLike': like,
  'POST /crm/eventComment': comment,
}
