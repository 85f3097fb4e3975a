/** What each kind of field does with its value: one row for every `formType`. */
import { isEmpty, JSONparse, JSONstringify } from '../data'
import { getMoney, setMoney, type Amount } from '../money'
import { formatTime_ } from '../time'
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
  /** What a record reads where it has no value. */
  none: (field: DefineFormVo) => string
  /** What a journey tells of a value that has been read; nothing when it is not what it should be. */
  tell: (value: unknown) => string | number | undefined
  /** The form in which the rules of a form compare it. */
  compare: (value: unknown) => unknown
  /** The sign that stands with it. */
  unit?: (field: DefineFormVo) => string
  /** What a phone offers to type it with. */
  keyboard?: 'tel' | 'email' | 'decimal'
  /** Who fills it in. Of a number the field's settings tell. */
  filledBy: 'user' | 'server' | 'either'
  /** How a journey draws what it held, where that is no plain text. */
  format?: 'rich' | 'signature'
  /** Kept in thousandths, and entered in units. */
  isMoney: boolean
  /** Holds files, which take their time to arrive. */
  holdsFiles: boolean
  /** Holds some of the options that the field offers. */
  isChoice: boolean
  /** Names a colleague, a department or another record. */
  isLinked: boolean
  /** Holds other fields, and no value. */
  isBox: boolean
  /** Lists can be searched by a keyword in it. */
  isSearched: boolean
  /** Lists can be sorted by it. */
  isSorted: boolean
  /**
   * What the filter of a list asks with. A "detail" is typed, and asked for where any field may be: among the
   * tickets of one template.
   */
  filter: 'options' | 'days' | 'text' | 'address' | 'detail' | 'none'
}

const isBlank = (value: unknown): boolean => value === '' || value === null || value === undefined

