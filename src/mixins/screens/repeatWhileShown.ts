import { onBeforeUnmount } from 'vue'
import { onHide, onShow } from '@/shell/screen'

/**
 * Repeats the work while the screen is on top; the first time comes after `time` milliseconds. A turn is left out
 * while the work before it is still under way. What it answers does the work at once.
 */
export function repeatWhileShown(time: number, work: () => unknown): () => void {
  let underWay: Promise<unknown> | undefined

  function run(): void {
    const own = Promise.resolve(work()).finally(() => {
      if (underWay === own) underWay = undefined
    })
    underWay = own
  }

  let timer: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(timer)
  onShow(() => {
    stop()
    timer = setInterval(() => underWay ?? run(), time)
  })
  onHide(stop)
  onBeforeUnmount(stop)
  return run
}
