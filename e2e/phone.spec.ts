/** What only a real browser shows: how rich text is cleaned and drawn, the image viewer, saved files. */
import type { Page, Route } from 'playwright-core'
import { beforeAll, beforeEach, describe, expect, inject, it } from 'vitest'
import type { Phone } from '../src/shell/phone'
import { dragByMouse, launchBrowser, phoneContext, swipe } from './browser'

/**
 * These four live in the test page and not in Node, so they can be used only inside functions
 * handed to the page to run.
 */
declare const shown: { html: string; page: string }
declare const messages: unknown[]
declare const webView: { value: { post(message: unknown): void } }
declare const phone: Phone

const PIXEL = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

let page: Page
/** What was asked for outside of the page's own scripts, and with which token. */
let asked: string[]
/** Scripts in rich text that ran. */
let evil: string[]

/**
 * Notes the path and the token of a request, with "-" where no token came, as in "/b.png -". The
 * host is left out, so the same path on two servers differs only by its token.
 */
const answerFile = (route: Route) => {
  const request = route.request()
  asked.push(`${new URL(request.url()).pathname} ${request.headers().authorization ?? '-'}`)
  return route.fulfill({ contentType: 'image/png', body: PIXEL })
}

// One page serves every test here, which is why the state is emptied before each. The token is put
// in storage by an init script, so it is there before the page's own scripts run. The routes
// belong to the context and not to the page, so a window opened by a link is covered as well. The
// returned function closes the browser at the end.
beforeAll(async () => {
  const browser = await launchBrowser()
  const context = await browser.newContext(phoneContext)
  await context.addInitScript(() => localStorage.setItem('mobile_token', 'T'))
  await context.route('**/api/**', answerFile)
  await context.route('https://cdn.test/**', answerFile)
  page = await context.newPage()
  await page.exposeFunction('evil', () => evil.push('ran'))
  await page.goto(inject('shellUrl') + 'phone.html')
  await page.locator('.rich-text').waitFor({ state: 'attached' })
  return () => browser.close()
})

// The array of messages is emptied in place, because the page goes on pushing to the same one. The
// list of requests is replaced last, after the page has let go of the old text, so that what was
// asked for until then is not counted for the next test.
beforeEach(async () => {
  evil = []
  await page.evaluate(() => {
    Object.assign(shown, { html: '', page: '' })
    messages.length = 0
  })
  asked = []
})

/**
 * Replaces the text on show and returns the markup that came of it, read in a second trip to the
 * page. Requests and scripts set off by the text may still be under way by then, so tests wait for
 * them separately.
 */
async function draw(text: string): Promise<string> {
  await page.evaluate(value => (shown.html = value), text)
  return page.locator('.rich-text').innerHTML()
}

