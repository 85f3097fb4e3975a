import { expect, it } from 'vitest'
import { delHtmlTag, filterImg, readRichText, withPictures, writeRichText } from './richText'

/** As the browser draws it. */
function drawn(markup: string): string {
  const element = document.createElement('div')
  element.innerHTML = markup
  return element.textContent
}

it.each([
  '规格 5<D<8 mm',
  '5<D>8',
  'A&B',
  'a && b || c',
  '<b>不是粗体</b>',
  '&lt;b&gt; 是粗体',
  '&amp;lt;',
  '<!-- 备注 -->',
  '<img src=x onerror=alert(1)>',
  '?id=1&copy=2',
  '第一行\n  第二行',
  ' "引号" \'单\' ',
  '',
])('brings %j back as it was typed', typed => {
  const stored = writeRichText(typed)
  expect(drawn(readRichText(stored))).toBe(typed)
  expect(delHtmlTag(stored)).toBe(typed)
  expect(filterImg(stored)).toBe(typed)
})

it('stores text without signs as it was typed', () => {
  expect(writeRichText('周四到货')).toBe('周四到货')
  expect(writeRichText('A&B')).toBe('<p>A&amp;B</p>')
})

it.each([
  ['stored escaped', '&lt;p&gt;A&amp;lt;B&lt;/p&gt;', '<p>A&lt;B</p>'],
  ['stored escaped, with loose signs', '5<D &lt;b&gt;8&lt;/b&gt;', '5&lt;D <b>8</b>'],
  ['escaped signs, but no tag', '5&lt;D&lt;8', '5&lt;D&lt;8'],
  ['escaped signs beside a tag', '<p>&lt;b&gt;</p>', '<p>&lt;b&gt;</p>'],
  [
    'signs that begin no tag',
    'a<b 甲<b>乙</b> <D> <http://a.test> 3<',
    'a<b 甲<b>乙</b> &lt;D> &lt;http://a.test> 3&lt;',
  ],
  ['a tag that never ends', '<b>甲</b> x<b 7', '<b>甲</b> x&lt;b 7'],
  ['tags of other programs', '<o:p>甲</o:p><my-tag/>', '<o:p>甲</o:p><my-tag/>'],
  ['comments', '<!-- a -->甲<!-- 乙', '<!-- a -->甲&lt;!-- 乙'],
  ['nothing', null, ''],
])('reads %s', (_, stored, markup) => {
  expect(readRichText(stored)).toBe(markup)
})

it.each([
  ['<p>第一行</p><p><br></p><p>第二行<br/>第三行</p>', '第一行\n第二行\n第三行'],
  ['看图<img src="/a/b.png">说话&nbsp;&amp;&#39;', "看图 说话 &'"],
  ['<DIV class="x">甲</DIV>\n</p>乙', '甲乙'],
])('previews %j', (stored, text) => {
  expect(filterImg(stored)).toBe(text)
})

it.each([
  ['<p>第一行</p><p><br></p>\n<p>第二行<br/>第三行</p>', '第一行\n\n第二行\n第三行'],
  ['<b>清单</b>：<ul>\n <li>扳手</li>\n <li><p>油<i>管</i></p></li>\n</ul>完', '清单：\n扳手\n油管\n完'],
  ['<p><img src="/a.png"></p>', ''],
])('takes the lines of %j over into a plain text box', (stored, text) => {
  expect(delHtmlTag(stored)).toBe(text)
})

it('changes the pictures of a text, and nothing else of it', () => {
  const stored = '<p>甲<img src="/a.png"></img></p><ul><li>乙</li></ul><img src="/b.png"></img>'
  const escaped = '&lt;p&gt;甲&lt;/p&gt;'
  expect(withPictures(escaped, [])).toBe(escaped)
  expect(withPictures(stored, ['/a.png', '/b.png'])).toBe(stored)
  expect(withPictures(stored, ['/b.png', '/c.png'])).toBe(
    '<p>甲</p><ul><li>乙</li></ul><img src="/b.png"></img><img src="/c.png"></img>',
  )
})

it('removes tags, escaped ones included', () => {
  expect(delHtmlTag('&lt;b&gt;急&lt;/b&gt;件 &quot;A&amp;B&quot;')).toBe('急件 "A&B"')
})
