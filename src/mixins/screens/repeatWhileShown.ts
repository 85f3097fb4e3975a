import { onBeforeUnmount } from 'vue'
import { onHide, onShow } from '@/shell/screen'

/** Repeats the work while the screen is on top; the first time comes after `time` milliseconds. */
export function repeatWhileShown(time: number, work: () => unknown): void {
  let timer: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(timer)
  onShow(() => {
    stop()
    timer = setInterval(work, time)
  })
  onHide(stop)
  onBeforeUnmount(stop)
}
