import { ref } from 'vue'

/** Runs one attempt at a time: further taps do nothing until it has ended. */
export function useAttempt() {
  const busy = ref(false)

  async function attempt(work: () => Promise<unknown>): Promise<void> {
    if (busy.value) return
    busy.value = true
    try {
      await work()
    } catch (error) {
      // the user has been told by the client that got no reply
      console.warn('An attempt was cut short:', error)
    } finally {
      busy.value = false
    }
  }

  return { busy, attempt }
}
