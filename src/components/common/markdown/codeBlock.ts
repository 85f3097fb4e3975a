/** The lines of a piece of code, in colour. */
import highlighter from 'highlight.js/lib/core'
import bash from 'highlight.js/lib/languages/bash'
import css from 'highlight.js/lib/languages/css'
import java from 'highlight.js/lib/languages/java'
import javascript from 'highlight.js/lib/languages/javascript'
import json from 'highlight.js/lib/languages/json'
import python from 'highlight.js/lib/languages/python'
import sql from 'highlight.js/lib/languages/sql'
import xml from 'highlight.js/lib/languages/xml'
import yaml from 'highlight.js/lib/languages/yaml'

const languages = { bash, css, java, javascript, json, python, sql, xml, yaml }
for (const [name, language] of Object.entries(languages)) highlighter.registerLanguage(name, language)

const SPAN = /<span[^>]*>|<\/span>/g

/** A colour that runs over several lines ends and begins anew with each of them. */
function splitLines(markup: string): string[] {
  const open: string[] = []
  return markup.split('\n').map(line => {
    const start = open.join('')
    for (const [tag] of line.matchAll(SPAN)) {
      if (tag === '</span>') open.pop()
      else open.push(tag)
    }
    return start + line + '</span>'.repeat(open.length)
  })
}

/** List items; empty lines have none, but are counted. */
export function codeLines(code: string): string {
  const texts = code.split('\n')
  return splitLines(highlighter.highlightAuto(code).value)
    .slice(0, -1)
    .map((line, index) => (texts[index] ? `<li data-line="${index + 1}">${line}</li>` : ''))
    .join('')
}
