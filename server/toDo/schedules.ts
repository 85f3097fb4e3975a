/** Work plans. One that is linked to records stands in their journeys. */
import { textOf, type Fields, type Routes, type StaffCall } from '../call.ts'
import type { Company } from '../company.ts'
import { now } from '../crm/store.ts'
import { fileInfo } from '../files/index.ts'
import { remember } from '../memory.ts'
import { Refusal, Said } from '../reply.ts'

/**
 * Serves work plans from a Map of its own for each company, keyed by plan id. Adding a plan builds
 * it from the form, keeps it and then records it in the journey of each linked record that exists.
 * Changing one runs the form through the same contentOf and writes over the kept object.
 */
interface Link {
  modularType: string
  modularId: string
}

const plansOf = remember<Company, Map<string, Fields>>(() => new Map())

/**
 * An id in the path goes before one in the form, so showing and changing share this lookup.
 */
const planOf = ({ company, path, fields }: StaffCall) => {
  const plan = plansOf(company).get(path.id ?? textOf(fields.id))
  if (!plan) throw new Refusal(500, '计划不存在或已被删除')
  return plan
}

/** The plan as it is kept, from what the form sends. */
function contentOf({ world, company: { store, users }, fields }: StaffCall): Fields {
  // Lists that the form leaves out become empty ones, also on a change, so a form must send the
  // lists it wants to keep.
  const { fileIdList = [], modularList = [], playersList = [], ccList = [], ...plan } = fields
  // An unknown id gives an empty name instead of being dropped, so names and ids stay at matching
  // positions.
  const namesOf = (ids: unknown) =>
    (ids as string[]).map(id => users.find(user => user.id === id)?.name ?? '')
  const nameOf = ({ modularId }: Link) => {
    const row = store.rows.get(modularId)
    return row ? store.nameOf(row) : ''
  }
  return {
    ...plan,
    playersList,
    ccList,
    playersNameList: namesOf(playersList),
    ccNameList: namesOf(ccList),
    modularList: (modularList as Link[]).map(link => ({ ...link, name: nameOf(link) })),
    uploadFileList: (fileIdList as string[]).map(id => fileInfo(world, id)),
  }
}

function add(call: StaffCall) {
  const { company, me } = call
  const { store } = company
  // The keys after the form's content win over it, so a form cannot choose the id, the creator or
  // the time of a new plan.
  const plan = {
    ...contentOf(call),
    id: company.newId(),
    isComplete: 0,
    creator: me.id,
    creatorName: me.name,
    head: me.head,
    createTime: now(),
  }
  plansOf(company).set(plan.id, plan)
  for (const { modularId } of (call.fields.modularList ?? []) as Link[]) {
    const row = store.rows.get(modularId)
    if (row) store.record(row, 'create_schedule', me, { scheduleVo: plan })
  }
  return new Said('新增成功', plan.id)
}

function change(call: StaffCall) {
  // planOf runs first, so a missing plan is refused before anything is built. The object is
  // changed in place and needs no second set on the Map.
  Object.assign(planOf(call), contentOf(call))
  return new Said('修改成功')
}

/**
 * The Map keeps the order of adding, so this is the latest plan by the caller; without one the
 * answer is undefined.
 */
const lastReaders = ({ company, me }: StaffCall) =>
  [...plansOf(company).values()].findLast(({ creator }) => creator === me.id)?.ccList

export const scheduleRoutes: Routes = {
  'POST /system/schedule': add,
  'PUT /system/schedule': change,
  'GET /system/schedule/lastCcUser': lastReaders,
  'GET /system/schedule/:id': planOf,
}
