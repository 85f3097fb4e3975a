import { onScopeDispose, shallowRef } from 'vue'

/**
 * Counts down the seconds to a time of day: timers stand still while the app is in the background. Nobody gains any by
 * setting back the phone's clock.
 */
export function useCountdown(onEnd: () => unknown = () => undefined) {
  const left = shallowRef(0)
  let timer: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(timer)
  onScopeDispose(stop)

  function start(seconds: number): void {
    let looked = Date.now()
    let end = looked + seconds * 1000
    left.value = seconds
    stop()
    timer = setInterval(() => {
      const now = Date.now()
      end -= Math.max(looked - now, 0)
      looked = now
      // the last zero is seen before anything follows from it
      if (left.value) left.value = Math.max(Math.min(Math.ceil((end - now) / 1000), left.value - 1), 0)
      else {
        stop()
        void onEnd()
      }
    }, 1000)
  }

  return { left, start }
}
