/**
 * What people wrote, made safe to draw. Nothing in it may run, send, or cover what stands around it, and reading
 * it tells no other server but those of its pictures. The rest of its looks stays, so that an editor that shows
 * it loses nothing on the next save.
 */
import createPurifier from 'dompurify'
import type { Asker } from '@/util/asker'
import { escapeHTML } from '@/util/files'
import { holdFile } from './protectedFile'

const purifier = createPurifier(window)

/** By these a style loads something, or takes a value from where nobody looked. */
const LOADS = /(?:url|src|image|set|var)\(/i

function disarm(style: CSSStyleDeclaration): void {
  style.removeProperty('position')
  if (!LOADS.test(style.cssText)) return
  for (const name of [...style]) {
    const value = style.getPropertyValue(name)
    // what hangs on a variable reads as nothing
    if (!value || LOADS.test(value)) style.removeProperty(name)
  }
}

// Pictures load as soon as they have an address, and theirs may need the sign-in: it is kept aside.
purifier.addHook('afterSanitizeAttributes', element => {
  element.removeAttribute('data-source')
  const source = element.getAttribute('src')
  if (source !== null) {
    element.removeAttribute('src')
    element.setAttribute('data-source', source)
  }
  if (element instanceof HTMLElement && element.hasAttribute('style')) disarm(element.style)
})

const INPUTS = ['form', 'input', 'button', 'textarea', 'select', 'option', 'optgroup', 'datalist', 'fieldset']

/** Markup as elements; pictures and recordings have their address in `data-source`. */
export const cleanMarkup = (markup: string, moreAttributes: string[] = []): DocumentFragment =>
  purifier.sanitize(markup, {
    USE_PROFILES: { html: true },
    ADD_ATTR: moreAttributes,
    FORBID_TAGS: ['style', 'dialog', ...INPUTS],
    FORBID_ATTR: ['id', 'name', 'srcset', 'autoplay', 'background', 'poster'],
    RETURN_DOM_FRAGMENT: true,
  }) ?? new DocumentFragment()

/** A plain text box leaves its lines to line feeds, which markup takes for blanks. */
function keepLines(text: DocumentFragment): DocumentFragment {
  if (text.querySelector('br, div, li, td, p + p')) return text
  const nodes = document.createTreeWalker(text, NodeFilter.SHOW_TEXT)
  const typed: Text[] = []
  while (nodes.nextNode()) typed.push(nodes.currentNode as Text)
  for (const node of typed) {
    const lines = node.data.split('\n')
    if (lines.length === 1 || !node.data.trim()) continue
    node.replaceWith(...lines.flatMap((line, index) => (index ? [document.createElement('br'), line] : line)))
  }
  return text
}

/** Rich text as it is stored. */
export const cleanHtml = (html: unknown, asker: Asker): DocumentFragment =>
  keepLines(cleanMarkup(escapeHTML(html, asker)))

/** Loads the pictures and recordings that drawn rich text still lacks; the returned function lets go of them. */
export function loadSources(root: Element, asker: Asker): () => void {
  const elements = [...root.querySelectorAll<HTMLElement>('[data-source]:not([src])')]
  const files = elements.map(element => {
    const source = element.dataset.source!
    const file = holdFile(source, asker)
    file.address.then(
      address => {
        // other servers hear of a recording when it is played
        if (address === source)
          element.closest<HTMLMediaElement>('video, audio')?.setAttribute('preload', 'none')
        element.setAttribute('src', address)
      },
      () => element.setAttribute('alt', '图片加载失败'),
    )
    return file
  })
  return () => files.forEach(file => file.release())
}
