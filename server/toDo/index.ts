/** To-do: work plans, and the tasks that colleagues give each other. */
import type { Area } from '../admission.ts'
import { planDeedRoutes } from './planDeeds.ts'
import { planListRoutes } from './planLists.ts'
import { planRoutes } from './plans.ts'
import { scheduleTypes, workTaskTypes } from './seeds.ts'
import { workTaskRoutes } from './workTasks.ts'

export const toDo: Area = {
  staff: {
    ...planListRoutes,
    ...planDeedRoutes,
    ...planRoutes,
    ...workTaskRoutes,
    'GET /system/scheduleType/list': () => scheduleTypes,
    'GET /system/workTasks/typeList': () => workTaskTypes,
  },
}
