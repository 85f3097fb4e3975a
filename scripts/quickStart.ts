/**
 * The first screen is asked for together with the page. Storage tells which one it will be; each is one file, and
 * one of styles, so that no script has to run first to find the next.
 */
import type { Plugin } from 'vite'

/** The screens that the app can start with, and what they draw at once. */
const firstScreens = {
  login: /\/src\/pages\/login\/login\.vue/,
  home: /\/src\/crm\/pages\/crmPage\/(crmPage|components\/StatisticCards)\.vue/,
}

/**
 * What the first screens share comes with the start, as do the few lines of theirs that others use, too: no screen
 * loads the file of another for them.
 */
const shared =
  /export-helper|\/src\/(main\.ts|shell\/Sheet\.vue|components\/common\/basics\/(Glyph|SheetHead)\.vue|util\/(files|looks|patterns|toasts|version)\.ts|mixins\/phone\/lastScreen\.ts|api\/system\.ts)/

export const startGroups = [
  { name: 'start', test: shared, priority: 3 },
  { name: 'login', test: firstScreens.login, priority: 2 },
  { name: 'home', test: firstScreens.home, priority: 1 },
]

/** Runs in the page. An address of its own asks for another screen. */
function askForFirstScreen(files: Record<'login' | 'home', string[]>) {
  if (location.hash.length > 2) return
  for (const href of files[localStorage.getItem('mobile_token') ? 'home' : 'login']) {
    const link = document.createElement('link')
    link.rel = href.endsWith('.css') ? 'preload' : 'modulepreload'
    if (link.rel === 'preload') link.as = 'style'
    link.crossOrigin = ''
    link.href = href
    document.head.append(link)
  }
}

export function quickStart(): Plugin {
  let base = '/'
  return {
    name: 'quick-start',
    apply: 'build',
    configResolved(config) {
      base = config.base
    },
    // the styles of screens follow those that all share, which stand in the body
    transform: {
      filter: { id: /preload-helper/ },
      handler(code) {
        const moved = code.replace('document.head.appendChild', 'document.body.appendChild')
        if (moved === code) this.error('Styles are no longer added where this looks for it')
        return { code: moved, map: null }
      },
    },
    generateBundle(_options, bundle) {
      const chunks = Object.values(bundle).filter(output => output.type === 'chunk')
      const [login, home] = Object.values(firstScreens).map(screen =>
        chunks.find(({ moduleIds }) => moduleIds.some(id => screen.test(id))),
      )
      if (login?.imports.includes(home?.fileName ?? '') || home?.imports.includes(login?.fileName ?? ''))
        this.error(
          'One of the first screens loads the file of the other: `shared` lacks what they have in common',
        )
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {} }) {
        const chunks = Object.values(bundle).filter(output => output.type === 'chunk')
        const chunkOf = (fileName: string) => chunks.find(chunk => chunk.fileName === fileName)

        /** A screen's chunk with all that it imports, and their styles. */
        function filesOf(screen: RegExp): string[] {
          const files = new Set<string>()
          const add = (chunk: (typeof chunks)[number] | undefined) => {
            if (!chunk || files.has(chunk.fileName)) return
            files.add(chunk.fileName)
            for (const style of chunk.viteMetadata?.importedCss ?? []) files.add(style)
            chunk.imports.forEach(fileName => add(chunkOf(fileName)))
          }
          chunks.filter(({ moduleIds }) => moduleIds.some(id => screen.test(id))).forEach(add)
          return [...files].map(file => base + file).filter(file => !html.includes(file))
        }

        const files = { login: filesOf(firstScreens.login), home: filesOf(firstScreens.home) }
        // the picture of the start is drawn before the styles have come
        const styles = /\s*<link rel="stylesheet"[^>]*>/g
        const own = html.match(styles) ?? []
        return html
          .replace(styles, '')
          .replace('<div id="app"></div>', `${own.join('').trim()}\n    <div id="app"></div>`)
          .replace(
            '</title>',
            `</title>\n    <script>(${askForFirstScreen})(${JSON.stringify(files)})</script>`,
          )
      },
    },
  }
}
