import { fileTypeIcons } from '@/config/businessTypes'
import { lookup, type Vocabulary } from '@/config/vocabulary'

/** The picture that stands for a file, by the ending of its name. Some places have a table of their own. */
export function fileIcon(name = '', table: Vocabulary<string> = fileTypeIcons): string {
  const ending = name.slice(name.lastIndexOf('.') + 1)
  return `${import.meta.env.BASE_URL}static/ticket/${lookup(table, ending) ?? 'txt'}.png`
}
