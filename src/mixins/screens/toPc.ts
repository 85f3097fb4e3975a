import { appConfig } from '@/config/app'
import { navigateBack } from '@/shell/stack'

/** Leaves a screen: for the sidebar of the server's web pages if it was opened from there, else backwards. */
export function toPc(mode?: string): void {
  if (mode === 'sidebar') location.replace(`${appConfig.BASE_DOMAIN}/#/sidebar`)
  else navigateBack()
}
