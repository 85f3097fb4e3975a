import { computed, shallowRef } from 'vue'

const BATCH = 50
/** Drawing more at once would keep the user waiting. */
const MOST_AT_ONCE = 300

/**
 * For rows that came at once and may be thousands, such as all people of a company: they are drawn as they are
 * scrolled to. `MoreBelow` stands behind them while there are more.
 */
export function useDrawnRows<Row>(rows: () => readonly Row[]) {
  const count = shallowRef(BATCH)

  return {
    drawn: computed(() => rows().slice(0, count.value)),
    hasMore: computed(() => count.value < rows().length),
    drawMore: (): void => void (count.value += BATCH),
    /** Other rows stand there, to be read from a place, or from their beginning where it is too far down. */
    restart: (place: number): void => void (count.value = BATCH + (place < MOST_AT_ONCE ? place : 0)),
  }
}
