/**
 * Rich text while it is written. Pictures show a local copy and keep their address in `data-source`; what is
 * handed on names them by the paths under which the server stores them.
 */
import type { Asker } from '@/util/asker'
import { removeImgDomain } from '@/util/files'
import { cleanHtml } from './richText'

const holdsNothing = (root: Element) => !root.textContent?.trim() && !root.querySelector('[data-source]')

/** What an editor holds, as it is stored; an empty text when there is neither text nor picture. */
export function storedHtml(editor: Element): string {
  if (holdsNothing(editor)) return ''
  const copy = editor.cloneNode(true) as Element
  for (const element of copy.querySelectorAll<HTMLElement>('[data-source]')) {
    // the text that stands in for a picture which did not load
    if (!element.hasAttribute('src')) element.removeAttribute('alt')
    element.setAttribute('src', element.dataset.source!)
    element.removeAttribute('data-source')
  }
  return removeImgDomain(copy.innerHTML)
}

const ENTITY = /&(?=(?:lt|gt|amp|quot|apos);)/g
const WEB_ADDRESS = /^https?:/i

/** What comes from the clipboard, without the looks of the page that it was copied from. */
export function pastedHtml(html: string, asker: Asker): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  for (const element of body.querySelectorAll<HTMLElement>('*')) {
    const source = element.dataset.source ?? element.getAttribute('src')
    if (source !== null && !WEB_ADDRESS.test(source)) element.remove()
    else if (source !== null) element.setAttribute('src', source)
    for (const name of ['style', 'class']) element.removeAttribute(name)
  }
  const clean = document.createElement('div')
  // stored text is decoded before it is cleaned; this is none
  clean.append(cleanHtml(body.innerHTML.replace(ENTITY, '&amp;'), asker))
  return clean.innerHTML
}
