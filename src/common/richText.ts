/**
 * What people wrote, made safe to draw. Nothing in it may run, send, or cover what stands around it; its looks
 * stay, so that an editor that shows it loses nothing on the next save.
 */
import createPurifier from 'dompurify'
import type { Asker } from '@/util/asker'
import { escapeHTML } from '@/util/files'
import { holdFile } from './protectedFile'

const purifier = createPurifier(window)

// Pictures load as soon as they have an address, and theirs may need the sign-in: it is kept aside.
purifier.addHook('afterSanitizeAttributes', element => {
  element.removeAttribute('data-source')
  const source = element.getAttribute('src')
  if (source !== null) {
    element.removeAttribute('src')
    element.setAttribute('data-source', source)
  }
  if (element instanceof HTMLElement && element.style.position) element.style.position = ''
})

const INPUTS = ['form', 'input', 'button', 'textarea', 'select', 'option', 'optgroup', 'datalist', 'fieldset']

/** Markup as elements; pictures and recordings have their address in `data-source`. */
export const cleanMarkup = (markup: string, moreAttributes: string[] = []): DocumentFragment =>
  purifier.sanitize(markup, {
    USE_PROFILES: { html: true },
    ADD_ATTR: moreAttributes,
    FORBID_TAGS: ['style', 'dialog', ...INPUTS],
    FORBID_ATTR: ['id', 'name', 'srcset', 'autoplay'],
    RETURN_DOM_FRAGMENT: true,
  }) ?? new DocumentFragment()

/** Rich text as it is stored. */
export const cleanHtml = (html: unknown, asker: Asker): DocumentFragment =>
  cleanMarkup(escapeHTML(html, asker))

/** Loads the pictures and recordings of drawn rich text; the returned function lets go of them. */
export function loadSources(root: Element, asker: Asker): () => void {
  const elements = [...root.querySelectorAll<HTMLElement>('[data-source]')]
  const files = elements.map(element => {
    const file = holdFile(element.dataset.source!, asker)
    file.address.then(
      address => element.setAttribute('src', address),
      () => element.setAttribute('alt', '图片加载失败'),
    )
    return file
  })
  return () => files.forEach(file => file.release())
}
