import { h } from 'vue'

/** Emptied once it is mended. */
export const mistakes = new Set(['a mistake'])

/** A part, or a whole screen, that can't be drawn for as long as there is a mistake in it. */
export function Fragile() {
  for (const mistake of mistakes) throw new Error(mistake)
  return h('output', { class: 'query' }, 'whole')
}
