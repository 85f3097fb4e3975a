/** A customer's entry in the business register. */
import { formatTime_, type TimeInput } from '@/util/time'

/** Its fields, in the order in which they are shown. */
export const businessData = {
  name: '公司名',
  type: '类型',
  id: '公司名ID',
  orgNumber: '组织机构代码',
  regNumber: '注册号',
  creditCode: '统一社会信用代码',
  legalPersonName: '法定代表人名称',
  regCapital: '注册资本',
  base: '省份',
  estiblishTime: '公司成立时间',
} as const

export type BusinessField = keyof typeof businessData
export type BusinessMsg = { [Field in BusinessField]?: string | number | null }

const types: Record<string, string> = { 1: '公司', 2: '个人' }

export function getBusinessVal(field: BusinessField, data: BusinessMsg | null = {}): string {
  const value = data?.[field] || ''
  if (field === 'type') return types[value] ?? ''
  return value && field.includes('Time') ? formatTime_(value as TimeInput) : String(value)
}
