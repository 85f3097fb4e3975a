import type { Visit } from './app'
import { swipe } from './browser'

/** Where the gap is once `fixGap` has been called, on a picture 528 wide. */
export const GAP = 200

export const fixGap = ({ server }: Visit) => server('captcha', { x: GAP })

/** Slides the piece so far, with a finger. */
export async function slide({ page, top }: Visit, to = GAP): Promise<void> {
  await top('.piece').waitFor()
  const bar = (await top('.bar').boundingBox())!
  const y = bar.y + 20
  await swipe(page, [bar.x + 25, y], [bar.x + 25 + to / 2, y])
}
