/** Where the app runs. */
import { compareVersions } from './version'

const PHONES =
  /phone|pad|pod|ios|Android|Mobile|BlackBerry|IEMobile|MQQBrowser|JUC|Fennec|wOSBrowser|BrowserNG|WebOS|Symbian/i

/** The chat client that hosts the app: none. */
export const platform = (): false => false

export const isMobile = (): boolean => PHONES.test(navigator.userAgent)

/** The app runs as a web page inside the WeCom client. */
export const isInWecom = (): boolean => /wxwork/i.test(navigator.userAgent)

/** Older clients of WeCom want the page itself configured, too. A client that names no version is a new one. */
export function isOldWecom(): boolean {
  const version = /wxwork\/([\d.]+)/i.exec(navigator.userAgent)?.[1]
  return version !== undefined && compareVersions(version, '3.0.24') < 0
}
