/** Choices that the server has. */
import { crmApi } from '@/api/crm'
import type { Chip } from '@/util/filters'

/** Of sales. */
export const stages = (type: 'opportunity' | 'clue') => async (): Promise<Chip[]> =>
  (await crmApi.getOpportunityProcessFormList<Chip[]>({ type })).data.data ?? []

export async function accounts(): Promise<Chip[]> {
  const { data } = (await crmApi.getCompanyInvoiceList<{ id: string; openingBank: string }[]>()).data
  // A reply without a list gives no chips. The bank is what the user reads, the account's id is
  // what gets chosen.
  return (data ?? []).map(({ id, openingBank }) => ({ id, name: openingBank }))
}
