const PATIENCE = 2000
const SHORT = 200

/** For work that nobody waits for: it lets the screen come first. */
export const whenIdle = (): Promise<void> =>
  new Promise(resolve => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: PATIENCE })
    // some phones' browsers don't tell
    else setTimeout(resolve, SHORT)
  })
