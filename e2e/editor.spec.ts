/*
 * Tests the text editor, and the widget that displays its texts, on a page that shows one widget
 * at a time. The page and the tests share two objects on `window`: `shown` says which widget
 * stands there with which props, `events` gathers what it has emitted. A value goes in through
 * `give` and comes out through `taken`. Nothing feeds it back by itself, so a test that needs the
 * echo gives the text back on its own.
 */
import type { Page } from 'playwright-core'
import { beforeEach, describe, expect, inject, it } from 'vitest'
import { newPhone } from './app'

/**
 * The shape of the page's globals. They exist in the browser only, so they are reached inside
 * `evaluate` by a cast.
 */
interface Host {
  shown: { widget: string; props: Record<string, unknown> }
  events: [name: string, payload: unknown][]
}

let page: Page

beforeEach(async () => {
  page = await (await newPhone()).newPage()
  // pictures are none of this test's business
  await page.route(/\/system\/files\//, route => route.fulfill({ contentType: 'image/png', body: '' }))
  // Comes after the route, which would miss pictures asked for while the page loads.
  await page.goto(`${inject('shellUrl')}widgets.html`)
})

const editor = () => page.getByRole('textbox')

/** Shows the editor with a value, or gives it another one. */
async function give(modelValue: string, more: object = {}) {
  // Changes the page's object in place and replaces the props as a whole, so `disabled` from one
  // call does not linger in the next.
  await page.evaluate(
    props => Object.assign((window as unknown as Host).shown, { widget: 'EditorHtml', props }),
    { modelValue, ...more },
  )
  await editor().waitFor()
}
/** What the editor has handed on last. */
const taken = () => page.evaluate(() => (window as unknown as Host).events.at(-1)?.[1])

/**
 * A made-up event inserts nothing by itself, so all that appears afterwards is the work of the
 * editor's own handler. The clipboard holds one type only.
 */
const paste = (text: string, type = 'text/html') =>
  editor().evaluate(
    (element, [copied, type]) => {
      const clipboardData = new DataTransfer()
      clipboardData.setData(type, copied)
      element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    },
    [text, type] as const,
  )

describe('the editor', () => {
  it('hands pictures on by the paths under which they are stored', async () => {
    // One stored path and one full address. Both must return character by character, with the
    // escaped `&` and the closing tags.
    const pictures = '<img src="upload/a&amp;b.png"></img><img src="https://example.test/c.png"></img>'
    await give(`<p>布局</p>${pictures}`)
    await editor().press('Control+Home')
    await page.keyboard.type('新')
    expect(await taken()).toBe(`<p>新布局</p>${pictures}`)
  })

  it('keeps the cursor when its own text comes back, and takes over another one', async () => {
    await give('')
    await editor().tap()
    await page.keyboard.type('甲丙')
    // Puts the cursor between the two characters. Had the echo moved it, 乙 would land before or
    // behind both.
    await page.keyboard.press('ArrowLeft')
    await give(String(await taken()))
    await page.keyboard.type('乙')
    expect(await taken()).toBe('甲乙丙')
    await give('')
    expect(await editor().innerText()).toBe('')
  })

  it('writes bold words and numbered lists, and nothing when there is none', async () => {
    await give('')
    await editor().tap()
    // Bold is switched on with nothing selected and has to hold for what is typed next.
    await page.getByRole('button', { name: '加粗' }).tap()
    await page.keyboard.type('急')
    expect(await taken()).toBe('<b>急</b>')
    expect(await page.getByRole('button', { name: '加粗' }).getAttribute('aria-pressed')).toBe('true')
    await page.getByRole('button', { name: '有序列表' }).tap()
    await page.keyboard.type('件')
    expect(await taken()).toBe('<ol><li><b>急件</b></li></ol>')
    // Two strokes delete the two characters. What is left of the list and the bold must count as
    // no text at all, not as empty tags.
    await page.keyboard.press('Backspace')
    await page.keyboard.press('Backspace')
    expect(await taken()).toBe('')
  })

  it('takes the words of what is pasted, not its looks, and nothing that runs', async () => {
    await give('')
    await editor().tap()
    // Only the bold tag survives, without its attributes. The escaped `<b>` stays text, and of the
    // style and the script not even the content is kept.
    await paste(
      '<style>b{color:red}</style><b style="font-size:40px" class="x" onclick="alert(1)">粗</b> 1 &lt;b&gt; 2' +
        '<img src="file:///a.png"><img src="x" onerror="alert(1)"><script>alert(1)</script>',
    )
    expect(await taken()).toBe('<b>粗</b> 1 &lt;b&gt; 2')
  })

  it('hands on the looks of a text, and none of those that Safari takes from the page', async () => {
    const ofPage = 'font-family: var(--font); -webkit-tap-highlight-color: transparent;'
    await give('')
    // Writes the markup straight into the element and reports it as input, to imitate what a
    // browser may leave there.
    await editor().evaluate((element, ofPage) => {
      // The first span has the page's looks only, so it dissolves and its text joins 一; the second
      // keeps nothing but its colour.
      const looks = [ofPage, `color: red; ${ofPage}`]
      const [joined, red] = looks.map(style => `<span style="${style}">行</span>`)
      element.innerHTML = `<p>一${joined}${red}<b style="${ofPage}">粗</b></p>`
      element.dispatchEvent(new InputEvent('input'))
    }, ofPage)
    expect(await taken()).toBe('<p>一行<span style="color: red;">行</span><b>粗</b></p>')
  })

  it('brings every text back as it was typed, and so does what shows it', async () => {
    // Texts that resemble tags, comments or entities, where escaping once too often or too seldom
    // would show.
    const typed = [
      '规格 5<D<8 mm',
      'A&B',
      '<b>不是粗体</b>',
      '&lt;p&gt; &amp;lt; &nbsp;',
      '<!-- 备注 -->',
      '<img src=x onerror=alert(1)>',
      '?id=1&copy=2',
      '两个  空格',
    ]
    const back: string[][] = []
    for (const text of [...typed, typed.join('\n')]) {
      await give('')
      await editor().tap()
      if (text.includes('\n')) await paste(text, 'text/plain')
      else await page.keyboard.type(text)
      const stored = String(await taken())
      // Emptied in between, so the stored text is really taken in anew and not recognised as what
      // the editor already holds.
      await give('')
      await give(stored)
      const edited = await editor().innerText()
      await page.evaluate(
        html => Object.assign((window as unknown as Host).shown, { widget: 'RichText', props: { html } }),
        stored,
      )
      back.push([edited, await page.locator('.rich-text').innerText()])
    }
    // A run of blanks may be held by non-breaking ones, so both kinds count as equal.
    expect(back.map(texts => texts.map(text => text.replaceAll('\u00a0', ' ')))).toEqual(
      [...typed, typed.join('\n')].map(text => [text, text]),
    )
  })

  it('shows the lines of a plain text box', async () => {
    await give('第一行\n第二行<img src="a.png">')
    expect(await editor().innerText()).toBe('第一行\n第二行')
  })

  it('asks for its pictures once, however much is typed', async () => {
    // Listens from before the value is given, so the first requests are counted too.
    const asked: string[] = []
    page.on('request', request => asked.push(request.url()))
    await page.route('https://cdn.test/**', route => route.fulfill({ contentType: 'image/png', body: '' }))
    await give('<p>图</p><img src="upload/a.png"><img src="https://cdn.test/b.png">')
    await expect.poll(() => editor().locator('img[src]').count()).toBe(2)
    await editor().press('Control+Home')
    await page.keyboard.type('布局图')
    await paste('<i>一</i>')
    // That no further request comes cannot be polled for, so late ones get a moment to show up.
    await page.waitForTimeout(100)
    expect(asked).toHaveLength(2)
  })

  it.each(['text/plain', 'text/html'])('takes 2,000 lines of %s', async type => {
    await give('')
    await editor().tap()
    const lines = Array.from({ length: 2000 }, (_, index) => `第 ${index} 行 5<D<8`)
    // As markup the `<` of the text must be escaped, or `<D` would be read as a tag.
    const markup = lines.map(line => `<p style="color: red">${line.replaceAll('<', '&lt;')}</p>`).join('')
    await paste(type === 'text/html' ? markup : lines.join('\n'), type)
    // The last line, number 1999, shows that nothing was cut off.
    expect(await editor().innerText()).toContain(lines.at(-1))
  })

  it('keeps what it shows inside, whatever its styles say', async () => {
    // Shifted by 400 pixels the block would cover the point at 50, 500, unless the editor cuts off
    // what leaves its box.
    await give('<div style="height: 99px; transform: translateY(400px)">盖</div>')
    expect(await page.evaluate(() => document.elementFromPoint(50, 500)!.closest('.editor-html'))).toBeNull()
  })

  it('lets nobody write where it is disabled', async () => {
    await give('<p>定稿</p>', { disabled: true })
    await editor().tap()
    await page.keyboard.type('改')
    // The page is new for each test, so undefined means that the editor has emitted nothing at
    // all.
    expect([await editor().innerText(), await taken()]).toEqual(['定稿', undefined])
    expect(await page.getByRole('button', { name: '加粗' }).count()).toBe(0)
  })
})
