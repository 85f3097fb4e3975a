/**
 * Rich text as the server keeps it. Some clients store plain text or markup as it is, some store markup escaped;
 * typed text must come back from all of them as it was typed. Plain values pass through none of this.
 */

/** Every `<`, with what makes a tag of it as far as it is there. */
const LESS = /<(?:\/?([a-z][a-z\d]*(?:[:-][a-z\d]+)*)(?=[\s/>])|!--)?/gi

/** Names in two parts are those of other programs. */
const isElement = (name: string) =>
  /[:-]/.test(name) || !(document.createElement(name) instanceof HTMLUnknownElement)

/** Leaves a `<` where a tag or a comment begins, and nowhere else. */
function escapeLoose(text: string): string {
  const lastEnd = text.lastIndexOf('>')
  const lastCommentEnd = text.lastIndexOf('-->')
  return text.replace(LESS, (found, name: string | undefined, place: number) => {
    const isTag = name ? isElement(name) && place < lastEnd : found !== '<' && place < lastCommentEnd
    return isTag ? found : `&lt;${found.slice(1)}`
  })
}

const characters: Record<string, string> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'" }

const decode = (text: string) =>
  text.replace(/&(lt|gt|amp|quot|apos);/g, (_, name: string) => characters[name]!)

/** The markup that a stored text stands for. It holds what people wrote: only `RichText` may draw it. */
export function readRichText(stored: unknown): string {
  const text = String(stored ?? '')
  const markup = escapeLoose(text)
  if (markup.includes('<')) return markup
  // without a tag, but with one inside: it was stored escaped
  const decoded = escapeLoose(decode(text))
  return decoded.includes('<') ? decoded : markup
}

/** Markup as it is stored: typed signs alone would be taken for markup that was stored escaped. */
export const storedMarkup = (markup: string): string =>
  !markup.includes('<') && /&(?:amp|lt|gt);/.test(markup) ? `<p>${markup}</p>` : markup

/** Text that markup is put around. */
export const escapeText = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

/** Text that stands in an attribute. */
export const escapeAttribute = (text: string): string => escapeText(text).replaceAll('"', '&quot;')

/** Other readers of these texts expect the end tag; a browser does without. */
export const pictureMarkup = (address: string): string => `<img src="${escapeAttribute(address)}"></img>`

/** What was typed into a plain text box whose value is rich text. `delHtmlTag` brings it back there. */
export const writeRichText = (typed: string): string => storedMarkup(escapeText(typed))

/** A template runs and loads nothing. */
function parse(markup: string): DocumentFragment {
  const template = document.createElement('template')
  template.innerHTML = markup
  for (const element of template.content.querySelectorAll('style, script')) element.remove()
  return template.content
}

const textOf = (markup: string): string => parse(markup).textContent ?? ''

/** What stands on lines of its own. */
const BLOCK = 'p, div, ul, ol, li, h1, h2, h3, h4, h5, h6, blockquote, pre, table, tr, td, th, hr'
const isBlock = (node: Node | null) => node instanceof Element && node.matches(BLOCK)

/** Blanks that only set the markup apart. */
const isGap = (node: Text) =>
  !node.data.trim() && (isBlock(node.previousSibling) || isBlock(node.nextSibling))

/** The text without its tags: lines stay lines. */
export function delHtmlTag(stored: unknown): string {
  let text = ''
  let isLineOver = false

  function write(more: string): void {
    text += isLineOver ? `\n${more}` : more
    isLineOver = false
  }
  function read(node: Node): void {
    if (node instanceof Text) return isGap(node) ? undefined : write(node.data)
    if (node.nodeName === 'BR') {
      write('')
      isLineOver = true
      return
    }
    const setApart = () => (isLineOver ||= isBlock(node) && text !== '')
    setApart()
    node.childNodes.forEach(read)
    setApart()
  }
  read(parse(readRichText(stored)))
  return text
}

/** The text of a preview: lines stay lines, a picture leaves a blank. */
export const filterImg = (stored: unknown): string =>
  textOf(
    readRichText(stored)
      .replace(/<(p|div)(?:\s[^>]*)?>(?:<br[^>]*>|&nbsp;)<\/\1>/gi, '\n')
      .replace(/<br(?:\s[^>]*)?\/?>/gi, '\n')
      .replace(/\n(?=<\/)/g, '')
      .replace(/<img\s[^>]*>/gi, ' '),
  ).replaceAll('\u00a0', ' ')

/** The addresses of its pictures, as they are stored. */
export const picturesOf = (stored: unknown): string[] =>
  [...parse(readRichText(stored)).querySelectorAll('img')].flatMap(image => image.getAttribute('src') || [])

/** The same text with these pictures: new ones follow it. */
export function withPictures(stored: string, pictures: string[]): string {
  const before = picturesOf(stored)
  if (before.join() === pictures.join()) return stored
  const isKept = (image: string) => picturesOf(image).every(address => pictures.includes(address))
  const text = readRichText(stored).replace(/<img\s[^>]*>(?:<\/img>)?/gi, image =>
    isKept(image) ? image : '',
  )
  const added = pictures.filter(address => !before.includes(address))
  return storedMarkup(text + added.map(pictureMarkup).join(''))
}
