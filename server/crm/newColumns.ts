/** What a new record starts with. */
import type { StaffCall } from '../call.ts'
import { nextPeriod } from './figures.ts'
import { stagesOf } from './stages.ts'
import { now, type Columns } from './store.ts'

const open: Columns = { status: 2, isDeleted: 0, isShareEdit: 1 }

const perTable: Record<string, (call: StaffCall) => Columns> = {
  customer: ({ fields }) => ({ ...open, isAssign: 1, isMake: 0, parentId: '0', poolId: fields.poolId }),
  contacts: () => ({ ...open, isLegalPerson: 0 }),
  clue: ({ fields, company }) => ({
    ...open,
    status: 1,
    isMake: 0,
    isAssign: fields.poolId ? 0 : 1,
    drawTime: fields.poolId ? undefined : now(),
    tagIdList: [],
    source: 'app',
    processId: fields.processBoostId ? stagesOf(company.store, 'clue')[0]!.id : '',
  }),
  opportunity: ({ company }) => ({ ...open, processId: stagesOf(company.store, 'opportunity')[0]?.id }),
  contract: () => ({ ...open, isCancelled: 0 }),
  arrival: ({ fields }) => ({ isBound: fields.customerId ? 1 : 0, source: 'user' }),
  arrivalPlan: ({ fields, company }) => ({
    isBound: 1,
    periodNum: nextPeriod(company.store, fields.contractId),
  }),
  makeInvoice: () => ({ status: 1, makeStatus: 1 }),
  agent: () => ({ ...open, parentId: '0' }),
  deputy: () => ({ ...open, parentId: '0' }),
}

export const newColumns = (call: StaffCall, table: string): Columns => perTable[table]?.(call) ?? open
