/**
 * The values of a company's fields. Linked records and places are sent to the server as bare ids and codes,
 * and answered with their names.
 */
import { regionName } from '../places/index.ts'
import { attributesOf, type Field } from './forms.ts'
import type { Row, Store } from './store.ts'

const linkedKinds = ['contacts', 'customer', 'opportunity', 'quotation', 'contract', 'relevance', 'master']
const placeKinds = ['country', 'province', 'city', 'district', 'street']

const mask = (number: string) => number.replace(/^(.{3}).*(.{4})$/, '$1****$2')

function linked({ company, rows, nameOf }: Store, field: Field, id: string) {
  if (field.formType === 'user') return company.users.find(user => user.id === id)?.name
  if (field.formType === 'branch') return company.branches.find(branch => branch.id === id)?.name
  const row = rows.get(id)
  return row && nameOf(row)
}

/** What is sent of a stored value. */
export function sentValue(store: Store, field: Field, stored = ''): string {
  if (!stored) return ''
  if (linkedKinds.includes(field.formType) || ['user', 'branch'].includes(field.formType)) {
    const name = linked(store, field, stored)
    return name === undefined ? '' : JSON.stringify({ id: stored, name })
  }
  if (placeKinds.includes(field.formType)) return JSON.stringify({ adcode: stored, name: regionName(stored) })
  if (field.formType === 'phone' && attributesOf(field).isMasked) return mask(stored)
  return stored
}

/** What the journey tells of a value: options by their labels. */
export function toldValue(store: Store, field: Field, stored = ''): string {
  const label = (key: string) =>
    field.formOptionVoList.find(option => option.identification === key)?.value ?? key
  if (field.formType === 'radio') return label(stored)
  if (field.formType === 'checkbox') {
    const labels = (JSON.parse(stored || '[]') as string[]).map(label)
    return labels.length ? JSON.stringify(labels) : ''
  }
  if (placeKinds.includes(field.formType)) return regionName(stored)
  return sentValue(store, field, stored)
}

/** How forms send a field that holds nothing. */
const nothing = ['[]', '{}', '""', 'null']

/** The values of a sent form. A masked number that comes back as it was shown has not been changed. */
export function readValues(entries: unknown, before: Row['values'] = {}): Row['values'] {
  const values = { ...before }
  for (const { defineFormId, defineFormContent } of Array.isArray(entries) ? entries : []) {
    const text =
      typeof defineFormContent === 'string' ? defineFormContent : JSON.stringify(defineFormContent ?? '')
    const isMasked = text.includes('****') && mask(before[defineFormId] ?? '') === text
    if (!isMasked) values[defineFormId] = nothing.includes(text) ? '' : text
  }
  return values
}

/** They hold no value, and without them what stands inside is not shown. */
export const boxKinds = ['group', 'region_location']

/** The values as a detail list: those that there are, or those of the fields that are named. */
export const detailList = (store: Store, row: Row, withFields: boolean, named?: string[]) =>
  (store.formOf(row)?.fields ?? [])
    .filter(field =>
      named ? named.includes(field.systemField) : field.id in row.values || boxKinds.includes(field.formType),
    )
    .map(field => ({
      id: String(BigInt(row.id) + BigInt(store.formOf(row)!.fields.indexOf(field)) + 1n),
      defineFormId: field.id,
      systemField: field.systemField,
      formType: field.formType,
      defineFormContent: sentValue(store, field, row.values[field.id]),
      ...(withFields && { defineFormVo: field }),
    }))

/** With those that hold nothing yet, too: a form offers what is in this list. */
export const wholeDetailList = (store: Store, row: Row) =>
  detailList(
    store,
    row,
    true,
    store.formOf(row)?.fields.map(({ systemField }) => systemField),
  )