function asText(value: unknown): string {
  if (isBlank(value)) return ''
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

const member = (value: unknown, key: string): string | undefined =>
  typeof value === 'object' && value ? (value as Record<string, string | undefined>)[key] : undefined

const joined = (separator: string) => (value: unknown) =>
  Array.isArray(value) ? value.join(separator) : undefined

const plain: FieldKind = {
  empty: () => '',
  decode: stored => stored ?? '',
  encode: value => value ?? '',
  isEmpty,
  checks: [checks.wordCount],
  show: asText,
  none: () => '--',
  tell: value => member(value, 'name'),
  compare: value => value,
  filledBy: 'user',
  isMoney: false,
  holdsFiles: false,
  isChoice: false,
  isLinked: false,
  isBox: false,
  isSearched: true,
  isSorted: false,
  filter: 'detail',
}

const text: FieldKind = {
  ...plain,
  encode: value => (typeof value === 'string' ? value.trim() : (value ?? '')),
}

const richText: FieldKind = {
  ...plain,
  isEmpty: (value, { richImgContent }) => !value && !richImgContent?.length,
  format: 'rich',
}

const json: FieldKind = { ...plain, decode: stored => JSONparse(stored) ?? '' }

const files: FieldKind = {
  ...json,
  tell: stored => (Array.isArray(stored) ? stored.map(file => member(file, 'fileName')).join() : undefined),
  holdsFiles: true,
}

const list: FieldKind = { ...json, decode: stored => (isBlank(stored) ? [] : JSONparse(stored)) }

const date: FieldKind = {
  ...plain,
  compare: value => formatTime_(value as string, 'stamp'),
  isSearched: false,
  isSorted: true,
  filter: 'days',
}

const choice: FieldKind = {
  ...plain,
  show: (stored, field) =>
    namedOptions(field, stored)
      .map(({ key, option }) => option?.value || key)
      .join(' | '),
  isChoice: true,
  isSearched: false,
  filter: 'options',
}

const dateRange: FieldKind = {
  ...list,
  isEmpty: value => isEmpty(value) || (Array.isArray(value) && !value.some(Boolean)),
  show: stored => {
    const range = JSONparse(stored)
    if (!Array.isArray(range)) return asText(stored)
    return range.some(Boolean) ? range.join('  ~  ') : ''
  },
  tell: joined('~'),
  isSearched: false,
  filter: 'text',
}

const phone: FieldKind = { ...plain, keyboard: 'tel' }

const number: FieldKind = { ...plain, keyboard: 'decimal', filledBy: 'either' }

/** Edited as text, as it is typed: a number 0 would count as empty. */
const amount: FieldKind = {
  ...number,
  decode: stored => asText(getMoney(stored as Amount)),
  encode: value => setMoney(value as Amount),
  checks: [checks.numberRange, checks.numberFormat, checks.amountDecimals],
  show: (stored, field) => {
    const units = getMoney(stored as Amount)
    return units ? getAmountUnit(field) + units : ''
  },
  tell: value => getMoney((value || 0) as Amount) ?? undefined,
  compare: value => parseFloat(String(value)).toFixed(2),
  unit: getAmountUnit,
  isMoney: true,
  isSorted: true,
}

const percent: FieldKind = {
  ...number,
  checks: [checks.wordCount, checks.numberFormat, checks.numberRange, checks.numberDecimals],
  show: (stored, field) => (asText(stored) || '0') + getPercentUnit(field),
  none: field => `0${getPercentUnit(field)}`,
  unit: getPercentUnit,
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
const linkedRecord: FieldKind = { ...json, encode: memberOf('id'), show: namesOf, isLinked: true }

/** Read as a region, edited and sent as its code. */
const addressLevel: FieldKind = { ...plain, decode: memberOf('adcode'), show: namesOf, filter: 'none' }

const location: FieldKind = {
  ...json,
  encode: place => (place ? JSONstringify(place) : ''),
  show: stored => {
    const place = JSONparse<{ address?: string; name?: string } | string | null>(stored)
    return typeof place === 'object'
      ? [place?.address, place?.name].filter(Boolean).join(' ')
      : asText(stored)
  },
  tell: place => member(place, 'name') || member(place, 'address'),
}

const box: FieldKind = { ...plain, isBox: true, isSearched: false, filter: 'none' }

export const fieldKinds = {
  text,
  textarea: plain,
  rich_text: richText,
  mobile: phone,
  phone: { ...phone, checks: [checks.wordCount, checks.phoneFormat], isSorted: true },
  email: { ...plain, checks: [checks.wordCount, checks.emailFormat], keyboard: 'email' },
  number: {
    ...number,
    checks: [checks.wordCount, checks.numberFormat, checks.numberLength, checks.numberDecimals],
    isSorted: true,
  },
  percent,
  amount,
  formula: { ...plain, filledBy: 'server' },
  date,
  date_range: dateRange,
  radio: choice,
  checkbox: { ...choice, empty: () => [], decode: heldKeys, tell: joined('|') },
  region: { ...list, isSearched: false },
  country: { ...addressLevel, filter: 'address' },
  province: addressLevel,
  city: addressLevel,
  district: addressLevel,
  street: addressLevel,
  location,
  upload: files,
  image: files,
  signature: { ...plain, format: 'signature' },
  contacts: linkedRecord,
  customer: linkedRecord,
  opportunity: linkedRecord,
  quotation: linkedRecord,
  contract: linkedRecord,
  user: linkedRecord,
  branch: linkedRecord,
  relevance: linkedRecord,
  master: plain,
  group: box,
  region_location: box,
} satisfies Record<string, FieldKind>

export type FormType = keyof typeof fieldKinds

const typeNamed = (formType: string): FormType =>
  Object.hasOwn(fieldKinds, formType) ? (formType as FormType) : 'textarea'

/** The kind that a type names. */
export const kindNamed = (formType: string): FieldKind => fieldKinds[typeNamed(formType)]

type Typed = Pick<DefineFormVo, 'formType' | 'systemField'>

/** What a field is treated as: a region is one whatever its type says. */
export const formTypeOf = ({ formType, systemField }: Typed): FormType =>
  systemField === 'region' ? 'region' : typeNamed(formType)

export const kindOf = (field: Typed): FieldKind => fieldKinds[formTypeOf(field)]
