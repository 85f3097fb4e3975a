/** Opening screens from what records hold. */
import type { Address } from '@/config/screens'
import { unescapeValue, type Params } from '@/shell/address'
import { toast } from '@/shell/feedback'
import * as shell from '@/shell/stack'
import { storage } from '@/shell/storage'

export { withQuery as stringifyUrlArgs } from '@/shell/address'

/** Opens a screen; every route carries the tenant's app id. */
export const navigateTo = (address: Address, query: Params = {}): void =>
  shell.openScreen(address, { ...query, appId: storage.get('orvane_appid') ?? '' })

/** Opens a screen in place of the current one. */
export const redirectTo = (address: Address, query?: Params): void => shell.redirectTo(address, query)

/** Closes every screen, tabs included, and opens this one. */
export const reLaunch = (address: Address, query?: Params): void => shell.reLaunch(address, query)

/** Shows a tab as it was left, and closes what lies over the tabs. */
export const switchTab = (address: Address): void => shell.switchTab(address)

/** A parameter of a web address: an empty text when it stands there without a value, `null` when it does not. */
export function getQueryString(name: string, address: string = location.href): string | null {
  const escaped = name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
  const found = new RegExp(`[?&]${escaped}(?:=([^&#]*)|(?=[&#]|$))`).exec(address)
  return found && unescapeValue((found[1] ?? '').replaceAll('+', ' '))
}

export interface Place {
  lat?: number | string
  lng?: number | string
  name?: string
  address?: string
}

/** Shows a place on the map, to the staff or to a customer in the portal. */
export function openNavigation({ lat, lng, name = '', address = '' }: Place, isMember = false): void {
  if (!lat || !lng) return toast('地址解析错误！')
  navigateTo('/pages/visiting/visiting', {
    type: 'openLocation',
    longitude: parseFloat(String(lng)),
    latitude: parseFloat(String(lat)),
    name,
    address,
    signInTime: '',
    ...(isMember && { isMember }),
  })
}