describe('rich text', () => {
  it.each([
    ['<script>evil()</script>text', 'text'],
    ['<style>body { display: none }</style><p>text</p>', '<p>text</p>'],
    ['<form action="https://evil.test"><input name="password">text</form>', 'text'],
    ['<a href="javascript:evil()">text</a>', '<a>text</a>'],
    ['<p onclick="evil()" id="app">text</p>', '<p>text</p>'],
    ['<svg><script>evil()</script></svg><iframe src="https://evil.test"></iframe>', ''],
    ['&lt;img src=x onerror=evil()&gt;', '<img data-source='],
    ['<p style="position: fixed; color: red">text</p>', '<p style="color: red;">text</p>'],
    ['<math><mtext><table><mglyph><style><img src onerror=evil()>', ''],
  ])('disarms %s', async (text, expected) => {
    expect(await draw(text)).toContain(expected)
    expect(
      await page.locator('.rich-text :is(script, style, form, input, iframe, [onerror], [onclick])').count(),
    ).toBe(0)
    // A failed image reports its error only after the markup is in place, so a handler that
    // survived needs a moment to run before the list is checked.
    await page.waitForTimeout(50)
    expect(evil).toEqual([])
  })

  it('keeps what an editor makes', async () => {
    const text =
      '<h2>标题</h2><p><strong>粗</strong> <span style="color: rgb(255, 0, 0);">红</span></p>' +
      '<table><tbody><tr><td colspan="2">格</td></tr></tbody></table><ol><li>一</li></ol>' +
      '<a href="https://example.test/?a=1&amp;b=2" target="_blank">链接</a>'
    // Apart from the target of the link, the markup must come back character for character,
    // including the colour, the colspan and the escaped ampersand.
    expect(await draw(text)).toBe(text.replace(' target="_blank"', ''))
  })

  it('stays in its place, whatever its styles say', async () => {
    await draw(
      '<div style="position: fixed; inset: 0; z-index: 9999; margin: -500px; height: 3000px">text</div>',
    )
    // The styles would spread the text over the whole screen. The element at a point near the top
    // left corner must still lie outside the rich text, for which closest gives null.
    expect(await page.evaluate(() => document.elementFromPoint(20, 20)!.closest('.rich-text'))).toBeNull()
  })

  it('fetches our pictures with the sign-in in the header, and gives it to nobody else', async () => {
    await draw(
      '<img src="2024/a.png"><img src="https://cdn.test/b.png"><img src="/api/system/user/signOut">' +
        '<img src="https://cdn.test/api/system/files/preview/img?path=c.png">',
    )
    await expect.poll(() => asked.length).toBe(4)
    // The relative path and the sign-out address both end up as requests to the preview path with
    // the token, so a picture cannot call another address of ours. The other server gets no token,
    // not even for a path that looks like ours. Sorting makes the order of arrival irrelevant, and
    // "-" comes before "T".
    expect(asked.sort()).toEqual([
      '/api/system/files/preview/img -',
      '/api/system/files/preview/img T',
      '/api/system/files/preview/img T',
      '/b.png -',
    ])
    // An image element cannot send a header of its own. Pictures that need the token are therefore
    // fetched by script and shown from a blob, while those of other servers keep their address.
    await expect
      .poll(() =>
        page
          .locator('.rich-text img')
          .evaluateAll(images => images.map(i => i.getAttribute('src')?.slice(0, 5))),
      )
      .toEqual(['blob:', 'https', 'blob:', 'https'])
  })

  // Each sample names the same foreign address in another way: plain style properties, an escaped
  // "url" behind a custom property, image-set, old table attributes, and media with posters and
  // sources. One request from any of them would show up in the list. The colour has to survive, so
  // that dropping whole style attributes does not pass.
  it('tells no other server that it is read', async () => {
    const address = 'https://cdn.test/spy'
    await draw(
      [
        ...['background', 'background-image', 'list-style', 'cursor', 'border-image', 'content', 'mask'].map(
          name => `<p style="color: red; ${name}: url(${address})">text</p>`,
        ),
        `<p style="--spy: \\75rl(${address}); background: var(--spy)">text</p>`,
        `<p style="background: image-set('${address}' 1x)">text</p>`,
        `<table background="${address}"><tr><td background="${address}">text</td></tr></table>`,
        `<video poster="${address}" src="${address}" controls></video><audio src="${address}"></audio>`,
        `<video><source src="${address}"></video>`,
      ].join(''),
    )
    await page.waitForTimeout(100)
    expect(asked).toEqual([])
    expect(await page.locator('.rich-text p').first().getAttribute('style')).toMatch(/^color: red;/)
  })

  it('opens links of the web outside the app, and no others', async () => {
    await draw(
      '<a href="https://cdn.test/page">web</a> <a href="mailto:a@b.test">mail</a> <a href="#/x">x</a>',
    )
    // The wait for the popup has to begin before the click, or a window that opens at once would
    // be missed.
    const [opened] = await Promise.all([page.waitForEvent('popup'), page.getByText('web').click()])
    expect(opened.url()).toBe('https://cdn.test/page')
    await opened.close()
    await page.getByText('mail').click()
    await page.getByText('x', { exact: true }).click()
    // Neither the mail link nor the link within the app may move the route or leave a second
    // window behind.
    expect(new URL(page.url()).hash).toBe('#/text')
    expect(page.context().pages()).toHaveLength(1)
  })
})

describe('the image viewer', () => {
  const counter = () => page.locator('.van-image-preview__index').textContent()

  it('begins with the tapped picture, turns by a swipe and closes by going back', async () => {
    await draw('<p>text</p><img src="a.png" width="50"><img src="b_thumbnail.png" width="50">')
    await page.locator('.rich-text img[src]').nth(1).click()
    const shown = page.locator('.van-image-preview .van-swipe-item')
    await shown.nth(1).locator('img[src^="blob:"]').waitFor()
    expect(await page.locator('.shell .van-image-preview').boundingBox()).toEqual({
      x: 0,
      y: 0,
      width: 375,
      height: 812,
    })
    // Going back must close the viewer and nothing more, so the route underneath is still the one
    // it was opened from.
    await page.goBack()
    await shown.first().waitFor({ state: 'detached' })
    expect(new URL(page.url()).hash).toBe('#/text')
  })

  it('has the focus, and a way out by keys', async () => {
    const focused = () => page.evaluate(() => document.activeElement!.getAttribute('aria-label'))
    await page.evaluate(() => phone.viewImages(['/api/1']))
    await page.getByRole('button', { name: '关闭' }).waitFor()
    expect(await focused()).toBe('图片预览')
    await page.keyboard.press('Tab')
    expect(await focused()).toBe('关闭')
    await page.keyboard.press('Enter')
    await page.locator('.van-image-preview').waitFor({ state: 'detached' })
  })

  it('counts the pictures', async () => {
    // The index counts from 0 and the label from 1, so index 2 reads "3 / 3". Moving left from the
    // last picture goes round to "1 / 3", and the same movement with the mouse leads on to "2 /
    // 3".
    await page.evaluate(() => phone.viewImages(['/api/1', '/api/2', '/api/3'], { index: 2, counter: true }))
    await expect.poll(counter).toBe('3 / 3')
    // Hovering waits until the third picture is visible and has stopped moving, so the swipe does
    // not begin during an animation.
    await page.locator('.van-swipe-item:nth-child(3) img').hover()
    await swipe(page, [300, 400], [60, 400])
    await expect.poll(counter).toBe('1 / 3')
    await dragByMouse(page, [300, 400], [60, 400])
    await expect.poll(counter).toBe('2 / 3')
    await page.getByRole('dialog', { name: '图片预览' }).getByRole('button', { name: '关闭' }).click()
    await page.locator('.van-image-preview').waitFor({ state: 'detached' })
  })
})

