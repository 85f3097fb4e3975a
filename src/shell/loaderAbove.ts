import { nextTick, type Ref } from 'vue'

/**
 * Brings more in above what is in sight, which stays where it is. A call while some is on its way starts no more.
 */
export function loaderAbove(
  scroller: Ref<HTMLElement | null>,
  load: () => Promise<unknown>,
): () => Promise<void> {
  async function bring(): Promise<void> {
    const { scrollHeight, style } = scroller.value!
    // browsers do so by themselves, but not at the very top
    style.overflowAnchor = 'none'
    await load()
    await nextTick()
    style.overflowAnchor = ''
    if (scroller.value) scroller.value.scrollTop += scroller.value.scrollHeight - scrollHeight
  }

  let running: Promise<void> | undefined
  return () => (running ??= bring().finally(() => (running = undefined)))
}
