/** Work plans. One that is linked to records stands in their journeys, with what came of it. */
import { textOf, type Fields, type Routes, type StaffCall } from '../call.ts'
import type { User } from '../company.ts'
import { now, type Store } from '../crm/store.ts'
import { fileInfo } from '../files/index.ts'
import { tell } from '../notices/index.ts'
import { copyNotice, toDoNotice } from '../notices/tasks.ts'
import { Refusal, Said } from '../reply.ts'

export interface PlanLink {
  modularType: string
  modularId: string
  name?: string
  /** Of a customer: what it counts for the company. */
  score?: number
}

/** What was written about a plan. */
export interface Result {
  id: string
  /** 2: on signing in, 3: on signing out. */
  type: 1 | 2 | 3
  /** Rich text. */
  content: string
  creator: string
  creatName: string
  createTime: string
  uploadFileList: Fields[]
  isComplete: number
}

/** As its own screen, lists and journeys tell it. */
export interface PlanVo extends Fields {
  id: string
  title: string
  level: string
  typeId: string
  startTime: string
  endTime: string
  isComplete: number
  isOutWorker: number
  creator: string
  playersList: string[]
  ccList: string[]
  modularList: PlanLink[]
  resultVoList: Result[]
  signInTime?: string
  signOutTime?: string
}

export interface Plan {
  vo: PlanVo
  likes: Set<string>
  /** They follow it. */
  collectors: Set<string>
  readers: Set<string>
  /** What was said about it, and what was done with it; the latest comes last. */
  talk: Fields[]
}

/** Customers count between 1 and 10. */
const scoreOf = (id: string) => 1 + Number(id.slice(-2)) / 11

const linkOf = (store: Store, { modularType, modularId, name }: PlanLink): PlanLink => {
  const row = store.rows.get(modularId)
  return {
    modularType,
    modularId,
    name: row ? store.nameOf(row) : (name ?? ''),
    ...(modularType === 'customer' && { score: Math.round(scoreOf(modularId) * 10) / 10 }),
  }
}

/** People and records are kept with their names. */
function namesOf(store: Store, { playersList = [], ccList = [], modularList = [] }: Fields) {
  const { users } = store.company
  const names = (ids: unknown) => (ids as string[]).map(id => users.find(user => user.id === id)?.name ?? '')
  return {
    playersList: playersList as string[],
    ccList: ccList as string[],
    playersNameList: names(playersList),
    ccNameList: names(ccList),
    modularList: (modularList as PlanLink[]).map(link => linkOf(store, link)),
  }
}

export function keepPlan(store: Store, by: User, content: Fields, at = now()): Plan {
  const vo: PlanVo = {
    title: '',
    level: 'normal',
    typeId: '',
    startTime: at,
    endTime: at,
    isOutWorker: 0,
    isComplete: 0,
    resultVoList: [],
    uploadFileList: [],
    ...content,
    ...namesOf(store, content),
    id: store.company.newId(),
    creator: by.id,
    creatorName: by.name,
    head: by.head,
    createTime: at,
  }
  const plan: Plan = { vo, likes: new Set(), collectors: new Set(), readers: new Set(), talk: [] }
  store.plans.set(vo.id, plan)
  return plan
}

/** Tells of a plan in the journeys of the records that it is linked to. */
export function tellPlan(store: Store, by: User, { vo }: Plan): void {
  for (const { modularId } of vo.modularList) {
    const row = store.rows.get(modularId)
    if (row) store.record(row, 'create_schedule', by, { scheduleVo: vo, at: String(vo.createTime) })
  }
}

export function planOf({ company: { store }, path, query, fields, body }: StaffCall): Plan {
  const id = path.id ?? (textOf(fields.scheduleId ?? fields.id ?? query.id) || textOf(body))
  const plan = store.plans.get(id)
  if (!plan) throw new Refusal(500, '计划不存在或已被删除')
  return plan
}

/** Of a plan that is open still, by whoever made it. */
function ownPlan(call: StaffCall): Plan {
  const plan = planOf(call)
  if (plan.vo.creator !== call.me.id) throw new Refusal(500, '只有创建人可以修改计划')
  return plan
}

/** What was done with a plan stands among the comments on it. */
export function note({ company, me }: StaffCall, { talk }: Plan, more: Fields): void {
  talk.push({
    id: company.newId(),
    replyId: '0',
    userId: me.id,
    userName: me.name,
    createTime: now(),
    content: '',
    ...more,
  })
}

const filesOf = ({ world }: StaffCall, ids: unknown) =>
  ((ids ?? []) as string[]).map(id => fileInfo(world, id))

export const attached = (call: StaffCall, { fileIdList, ...content }: Fields): Fields => ({
  ...content,
  uploadFileList: filesOf(call, fileIdList),
})

/** Whoever has just come to take part in a plan, or to know of it, is told. */
function tellNewcomers({ company, me }: StaffCall, vo: PlanVo, before?: PlanVo): void {
  const newIn = (key: 'playersList' | 'ccList') =>
    vo[key].filter(id => id !== me.id && !before?.[key].includes(id))
  tell(company, newIn('playersList'), toDoNotice('scheduleCreate', me, vo))
  const readers = newIn('ccList').filter(id => !vo.playersList.includes(id))
  tell(company, readers, copyNotice(me, vo))
}

function add(call: StaffCall) {
  const { store } = call.company
  const plan = keepPlan(store, call.me, attached(call, call.fields))
  tellPlan(store, call.me, plan)
  tellNewcomers(call, plan.vo)
  return new Said('新增成功', plan.vo.id)
}

function change(call: StaffCall) {
  const { vo } = ownPlan(call)
  const before = { ...vo }
  Object.assign(vo, attached(call, call.fields), namesOf(call.company.store, call.fields))
  tellNewcomers(call, vo, before)
  return new Said('修改成功')
}

function remove(call: StaffCall) {
  call.company.store.plans.delete(ownPlan(call).vo.id)
  return new Said('删除成功')
}

/** Whoever opens a plan has read it. */
function show(call: StaffCall) {
  const plan = planOf(call)
  const { me, company } = call
  const { vo, likes, collectors, readers } = plan
  if (me.id !== vo.creator && !readers.has(me.id)) {
    readers.add(me.id)
    note(call, plan, { eventType: 'red' })
  }
  return {
    ...vo,
    like: likes.has(me.id),
    collect: collectors.has(me.id),
    readList: company.users
      .filter(({ id }) => readers.has(id))
      .map(({ id, name: userName }) => ({ id, userName })),
  }
}

const lastReaders = ({ company, me }: StaffCall) =>
  [...company.store.plans.values()].findLast(({ vo }) => vo.creator === me.id)?.vo.ccList

export const planRoutes: Routes = {
  'POST /system/schedule': add,
  'PUT /system/schedule': change,
  'GET /system/schedule/lastCcUser': lastReaders,
  'GET /system/schedule/:id': show,
  'DELETE /system/schedule/:id': remove,
}
