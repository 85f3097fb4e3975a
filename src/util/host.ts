/** Where the app runs. */

const PHONES =
  /phone|pad|pod|ios|Android|Mobile|BlackBerry|IEMobile|MQQBrowser|JUC|Fennec|wOSBrowser|BrowserNG|WebOS|Symbian/i

/** The chat client that hosts the app: none. */
export const platform = (): false => false

export const isMobile = (): boolean => PHONES.test(navigator.userAgent)

/** The app runs as a web page inside the WeCom client. */
export const isInWecom = (): boolean => /wxwork/i.test(navigator.userAgent)
