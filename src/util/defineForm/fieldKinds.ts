/** What each kind of field does with its value: one row for every `formType`. */
import { isEmpty, JSONparse, JSONstringify } from '../data'
import { getMoney, setMoney, type Amount } from '../money'
import * as checks from './checks'
import type { DefineFormContentVo, DefineFormVo } from './model'
import { heldKeys, namedOptions } from './options'
import { getAmountUnit, getPercentUnit } from './units'

export interface FieldKind {
  /** What a field holds that nothing was entered in. */
  empty: () => unknown
  /** From the stored value to the one that is edited. */
  decode: (stored: unknown) => unknown
  /** From the edited value to the one that is sent. Lists are sent as JSON text by every kind. */
  encode: (value: unknown) => unknown
  isEmpty: (value: unknown, entry: DefineFormContentVo) => boolean
  /** Run in order; the first complaint counts. */
  checks: checks.Check[]
  /** The text that shows a stored value. */
  show: (stored: unknown, field: DefineFormVo) => string
}

const isBlank = (value: unknown): boolean => value === '' || value === null || value === undefined

function asText(value: unknown): string {
  if (isBlank(value)) return ''
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

const plain: FieldKind = {
  empty: () => '',
  decode: stored => stored ?? '',
  encode: value => value ?? '',
  isEmpty,
  checks: [checks.wordCount],
  show: asText,
}

const text: FieldKind = {
  ...plain,
  encode: value => (typeof value === 'string' ? value.trim() : (value ?? '')),
}

const richText: FieldKind = {
  ...plain,
  isEmpty: (value, { richImgContent }) => !value && !richImgContent?.length,
}

const json: FieldKind = { ...plain, decode: stored => JSONparse(stored) ?? '' }

const list: FieldKind = { ...json, decode: stored => (isBlank(stored) ? [] : JSONparse(stored)) }

const choice: FieldKind = {
  ...plain,
  show: (stored, field) =>
    namedOptions(field, stored)
      .map(({ key, option }) => option?.value || key)
      .join(' | '),
}

const dateRange: FieldKind = {
  ...list,
  isEmpty: value => isEmpty(value) || (Array.isArray(value) && !value.some(Boolean)),
  show: stored => {
    const range = JSONparse(stored)
    if (!Array.isArray(range)) return asText(stored)
    return range.some(Boolean) ? range.join('  ~  ') : ''
  },
}

/** Edited as text, as it is typed: a number 0 would count as empty. */
const amount: FieldKind = {
  ...plain,
  decode: stored => asText(getMoney(stored as Amount)),
  encode: value => setMoney(value as Amount),
  checks: [checks.numberRange, checks.numberFormat, checks.amountDecimals],
  show: (stored, field) => {
    const units = getMoney(stored as Amount)
    return units ? getAmountUnit(field) + units : ''
  },
}

const percent: FieldKind = {
  ...plain,
  checks: [checks.wordCount, checks.numberFormat, checks.numberRange, checks.numberDecimals],
  show: (stored, field) => (asText(stored) || '0') + getPercentUnit(field),
}

/** A member of the record that a value holds or describes; a bare id or plain text is its own. */
const memberOf = (key: 'id' | 'adcode' | 'name') => (value: unknown) => {
  const record = JSONparse<Record<string, unknown> | null>(value)
  const isRecord = typeof record === 'object' && !Array.isArray(record)
  return (isRecord ? record?.[key] : value) ?? ''
}

const namesOf = (stored: unknown): string =>
  [JSONparse(stored)]
    .flat()
    .map(record => asText(memberOf('name')(record)))
    .join('、')

/** Read as a record, sent as its id. */
const linkedRecord: FieldKind = { ...json, encode: memberOf('id'), show: namesOf }

/** Read as a region, edited and sent as its code. */
const addressLevel: FieldKind = { ...plain, decode: memberOf('adcode'), show: namesOf }

const location: FieldKind = {
  ...json,
  encode: place => (place ? JSONstringify(place) : ''),
  show: stored => {
    const place = JSONparse<{ address?: string; name?: string } | string | null>(stored)
    return typeof place === 'object'
      ? [place?.address, place?.name].filter(Boolean).join(' ')
      : asText(stored)
  },
}

export const fieldKinds = {
  text,
  textarea: plain,
  rich_text: richText,
  mobile: plain,
  phone: { ...plain, checks: [checks.wordCount, checks.phoneFormat] },
  email: { ...plain, checks: [checks.wordCount, checks.emailFormat] },
  number: {
    ...plain,
    checks: [checks.wordCount, checks.numberFormat, checks.numberLength, checks.numberDecimals],
  },
  percent,
  amount,
  formula: plain,
  date: plain,
  date_range: dateRange,
  radio: choice,
  checkbox: { ...choice, empty: () => [], decode: heldKeys },
  region: list,
  country: addressLevel,
  province: addressLevel,
  city: addressLevel,
  district: addressLevel,
  street: addressLevel,
  location,
  upload: json,
  image: json,
  signature: plain,
  contacts: linkedRecord,
  customer: linkedRecord,
  opportunity: linkedRecord,
  quotation: linkedRecord,
  contract: linkedRecord,
  user: linkedRecord,
  branch: linkedRecord,
  relevance: linkedRecord,
  master: plain,
  group: plain,
  region_location: plain,
} satisfies Record<string, FieldKind>

export type FormType = keyof typeof fieldKinds

/** The kind that a field is treated as: a region is one whatever its type says. */
export function formTypeOf({
  formType,
  systemField,
}: Pick<DefineFormVo, 'formType' | 'systemField'>): FormType {
  if (systemField === 'region') return 'region'
  return Object.hasOwn(fieldKinds, formType) ? (formType as FormType) : 'textarea'
}

export const kindOf = (field: Pick<DefineFormVo, 'formType' | 'systemField'>): FieldKind =>
  fieldKinds[formTypeOf(field)]
