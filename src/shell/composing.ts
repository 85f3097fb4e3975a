/**
 * What writes with several keys, as Chinese is, takes this one for itself. Safari has ended it by then, and tells
 * so by the key's code alone.
 */
export const isComposing = (event: KeyboardEvent): boolean => event.isComposing || event.keyCode === 229
