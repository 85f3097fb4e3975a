/** To-do: the kinds of plan and task, and how many wait for the user, for the badges of the tabs. */
import type { Routes } from './call.ts'
import { scheduleRoutes } from './schedules.ts'
import { scheduleTypes, workTaskTypes } from './seeds/vocabulary.ts'

export const toDoRoutes: Routes = {
  ...scheduleRoutes,
  'GET /flowable/task/toDoNum': ({ query }) => (query.taskCategory === '1' ? 3 : 2),
  'GET /system/workTasks/myUnFinishCount': () => 4,
  'GET /system/scheduleType/list': () => scheduleTypes,
  'GET /system/workTasks/typeList': () => workTaskTypes,
}
