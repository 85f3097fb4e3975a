/** How numbers, phone numbers and mail addresses are written. None takes more than linear time. */
export const numberReg = /^[+-]?\d+(?:\.\d+)?$/

export const emailReg = /^[a-z\d._%+-]+@[a-z\d.-]+\.[a-z]{2,4}$/i

/** Mobile, land line with its area code in three spellings, service number, local number. */
export const phoneReg = new RegExp(
  [
    /^1[1-9]\d{9}$/,
    /^0\d{2,4}[- ]?\d{3,4}[- ]?\d{4}$/,
    /^\(0\d{2,4}\)[- ]?\d{3,4}[- ]?\d{4}$/,
    /^[48]00[- ]?\d{3}[- ]?\d{4}$/,
    /^\d{7,8}$/,
  ]
    .map(pattern => pattern.source)
    .join('|'),
)

/** A mobile number. */
export const isPhone = (text: string): boolean => /^1[3-9]\d{9}$/.test(text)

/** Narrower than `emailReg`: no hyphens, and a short top-level part. */
export const isEmail = (text: string): boolean =>
  /^[a-z\d]+(?:[_.][a-z\d]+)*@[a-z\d]+(?:[_.][a-z\d]+)*\.[a-z]{2,3}$/i.test(text)
