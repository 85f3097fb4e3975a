/** The signs that stand with amounts and percentages, where the field shows one. */
import { amountUnit } from '@/config/businessTypes'
import { lookup } from '@/config/vocabulary'
import { attributesOf, isOn, type DefineFormVo } from './model'

/** Where no currency was chosen, it is the usual one. */
export function getAmountUnit(field: DefineFormVo): string {
  const { isEnable, amountType } = attributesOf(field).showAmount ?? {}
  return (isOn(isEnable) && lookup<string>(amountUnit, amountType || 'CNY')) || ''
}

export function getPercentUnit(field: DefineFormVo): string {
  const { isEnable, sign = '' } = attributesOf(field).showSign ?? {}
  return isOn(isEnable) ? sign : ''
}

export function checkUnit(field: DefineFormVo): string {
  if (field.formType === 'amount') return getAmountUnit(field)
  return field.formType === 'percent' ? getPercentUnit(field) : ''
}
