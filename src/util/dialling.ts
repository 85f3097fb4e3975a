/**
 * Whether a number may be called without asking the user. With `*` and `#` it could be a command to the phone
 * network, and numbers come from records that customers fill in.
 */
export const isCallable = (number: string): boolean => /^[\d+\-(),;\s]+$/.test(number) && /\d/.test(number)
