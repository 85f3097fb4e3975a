/** The texts that follow the user's language. All others are Chinese, wherever they stand. */
import { computed, shallowRef } from 'vue'
import { storage } from '@/shell/storage'
import chinese from './texts/zh-cn'

type Texts = typeof chinese
type Section = keyof Texts

/** A section and a key of it. */
export type TextKey = { [Name in Section]: `${Name}.${keyof Texts[Name] & string}` }[Section]

/** Texts for some of the Chinese keys, and for no others. */
export type Translation = { [Name in Section]?: { [Key in keyof Texts[Name]]?: string } }

type Table = Record<string, Record<string, string> | undefined>

const DEFAULT = 'zh-cn'

const tables: Record<string, () => Promise<Table>> = {
  [DEFAULT]: async () => chinese,
  'en-us': async () => (await import('./texts/en-us')).default,
}

const current = shallowRef<{ code: string; table: Table }>({ code: DEFAULT, table: chinese })

export const language = computed(() => current.value.code)

/** The text in the current language. A key that has none there shows as itself, not in another language. */
export function t(key: TextKey): string {
  const [section = '', name = ''] = key.split('.')
  return current.value.table[section]?.[name] ?? key
}

let wanted = DEFAULT

/** Open screens follow as soon as the language's texts are there. A language without texts shows the keys. */
export async function setLanguage(code: string): Promise<void> {
  wanted = code
  const table = (await tables[code]?.()) ?? {}
  if (code === wanted) current.value = { code, table }
}

/** Takes up the stored language; the app starts in Chinese when its texts can't be loaded. */
export const loadLanguage = (): Promise<void> =>
  setLanguage(storage.text('language') || DEFAULT).catch(() => undefined)