it('shows a notification of the app, and reports the tap', async () => {
  await page.evaluate(() => {
    // The handler hands the payload to the title of the document, where the test can read it after
    // the tap.
    phone.onPushClick(message => (document.title = String(message.payload)))
    phone.notify({ title: '工单', content: '新工单', payload: 'opened' })
  })
  await page.getByText('新工单').click()
  expect(await page.title()).toBe('opened')
  await page.getByText('新工单').waitFor({ state: 'detached' })
})

it('keeps files under names of their own, and lists the folders that are asked for', async () => {
  const names = await page.evaluate(async () => {
    const save = (text: string, folder: string) => phone.saveFile(new Blob([text]), '报价.pdf', folder)
    // Saving one after the other fixes which file gets the plain name: "a" keeps it with 1 byte,
    // and "bc" becomes "(1)" with 2. The third copy is removed at once and must not be listed.
    for (const text of ['a', 'bc']) await save(text, 'own/1')
    await phone.removeSavedFile(await save('d', 'own/1'))
    await save('efg', 'own')
    // This folder begins with the same characters as "own/1" but was not asked for. Matching
    // folders by a bare prefix would list it by mistake.
    await save('hijk', 'own/12')
    return (await phone.savedFiles(['own', 'own/1'])).map(({ filePath, size }) => [filePath, size])
  })
  expect(names).toEqual([
    ['own/1/报价(1).pdf', 2],
    ['own/1/报价.pdf', 1],
    ['own/报价.pdf', 3],
  ])
  // A saved HTML file is handed over as a download under its own name and not opened as a page of
  // the app.
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.evaluate(async () =>
      phone.openSavedFile(await phone.saveFile(new Blob(['<p>']), '网页.html', 'own')),
    ),
  ])
  expect(download.suggestedFilename()).toBe('网页.html')
})

describe('a web view', () => {
  const received = () => page.evaluate(() => messages)

  it('talks with its own page alone', async () => {
    // The first page repeats what it hears to its parent, which makes delivery visible. The page
    // nested in it writes straight to the top window, and that message must not be among those
    // received.
    const pages: Record<string, string> = {
      'https://page.test/': `<iframe src="https://evil.test/"></iframe><script>
        addEventListener('message', event => parent.postMessage('heard ' + event.data, '*'))
        parent.postMessage('hello', '*')
      </script>`,
      'https://evil.test/': '<script>top.postMessage("intruder", "*")</script>',
    }
    await page.route(/https:..(page|evil).test/, route =>
      route.fulfill({ contentType: 'text/html', body: pages[route.request().url()] }),
    )
    await page.evaluate(() => (shown.page = 'https://page.test/'))
    await page.frameLocator('.web-view iframe').locator('iframe').waitFor()
    await page.getByText('加载中').waitFor({ state: 'detached' })
    await page.evaluate(() => webView.value.post('ping'))
    await expect.poll(received).toEqual(['hello', 'heard ping'])

    // the page has led the frame elsewhere
    await page.frames()[1]!.goto('https://evil.test/')
    await page.evaluate(() => webView.value.post('secret'))
    await page.waitForTimeout(50)
    expect(await received()).toEqual(['hello', 'heard ping'])
  })

  it('runs no address that is a script', async () => {
    await page.evaluate(() => (shown.page = 'javascript:top.messages.push("evil")'))
    await page.getByText('页面地址有误').waitFor()
    expect(await received()).toEqual([])
  })
})

it('lets the user choose files, or cancel', async () => {
  const [chooser, chosen] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.evaluateHandle(() => ({ files: phone.chooseFiles({ count: 2 }) })),
  ])
  // Three files are offered where two were asked for, and the first two are kept in their order.
  await chooser.setFiles(
    ['a.txt', 'b.txt', 'c.txt'].map(name => ({ name, mimeType: 'text/plain', buffer: Buffer.from('x') })),
  )
  expect(await chosen.evaluate(async ({ files }) => (await files).map(file => file.name))).toEqual([
    'a.txt',
    'b.txt',
  ])

  const cancelled = await page.evaluate(() => {
    const files = phone.chooseFiles()
    // Cancelling has to settle the promise with an empty list, or whoever waits for the files
    // would wait for ever.
    document.querySelector('input[type=file]')!.dispatchEvent(new Event('cancel'))
    return files
  })
  expect(cancelled).toEqual([])
})
