/** Plain text from rich text. The results may hold tags again: they are never to be drawn as HTML. */
type Replacement = readonly [pattern: RegExp, text: string]

const replaceAll = (text: unknown, replacements: readonly Replacement[]): string =>
  replacements.reduce((result, [pattern, by]) => result.replace(pattern, by), String(text ?? ''))

const withoutMarkup: Replacement[] = [
  [/&lt;/g, '<'],
  [/&gt;/g, '>'],
  [/&amp;/g, '&'],
  [/&quot;/g, '"'],
  [/&apos;/g, "'"],
  [/<[^>]+>/g, ''],
]

/** The text without its tags, those that were stored escaped included. */
export const delHtmlTag = (html: unknown): string => replaceAll(html, withoutMarkup)

const preview: Replacement[] = [
  [/<(p|div)(?:\s[^>]*)?>(?:<br[^>]*>|&nbsp;)<\/\1>/gi, '\n'],
  [/<br(?:\s[^>]*)?\/?>/gi, '\n'],
  [/<[^/>]+>/g, ''],
  [/\n?<\/[^>]*>/g, ''],
  [/\u00a0|&nbsp;/g, ' '],
  [/<\/?img[^>]*>/gi, ' '],
  [/&amp;/g, '&'],
  [/&lt;/g, '<'],
  [/&gt;/g, '>'],
  [/&#39;/g, "'"],
  [/&quot;/g, '"'],
  [/<[^>]*>/g, ''],
]

/** The text of a preview: lines stay lines, a picture leaves a blank. */
export const filterImg = (html: unknown): string => replaceAll(html, preview)
