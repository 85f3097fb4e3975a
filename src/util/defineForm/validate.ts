/** What stands in the way of sending a form, and the conditions that a filter sends. */
import { deepcopy, isEmpty } from '../data'
import { kindNamed, kindOf } from './fieldKinds'
import { attributesOf, isOn, type DefineFormContentVo, type DefineFormVo } from './model'

function isMandatory(field: DefineFormVo, { show, required, waived }: DefineFormContentVo): boolean {
  if (isOn(field.isDeleted) || show === false || waived || kindOf(field).isBox) return false
  return required === true || isOn(attributesOf(field).isMust)
}

/** A number 0 is a value. */
const isMissing = (field: DefineFormVo, entry: DefineFormContentVo): boolean =>
  isMandatory(field, entry) &&
  field.systemField !== 'secondName' &&
  entry.defineFormContent !== 0 &&
  kindOf(field).isEmpty(entry.defineFormContent, entry)

/** What is wrong with the form of a value; nothing when it passes. */
export function specialFieldValidate(
  value: unknown,
  formType: string,
  entry: DefineFormContentVo,
): string | undefined {
  const attributes = attributesOf(entry.filedData)
  for (const check of kindNamed(formType).checks) {
    const complaint = check(value, attributes, entry)
    if (complaint) return `[${entry.filedData?.name ?? ''}]${complaint}`
  }
  return undefined
}

/** What stands in the way of sending one value; an empty text when it may be sent. */
export function complaintOf(entry: DefineFormContentVo): string {
  const { filedData: field, defineFormContent: value, show, check } = entry
  if (!field) return ''
  if (isMissing(field, entry)) return field.prompt || `[${field.name}]不能为空`
  if (isEmpty(value) || show === false) return ''
  return (check ? check(value) : specialFieldValidate(value, field.formType, entry)) || ''
}

/** The first problem of a form, in the order of its fields; an empty text when it may be sent. */
export function defineValidate(entries: DefineFormContentVo[]): string {
  for (const entry of entries) {
    const complaint = complaintOf(entry)
    if (complaint) return complaint
  }
  return ''
}

/** The conditions that hold a value, each as a list, in copies. */
export function filterCondition<Condition extends { defineFormContent?: unknown }>(
  conditions: Condition[],
): (Condition & { defineFormContent: unknown[] })[] {
  return conditions.flatMap(condition => {
    const { defineFormContent: value } = condition
    const values = Array.isArray(value) ? value : typeof value === 'object' || !value ? [] : [value]
    return values.length ? [{ ...deepcopy(condition), defineFormContent: deepcopy(values) }] : []
  })
}
