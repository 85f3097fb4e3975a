/** Chips of the filter panel that come from the server. */
import { crmApi } from '@/api/crm'
import type { Chip, ChipSource } from './filterSections'

/**
 * The fallback covers an answer without a list; a rejected request still passes on to the caller.
 */
const stages = async (type: 'opportunity' | 'clue') =>
  (await crmApi.getOpportunityProcessFormList<Chip[]>({ type })).data.data ?? []

async function accounts(): Promise<Chip[]> {
  const { data } = (await crmApi.getCompanyInvoiceList<{ id: string; openingBank: string }[]>()).data
  return (data ?? []).map(({ id, openingBank }) => ({ id, name: openingBank }))
}

/**
 * Partial, so a source without an entry gives undefined: check for a loader before calling it.
 */
export const loaders: Partial<Record<ChipSource, () => Promise<Chip[]>>> = {
  stages: () => stages('opportunity'),
  clueStages: () => stages('clue'),
  accounts,
}
