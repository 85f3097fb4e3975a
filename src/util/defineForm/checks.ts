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

/** A bound that is left empty does not bind. */
const isOutside = (size: number, least: unknown, most: unknown): boolean =>
  size < parseFloat(String(least)) || size > parseFloat(String(most))

export const wordCount: Check = (value, { limitWords }) => {
  const { length } = value as { length?: number }
  if (!isOn(limitWords?.isEnable) || length === undefined) return
  const { minWordsNumber, maxWordsNumber } = limitWords!
  return isOutside(length, minWordsNumber, maxWordsNumber) && `字段长度 ${minWordsNumber}~${maxWordsNumber}`
}

/** A masked number is tested once it has been typed anew. */
export const phoneFormat: Check = (value, { isMasked }, { defineFormContentNew }) =>
  (!isOn(isMasked) || Boolean(defineFormContentNew)) && !phoneReg.test(String(value)) && WRONG_FORMAT

export const emailFormat: Check = value => !emailReg.test(String(value)) && WRONG_FORMAT

export const numberFormat: Check = value => !numberReg.test(String(value)) && WRONG_FORMAT

export const numberLength: Check = (value, { limitRange }) => {
  if (!isOn(limitRange?.isEnable)) return
  const { minNumber, maxNumber } = limitRange!
  return isOutside(String(value).length, minNumber, maxNumber) && `字段长度 ${minNumber}~${maxNumber}`
}

export const numberRange: Check = (value, { limitRange }) => {
  if (!isOn(limitRange?.isEnable)) return
  const { minNumber, maxNumber } = limitRange!
  return isOutside(parseFloat(String(value)), minNumber, maxNumber) && `范围 ${minNumber}~${maxNumber}`
}

const decimalsOf = (value: unknown): number => String(value).split(/\.(.*)/s)[1]?.length ?? 0

const tooManyDecimals: Check = (value, { allowDecimals }) =>
  isOn(allowDecimals?.isEnable) &&
  decimalsOf(value) > Number(allowDecimals!.decimalsLength) &&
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
    (Number(attributes.allowDecimals?.decimalsLength) < 1 && decimalsOf(value) > 0 && NO_DECIMALS),
)
