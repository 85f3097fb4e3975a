/** What a field's value must look like. Each check answers what is wrong, or nothing. */
import { emailReg, numberReg, phoneReg } from '../patterns'
import { isOn, type DefineFormContentVo, type FieldAttributes } from './model'

export type Check = (
  value: unknown,
  attributes: FieldAttributes,
  entry: DefineFormContentVo,
) => string | false | undefined

const WRONG_FORMAT = '格式不正确'
const NO_DECIMALS = ' 请输入整数'

/** What a bound comes to; one that is left empty does not bind. */
const boundOf = (bound: unknown): number | undefined => {
  const size = parseFloat(String(bound))
  return Number.isNaN(size) ? undefined : size
}

/** Tells which bounds a size has left, as far as they are set. */
function outside(what: string, size: number, least: unknown, most: unknown): string | false {
  const [lowest, highest] = [boundOf(least), boundOf(most)]
  if (!(size < (lowest ?? -Infinity) || size > (highest ?? Infinity))) return false
  if (lowest === undefined) return `${what} 最多${most}`
  return highest === undefined ? `${what} 最少${least}` : `${what} ${least}~${most}`
}

export const wordCount: Check = (value, { limitWords }) => {
  const { length } = value as { length?: number }
  if (!isOn(limitWords?.isEnable) || length === undefined) return
  const { minWordsNumber, maxWordsNumber } = limitWords!
  return outside('字段长度', length, minWordsNumber, maxWordsNumber)
}

/** A masked number is tested once it has been typed anew. */
export const phoneFormat: Check = (value, { isMasked }, { defineFormContentNew }) =>
  (!isOn(isMasked) || Boolean(defineFormContentNew)) && !phoneReg.test(String(value)) && WRONG_FORMAT

export const emailFormat: Check = value => !emailReg.test(String(value)) && WRONG_FORMAT

export const numberFormat: Check = value => !numberReg.test(String(value)) && WRONG_FORMAT

export const numberLength: Check = (value, { limitRange }) => {
  if (!isOn(limitRange?.isEnable)) return
  const { minNumber, maxNumber } = limitRange!
  return outside('字段长度', String(value).length, minNumber, maxNumber)
}

export const numberRange: Check = (value, { limitRange }) => {
  if (!isOn(limitRange?.isEnable)) return
  const { minNumber, maxNumber } = limitRange!
  return outside('范围', parseFloat(String(value)), minNumber, maxNumber)
}

const decimalsOf = (value: unknown): number => String(value).split(/\.(.*)/s)[1]?.length ?? 0

const tooManyDecimals: Check = (value, { allowDecimals }) =>
  isOn(allowDecimals?.isEnable) &&
  decimalsOf(value) > (boundOf(allowDecimals!.decimalsLength) ?? Infinity) &&
  ` 最多为 ${allowDecimals!.decimalsLength} 位小数`

/** How exact a figure is that the server works out is nothing that the user could mend. */
const ofTyped =
  (check: Check): Check =>
  (value, attributes, entry) =>
    !isOn(attributes.isFormula) && check(value, attributes, entry)

/** Whole numbers only, unless decimals are switched on. */
export const numberDecimals = ofTyped(
  (value, attributes, entry) =>
    tooManyDecimals(value, attributes, entry) ||
    (!isOn(attributes.allowDecimals?.isEnable) && decimalsOf(value) > 0 && NO_DECIMALS),
)

/** Any decimals, unless their number is set to none. */
export const amountDecimals = ofTyped(
  (value, attributes, entry) =>
    tooManyDecimals(value, attributes, entry) ||
    ((boundOf(attributes.allowDecimals?.decimalsLength) ?? 1) < 1 && decimalsOf(value) > 0 && NO_DECIMALS),
)
