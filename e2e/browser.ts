import { chromium, type Browser, type BrowserContextOptions, type Page } from 'playwright-core'
import { findBrowser } from '../scripts/browser.mjs'

export const launchBrowser = (...flags: string[]): Promise<Browser> =>
  chromium.launch({
    executablePath: findBrowser(),
    args: [
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--disable-quic',
      ...flags,
    ],
  })

/** A phone in the hand: 375 × 812, with a finger, and no animations to wait for. */
export const phoneContext: BrowserContextOptions = {
  viewport: { width: 375, height: 812 },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
  locale: 'zh-CN',
  reducedMotion: 'reduce',
}

/** Collects what the page complains about; a test ends by looking at it. */
export function complaints(page: Page): string[] {
  const texts: string[] = []
  page.on('console', message => {
    if (['error', 'warning'].includes(message.type())) texts.push(message.text())
  })
  page.on('pageerror', error => texts.push(String(error)))
  return texts
}

/** Drags with the left button of a mouse. */
export async function dragByMouse(page: Page, from: [number, number], to: [number, number]): Promise<void> {
  await page.mouse.move(...from)
  await page.mouse.down()
  await page.mouse.move(...to, { steps: 8 })
  await page.mouse.up()
}

type Point = [x: number, y: number]

/** A finger on the page, for what a tap or a swipe can't do. */
export async function finger(page: Page) {
  const session = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', at?: Point) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: at ? [{ x: at[0], y: at[1] }] : [] })
  return {
    press: (at: Point) => touch('touchStart', at),
    move: (at: Point) => touch('touchMove', at),
    async lift(): Promise<void> {
      await touch('touchEnd')
      await session.detach()
    },
  }
}

/** Drags a finger over the page in a few steps. */
export async function swipe(
  page: Page,
  from: Point,
  to: Point,
  steps = 8,
  /** Milliseconds that the finger stays where it arrived: a flick swallows the next tap. */
  rest = 0,
): Promise<void> {
  const { press, move, lift } = await finger(page)
  await press(from)
  for (let step = 1; step <= steps; step++) {
    const part = step / steps
    await move([from[0] + (to[0] - from[0]) * part, from[1] + (to[1] - from[1]) * part])
  }
  if (rest) await page.waitForTimeout(rest)
  await lift()
}
