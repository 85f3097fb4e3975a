/** Opening screens from what records hold. */
import { unescapeValue } from '@/shell/address'
import { showToast } from '@/shell/feedback'
import * as shell from '@/shell/stack'
import { storage } from '@/shell/storage'

export { withQuery as stringifyUrlArgs } from '@/shell/address'

/** Opens a screen; every route carries the tenant's app id. */
export function navigateTo(route: string | { url: string }, query: object = {}): void {
  const url = typeof route === 'string' ? route : route.url
  shell.navigateTo(url, { ...query, appId: storage.get('orvane_appid') ?? '' })
}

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

/** Shows a place on the map. */
export function openNavigation({ lat, lng, name = '', address = '' }: Place): void {
  if (!lat || !lng) return showToast('地址解析错误！')
  navigateTo('/pages/visiting/visiting', {
    type: 'openLocation',
    longitude: parseFloat(String(lng)),
    latitude: parseFloat(String(lat)),
    name,
    address,
    signInTime: '',
  })
}
