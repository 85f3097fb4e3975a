/** Chance that repeats itself: the same seed always gives the same company. */
export type Random = ReturnType<typeof createRandom>

export function createRandom(seed: number) {
  let state = seed >>> 0
  /** From 0 up to, but not including, 1. */
  const next = () => {
    state = (state + 0x6d2b79f5) >>> 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
  const between = (least: number, most: number) => least + Math.floor(next() * (most - least + 1))
  return {
    next,
    between,
    chance: (share: number) => next() < share,
    pick: <T>(list: readonly T[]): T => list[between(0, list.length - 1)]!,
  }
}

/** Always the same for a text, and another one for most others. */
export const markOf = (text: string): number =>
  [...text].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) >>> 0, 7)

/** Ids of 19 digits, more than a number can hold: whoever reads one as a number soon notices. */
export function createIds(series: number): () => string {
  let last = 1_870_000_000_000_000_000n + BigInt(series) * 10_000_000_000_000_001n
  return () => String((last += 1_048_583n))
}
