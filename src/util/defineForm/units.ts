/** The signs that stand with amounts and percentages, where the field shows one. */
import { amountUnit } from '@/config/businessTypes'
import { lookup } from '@/config/vocabulary'
import { attributesOf, isOn, type DefineFormVo } from './model'

/** Where no currency was chosen, it is the usual one. */
export function getAmountUnit(field: DefineFormVo): string {
  const { isEnable, amountType } = attributesOf(field).showAmount ?? {}
  return (isOn(isEnable) && lookup<string>(amountUnit, amountType || 'CNY')) || ''
}

/** What a formula gives is told by the field's settings. */
export function getResultUnit(field: DefineFormVo): string {
  const { fieldFormType, showSign } = attributesOf(field)
  if (fieldFormType === 'percentage') return isOn(showSign?.isEnable) ? '%' : ''
  return fieldFormType === 'amount' ? getAmountUnit(field) : ''
}

export function getPercentUnit(field: DefineFormVo): string {
  const { isEnable, sign = '' } = attributesOf(field).showSign ?? {}
  return isOn(isEnable) ? sign : ''
}
