import { expect, it } from 'vitest'
import { getFormStyle, getRandomColor, getTagcol } from './looks'
import { delHtmlTag, filterImg } from './text'

it.each([
  ['<p>第一行</p><p><br></p><p>第二行<br/>第三行</p>', '第一行\n第二行\n第三行'],
  ['看图<img src="/a/b.png">说话&nbsp;&amp;&#39;', "看图 说话 &'"],
  ['<DIV class="x">甲</DIV>\n</p>乙', '甲乙'],
  [null, ''],
])('previews %j', (html, text) => {
  expect(filterImg(html)).toBe(text)
})

it('removes tags, escaped ones included', () => {
  expect(delHtmlTag('<b>急</b>&lt;i&gt;件&lt;/i&gt; &quot;A&amp;B&quot;')).toBe('急件 "A&B"')
})

it('turns a label’s settings into a style', () => {
  const settings = '{"fontSize":14,"fontWeight":700,"color":"#f00","customWidth":50}'
  const style = { 'font-size': '14px', 'font-weight': '700', color: '#f00' }
  expect(getFormStyle(settings)).toEqual(style)
  expect(getFormStyle(settings, { width: 1 })).toEqual({ ...style, width: '50%' })
  expect(getFormStyle('')).toEqual({})
})

it.each([
  [undefined, 'b8d900'],
  [8, '6c5ac9'],
  [9, undefined],
])('colours tag %s', (index, colour) => {
  expect(getTagcol(index)).toBe(colour)
})

it.each([
  [7, '#6c5ac9'],
  [10, '#3093fd'],
  ['', '#3093fd'],
  ['张', '#3093fd'],
  // 2^53 is passed: as a number it would end in 800
  ['1234567890123456789', '#ff644c'],
])('colours the avatar of %j', (id, colour) => {
  expect(getRandomColor(id)).toBe(colour)
})
