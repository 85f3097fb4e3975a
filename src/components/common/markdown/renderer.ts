/** Markdown as markup. The result still holds what its writer put into it: it has to be cleaned. */
import MarkdownIt from 'markdown-it'
import { codeLines } from './codeBlock'

/** `copies` takes the text of every code block; its link holds the place there. */
export function createRenderer(copies: string[], isNumbered: () => boolean): (source: string) => string {
  const markdown = new MarkdownIt({ html: true })
  const { escapeHtml } = markdown.utils

  markdown.renderer.rules.fence = (tokens, index) => {
    const { content, info } = tokens[index]!
    const language = info.trim().split(/\s+/)[0]!
    if (language === 'mermaid') return `<pre class="language-mermaid">${escapeHtml(content)}</pre>`
    const place = copies.push(content) - 1
    return `<div class="code-block">
      <p>${escapeHtml(language)} <a class="copy-btn" role="button" code-data-index="${place}">复制代码</a></p>
      <pre><ol class="${isNumbered() ? 'code-block__numbers' : ''}">${codeLines(content)}</ol></pre>
    </div>`
  }

  return source => {
    const text = source.replace(/<br\s*\/?>/gi, '\n').replaceAll('&nbsp;', ' ')
    const isClosed = text.split('```').length % 2 === 1
    return markdown.render(isClosed && !text.endsWith('\n') ? `${text}\n` : text)
  }
}
