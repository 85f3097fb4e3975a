/** Everything under `/crm`, and the settings of its forms. Paths of their own stand before the general ones. */
import type { Routes } from '../call.ts'
import { definitionRoutes } from './definitions.ts'
import { journeyRoutes } from './journey.ts'
import { recordRoutes } from './records.ts'
import { relatedRoutes } from './related.ts'
import { shareRoutes } from './shares.ts'
import { statisticsRoutes } from './statistics.ts'

export const crmRoutes: Routes = {
  ...definitionRoutes,
  ...journeyRoutes,
  ...shareRoutes,
  ...statisticsRoutes,
  ...relatedRoutes,
  ...recordRoutes,
}
