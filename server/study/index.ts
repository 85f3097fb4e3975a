/** Online study: courses and exams. */
import type { Area } from '../admission.ts'
import { courseRoutes } from './courses.ts'
import { examRoutes } from './exams.ts'
import { outsideRoutes } from './outside.ts'

export const study: Area = { staff: { ...courseRoutes, ...examRoutes, ...outsideRoutes } }
