/**
 * Rich text while it is written. Pictures show a local copy and keep their address in `data-source`; what is
 * handed on names them by the paths under which the server stores them.
 */
import { cleanMarkup } from '@/common/safeHtml'
import { removeImgDomain } from '@/util/files'
import { storedMarkup } from '@/util/richText'

const holdsNothing = (root: Element) => !root.textContent?.trim() && !root.querySelector('[data-source]')

/** Pictures in it load nothing. */
const workshop = document.implementation.createHTMLDocument()

/** A browser writes none of their end tags, which other readers of these texts expect. */
const PICTURE = /<img(?:[^">]|"[^"]*")*>/g

/** Of no text, but of the page: they answer to fingers. */
const TOUCH_LOOKS = /tap-highlight-color|text-size-adjust/

/** Safari writes the looks of the page into a line that is joined to another one, or becomes part of a list. */
function dropPageLooks(root: Element): void {
  for (const part of root.querySelectorAll<HTMLElement>('[style]')) {
    const { style } = part
    if (!TOUCH_LOOKS.test(style.cssText)) continue
    for (const name of [...style]) {
      const value = style.getPropertyValue(name)
      // nobody else knows the page's variables
      if (!value || value.includes('var(') || TOUCH_LOOKS.test(name)) style.removeProperty(name)
    }
    if (style.length) continue
    part.removeAttribute('style')
    if (part.matches('span') && !part.attributes.length) part.replaceWith(...part.childNodes)
  }
}

/** What an editor holds, as it is stored; an empty text when there is neither text nor picture. */
export function storedHtml(editor: Element): string {
  if (holdsNothing(editor)) return ''
  const copy = workshop.importNode(editor, true)
  dropPageLooks(copy)
  for (const element of copy.querySelectorAll<HTMLElement>('[data-source]')) {
    // the text that stands in for a picture which did not load
    if (!element.hasAttribute('src')) element.removeAttribute('alt')
    element.setAttribute('src', element.dataset.source!)
    element.removeAttribute('data-source')
  }
  return storedMarkup(removeImgDomain(copy.innerHTML)).replace(PICTURE, '$&</img>')
}

const WEB_ADDRESS = /^https?:/i

/** What comes from the clipboard, without the looks of the page that it was copied from. */
export function pastedHtml(html: string): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  for (const element of body.querySelectorAll<HTMLElement>('*')) {
    const source = element.dataset.source ?? element.getAttribute('src')
    if (source !== null && !WEB_ADDRESS.test(source)) element.remove()
    else if (source !== null) element.setAttribute('src', source)
    for (const name of ['style', 'class']) element.removeAttribute(name)
  }
  const clean = document.createElement('div')
  clean.append(cleanMarkup(body.innerHTML))
  return clean.innerHTML
}

/** Lines of plain text: typed one by one, a long list would take seconds. */
export function pastedLines(text: string): string {
  const line = document.createElement('div')
  return text
    .split(/\r?\n/)
    .map(words => {
      // markup takes several blanks for one
      line.textContent = words.replaceAll('\t', '    ').replace(/^ | (?= |$)/g, '\u00a0')
      return line.innerHTML
    })
    .join('<br>')
}
