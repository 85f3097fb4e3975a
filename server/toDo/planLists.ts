/** Whose plans there are on a day, and of which plans the user hears. */
import dayjs from 'dayjs'
import { textOf, type Routes, type StaffCall } from '../call.ts'
import { toPage, wantedValues } from '../paging.ts'
import { usersInScope } from '../staff/index.ts'
import type { Plan, PlanVo } from './plans.ts'

type Choice = (call: StaffCall) => (plan: Plan) => boolean

const takesPart = (id: string, { creator, playersList }: PlanVo) => creator === id || playersList.includes(id)

const mine: Choice =
  ({ me }) =>
  ({ vo }) =>
    takesPart(me.id, vo)

/** Those of colleagues whose records the user sees, and those that concern the user. */
const ofTeam: Choice = call => {
  const seen = usersInScope(call)
  const { id } = call.me
  return ({ vo }) => seen.has(vo.creator) || takesPart(id, vo) || vo.ccList.includes(id)
}

const copied: Choice =
  ({ me }) =>
  ({ vo }) =>
    vo.ccList.includes(me.id)

const followed: Choice =
  ({ me }) =>
  ({ collectors }) =>
    collectors.has(me.id)

/** Among those there are some that are wanted; without a wish all are. */
const hasWanted = (filter: unknown, values: string[]) => {
  const wanted = wantedValues(filter)
  return !wanted.length || values.some(value => wanted.includes(value))
}

function find(call: StaffCall, choice: Choice): PlanVo[] {
  const { fields, company } = call
  const [from, to] = [textOf(fields.startTime), textOf(fields.endTime)]
  const branchOf = (userId: string) => company.users.find(({ id }) => id === userId)?.branchId ?? ''
  return [...company.store.plans.values()]
    .filter(choice(call))
    .map(({ vo }) => vo)
    .filter(
      vo =>
        (!from || vo.endTime >= from) &&
        (!to || vo.startTime <= to) &&
        hasWanted(fields.levelList, [vo.level || 'normal']) &&
        hasWanted(fields.typeList, [vo.typeId]) &&
        hasWanted(fields.isOutWorker, [String(vo.isOutWorker)]) &&
        hasWanted(fields.playersList, vo.playersList) &&
        hasWanted(fields.creatorIdList, [vo.creator]) &&
        hasWanted(fields.branchIdList, [branchOf(vo.creator)]) &&
        hasWanted(
          fields.customerIdList,
          vo.modularList.map(({ modularId }) => modularId),
        ),
    )
}

const list = (choice: Choice) => (call: StaffCall) => find(call, choice)

/** The latest first. */
const page = (choice: Choice) => (call: StaffCall) =>
  toPage(
    find(call, choice).sort((a, b) => (a.startTime < b.startTime ? 1 : -1)),
    call,
  )

/** The days of a month that have plans. */
const days = (choice: Choice) => (call: StaffCall) => {
  const plans = find(call, choice)
  const first = dayjs(textOf(call.fields.startTime))
  return Array.from({ length: first.daysInMonth() }, (_, index) =>
    first.add(index, 'day').format('YYYY-MM-DD'),
  ).filter(day =>
    plans.some(({ startTime, endTime }) => startTime.slice(0, 10) <= day && day <= endTime.slice(0, 10)),
  )
}

export const planListRoutes: Routes = {
  'POST /system/schedule/myList': list(mine),
  'POST /system/schedule/list': list(ofTeam),
  'POST /system/schedule/myDay': days(mine),
  'POST /system/schedule/listDay': days(ofTeam),
  'POST /system/schedule/myCCPage': page(copied),
  'POST /system/schedule/myAttentionPage': page(followed),
}
