/** Approvals: what waits for whom. */
import type { Area } from '../admission.ts'

export const flow: Area = {
  staff: {
    'GET /flowable/task/toDoNum': ({ query }) => (query.taskCategory === '1' ? 3 : 2),
  },
}
