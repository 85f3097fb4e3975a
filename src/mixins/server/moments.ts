/**
 * What was asked for and what was stored, in the order in which it happened: an answer can't know of what was stored
 * after its question.
 */
let last = 0
let written = 0
let removed = 0

/** A later one is greater. */
export const moment = (): number => ++last

/** Something may have changed on the server, or turned out to be other than the screens say. */
export const noteWriting = (): void => void (written = moment())

/** Something was written since that moment. */
export const isBeforeWriting = (askedAt: number): boolean => askedAt < written

/** A record has gone, and with it what hung on it. */
export const noteRemoval = (): void => void (removed = moment())

/** What was asked for at that moment may have gone since. */
export const isBeforeRemoval = (askedAt: number): boolean => askedAt < removed
