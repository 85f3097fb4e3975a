/** Everything under `/crm`, and the settings of its forms. */
import type { Area } from '../admission.ts'
import { approvalRoutes } from './approvals.ts'
import { channelRoutes } from './channels.ts'
import { conversionRoutes } from './conversion.ts'
import { dealRoutes } from './deals.ts'
import { definitionRoutes } from './definitions.ts'
import { journeyRoutes } from './journey.ts'
import { listRoutes } from './lists.ts'
import { moneyRoutes } from './money.ts'
import { recordRoutes } from './records.ts'
import { relatedRoutes } from './related.ts'
import { reviewRoutes } from './reviewHistory.ts'
import { searchRoutes } from './search.ts'
import { shareRoutes } from './shares.ts'
import { stageRoutes } from './stages.ts'
import { statisticsRoutes } from './statistics.ts'

export const crm: Area = {
  staff: {
    ...definitionRoutes,
    ...journeyRoutes,
    ...listRoutes,
    ...searchRoutes,
    ...shareRoutes,
    ...statisticsRoutes,
    ...approvalRoutes,
    ...reviewRoutes,
    ...relatedRoutes,
    ...channelRoutes,
    ...stageRoutes,
    ...moneyRoutes,
    ...conversionRoutes,
    ...dealRoutes,
    ...recordRoutes,
  },
}
