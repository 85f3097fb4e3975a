/** What of a stored record is shown, and where. */
import { JSONparse } from '../data'
import { checkImgType, fileId } from '../files'
import { getMoney, type Amount } from '../money'
import { kindNamed } from './fieldKinds'
import { isBox, type FormStyleItem } from './layout'
import type { DefineFormContentVo, DefineFormVo } from './model'
import { evaluate, type FormRules } from './rules'

/** A stored value with its definition, as detail screens get it. */
export interface DetailEntry extends DefineFormContentVo {
  defineFormVo: DefineFormVo
  /** Shown elsewhere on the screen. */
  pageHide?: boolean
}

export interface DetailPlace {
  entry: DetailEntry
  /** The fields of a group or an address. */
  children?: DetailPlace[]
}

/** What a record holds in the field with a fixed role, as it is stored. */
export const storedValue = (entries: DetailEntry[] | null | undefined, systemField: string): string =>
  String(
    entries?.find(({ defineFormVo }) => defineFormVo?.systemField === systemField)?.defineFormContent ?? '',
  )

/** The text "0" is a value, the number 0 is none. */
export function hasValue({ defineFormContent: value }: DefineFormContentVo): boolean {
  if (typeof value === 'object' && value) return Object.keys(value).length > 0
  return Boolean(value) && value !== '[]'
}

interface DetailOptions {
  layout: FormStyleItem[]
  list: DetailEntry[]
  rules: FormRules
  /** Fields without a value are left out, and groups without any. */
  collapseToEmpty?: boolean
}

export function detailPlaces({ layout, list, rules, collapseToEmpty = false }: DetailOptions): DetailPlace[] {
  const byId = new Map(list.map(entry => [entry.defineFormVo.id, entry]))
  const byKey = new Map(list.map(entry => [String(entry.defineFormVo.identification), entry]))
  const states = evaluate({
    rules,
    layout,
    fields: list.map(({ defineFormVo }) => defineFormVo),
    valueOf: id => comparable(byId.get(id)),
    keepsLocked: true,
  })

  const placesOf = (items: FormStyleItem[], nested: boolean): DetailPlace[] =>
    items.flatMap(item => {
      const entry = byKey.get(String(item.identification))
      if (!entry || entry.pageHide) return []
      const { id, formType } = entry.defineFormVo
      if (formType === 'master' || (nested && formType === 'location')) return []
      if (states.get(id)?.show === false) return []
      if (!isBox(item)) return collapseToEmpty && !hasValue(entry) ? [] : [{ entry }]
      const inside = (item.children ?? []).flatMap(child => byKey.get(String(child.identification)) ?? [])
      if (collapseToEmpty && !inside.some(hasValue)) return []
      return [{ entry, children: placesOf(item.children ?? [], true) }]
    })

  return placesOf(layout, false)
}

/** Rules speak of amounts in units, records hold them in thousandths. */
const comparable = (entry?: DetailEntry): unknown =>
  entry && kindNamed(entry.defineFormVo.formType).isMoney
    ? getMoney(entry.defineFormContent as Amount)
    : entry?.defineFormContent

export interface StoredFileRef {
  id: string
  fileName: string
  fileSize: number
  /** Older pictures have nothing else. */
  url?: string
}

/** Whether it can be turned over with others, in the viewer. */
export const isPicture = ({ fileName, url }: StoredFileRef): boolean =>
  fileName ? checkImgType(fileName) : Boolean(url)

export function storedFiles({ defineFormContent }: DefineFormContentVo): StoredFileRef[] {
  const files = JSONparse(defineFormContent)
  return Array.isArray(files) ? files.map((file: StoredFileRef) => ({ ...file, id: fileId(file) })) : []
}

/** Pictures come first; where only they belong, all files are taken for some. */
export function sortedFiles(entry: DetailEntry): Record<'pictures' | 'others', StoredFileRef[]> {
  const { holdsFiles } = kindNamed(entry.defineFormVo.formType)
  const all = holdsFiles ? storedFiles(entry) : []
  if (entry.defineFormVo.formType === 'image') return { pictures: all, others: [] }
  return { pictures: all.filter(isPicture), others: all.filter(file => !isPicture(file)) }
}

/** Opens nothing but web pages, whatever a record says. */
export const webAddress = (text: string): string => (/^https?:\/\/./i.test(text) ? text : `https://${text}`)
