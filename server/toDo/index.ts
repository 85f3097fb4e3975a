/** To-do: work plans, and the tasks that colleagues give each other. */
import type { Area } from '../admission.ts'
import { scheduleRoutes } from './schedules.ts'
import { scheduleTypes, workTaskTypes } from './seeds.ts'

export const toDo: Area = {
  staff: {
    ...scheduleRoutes,
    'GET /system/workTasks/myUnFinishCount': () => 4,
    'GET /system/scheduleType/list': () => scheduleTypes,
    'GET /system/workTasks/typeList': () => workTaskTypes,
  },
}
