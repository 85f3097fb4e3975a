import { expect, it } from 'vitest'
import { codeLines } from './codeBlock'
import { readHeadings, type Heading } from './contents'

const outline = (headings: Heading[]): unknown[] =>
  headings.map(({ id, children }) => (children.length ? [id, ...outline(children)] : id))

it.each([
  [
    '<h1>A</h1><h2>B</h2><h2>C</h2><h1>D</h1><h3>E</h3>',
    [
      ['h11', 'h22', 'h23'],
      ['h14', 'h35'],
    ],
  ],
  ['<h3>A</h3><h1>B</h1>', ['h31', 'h12']],
  ['<h1 align="center">A</h1><h2>B</h2>', ['h21']],
])('lists the headings of %s', (html, expected) => {
  const article = document.createElement('div')
  article.innerHTML = html
  expect(outline(readHeadings(article))).toEqual(expected)
})

it('leaves empty lines out of the code, but counts them', () => {
  const list = document.createElement('ol')
  list.innerHTML = codeLines('/* one\n\ntwo */\nlet three = 3\n')
  const lines = [...list.children].map(line => [line.getAttribute('data-line'), line.textContent])
  expect(lines).toEqual([
    ['1', '/* one'],
    ['3', 'two */'],
    ['4', 'let three = 3'],
  ])
  expect(list.children[1]!.querySelector('.hljs-comment')?.textContent).toBe('two */')
})
