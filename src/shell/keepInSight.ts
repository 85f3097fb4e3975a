import { nextTick, type Ref } from 'vue'

/** What is in sight stays where it is while more comes in above it. */
export async function keepInSight(
  scroller: Ref<HTMLElement | null>,
  load: () => Promise<unknown>,
): Promise<void> {
  const { scrollHeight, style } = scroller.value!
  // browsers do so by themselves, but not at the very top
  style.overflowAnchor = 'none'
  await load()
  await nextTick()
  style.overflowAnchor = ''
  if (scroller.value) scroller.value.scrollTop += scroller.value.scrollHeight - scrollHeight
}
