/** Where the app runs, and for whom. */
import { currentRoute } from '@/shell/stack'

const PHONES =
  /phone|pad|pod|ios|Android|Mobile|BlackBerry|IEMobile|MQQBrowser|JUC|Fennec|wOSBrowser|BrowserNG|WebOS|Symbian/i

/** The chat client that hosts the app: none. */
export const platform = (): false => false

export const isMobile = (): boolean => PHONES.test(navigator.userAgent)

/** Whether the screen on top belongs to the customer portal, which has a sign-in of its own. */
export const isMember = (): boolean => currentRoute().startsWith('member/')
