/** The server keeps amounts in thousandths of the currency unit. */
const THOUSANDTHS = 1000

export type Amount = number | string | null | undefined

const isBlank = (value: Amount): value is '' | null | undefined =>
  value === '' || value === null || value === undefined

/** 1.005 * 100 is 100.49999999999999, and 12345.6 / 1000 is 12.345600000000001: the last digits are noise. */
const withoutNoise = (result: number): number => Number(result.toPrecision(15))

/** A product with at most two decimals. What is empty, zero or no number comes back as it is, or as 0. */
export function multiplyNum(value: Amount, factor = THOUSANDTHS): number | string {
  const product = Number(value) * factor * 100
  return product ? Math.round(withoutNoise(product)) / 100 : value || 0
}

/** An amount as it is sent. */
export const setMoney = <Value extends Amount>(value: Value) => (isBlank(value) ? value : multiplyNum(value))

/** A stored amount in units. What is no number, such as a masked amount, stays as it is. */
export function getMoney(value: Amount): Amount {
  return isBlank(value) || Number.isNaN(Number(value)) ? value : withoutNoise(Number(value) / THOUSANDTHS)
}

/** An amount with its sign, and "--" in place of one that is not known. */
export const priceText = (value: Amount, sign = '￥'): string =>
  `${sign}${isBlank(value) ? '--' : getMoney(value)}`

/** An amount in units, as the rows of a list show it. */
export const moneyText = (value: Amount): string => String(getMoney(value) || '0.00')

/** What stored amounts come to, in units with two decimals. */
export const sumText = (amounts: Amount[]): string =>
  (amounts.reduce<number>((sum, amount) => sum + (Number(amount) || 0), 0) / THOUSANDTHS).toFixed(2)

/** Whole numbers add up and multiply without losing anything: hundredths of those that the server keeps. */
const EXACT = 100 * THOUSANDTHS

const exact = (units: Amount): number => Math.round(Number(multiplyNum(units, EXACT)) || 0)

/** So many of a price, in units. */
export const timesPrice = (price: Amount, count: number): number => (exact(price) * count) / EXACT

/** What amounts in units come to. */
export const addUp = (amounts: Amount[]): number =>
  amounts.reduce<number>((sum, amount) => sum + exact(amount), 0) / EXACT
