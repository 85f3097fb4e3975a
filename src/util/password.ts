const KINDS = [/[A-Z]/, /[a-z]/, /\d/, /[^A-Za-z\d]/]

/** 8 to 16 characters, of at least three kinds: capitals, small letters, digits, all others. */
export const isSoundPassword = (text: string): boolean =>
  text.length >= 8 && text.length <= 16 && KINDS.filter(kind => kind.test(text)).length >= 3
