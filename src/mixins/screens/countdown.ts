import { onScopeDispose, shallowRef } from 'vue'

/** Counts down the seconds to a time of day: timers stand still while the app is in the background. */
export function useCountdown(onEnd: () => unknown = () => undefined) {
  const left = shallowRef(0)
  let timer: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(timer)
  onScopeDispose(stop)

  function start(seconds: number): void {
    const end = Date.now() + seconds * 1000
    left.value = seconds
    stop()
    timer = setInterval(() => {
      // the last zero is seen before anything follows from it
      if (left.value) left.value = Math.max(Math.ceil((end - Date.now()) / 1000), 0)
      else {
        stop()
        void onEnd()
      }
    }, 1000)
  }

  return { left, start }
}
