import type { Ref } from 'vue'
import type { BusinessCommonPick } from '@/mixins/records/businessCommon'
import { navigateBack, screenBelow } from '@/shell/stack'
import type { FlowTaskRef } from '@/util/flow'

interface ChosenPlace {
  latitude?: number | string
  longitude?: number | string
  address?: string
  name?: string
}

/** What screens do for those above them. Each does what concerns it, and may need less than it is told. */
interface ScreenMethods {
  // lists
  getConfig: () => unknown
  getDataList: (rows?: 'next') => unknown
  reSetCurrentPage: () => unknown
  searchData: (keyword?: string) => unknown
  // one record, and what belongs to it
  getDetails: (id?: string) => unknown
  getDetailsData: (reason?: 'init') => unknown
  getEventList: () => unknown
  getFlowRecord: (task: Partial<FlowTaskRef>) => unknown
  getFriend: () => unknown
  getMyInfo: () => unknown
  getCustomerContacts: () => unknown
  getCustomerList: () => unknown
  getCustometQuotationList: () => unknown
  getDeputyList: () => unknown
  getInvoiceListByID: () => unknown
  // what was chosen for them
  determine: (picks: BusinessCommonPick[]) => unknown
  setLocation: (place: ChosenPlace) => unknown
}

/** What screens let those above them set. */
export interface ScreenMembers {
  currentPage: number
  locationData: ChosenPlace
}

/** What a screen exposes to the one above it. */
export type Exposed = Partial<ScreenMethods & { [Name in keyof ScreenMembers]: Ref<ScreenMembers[Name]> }>

/** A method that the screen below may expose, with what it is told. */
export type ScreenCall = {
  [Name in keyof ScreenMethods]: { key: Name; val?: Parameters<ScreenMethods[Name]>[0] }
}[keyof ScreenMethods]

/**
 * Hands results to the screen that this one was opened from: calls its methods, then sets members on it, then
 * goes back if asked to. Without a call nothing happens at all; methods that the screen lacks are skipped.
 */
export function backToFun(
  calls: ScreenCall['key'] | '' | ScreenCall | ScreenCall[],
  members: Partial<ScreenMembers> = {},
  goBack = false,
): void {
  const list: ScreenCall[] = typeof calls === 'string' ? (calls ? [{ key: calls }] : []) : [calls].flat()
  if (!list.length) return
  const below = screenBelow()
  if (below) {
    for (const call of list) {
      const method = below[call.key]
      if (typeof method === 'function') method(...('val' in call ? [call.val] : []))
    }
    Object.assign(below, members)
  }
  if (goBack) navigateBack()
}
