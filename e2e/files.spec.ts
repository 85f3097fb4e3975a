/*
 * Runs files through the app in a browser: uploading them in a contact form, showing or
 * downloading stored ones, and drawing Markdown that carries hostile markup. Uploads, scripts and
 * readings are intercepted by routes, so that a test decides which of them fail, wait or arrive.
 * Before each test a signed-in visit is put into the shared variable that the helpers read. After
 * it the list of problems has to be empty, so tests that provoke errors empty that list
 * themselves.
 */
import { utils, write } from '@e965/xlsx'
import type { Route } from 'playwright-core'
import { beforeEach, describe, expect, inject, it } from 'vitest'
import { chooseFiles, newPhone, visit, type Visit } from './app'
import { onForm } from './form'

const UPLOAD = '**/system/files/accessory'
const PREVIEW = '/pages/filePreviewPage/filePreviewPage'
const SAVED = '/pages/file/fileList'

let app: Visit
// The function returned here runs after the test. A test that causes errors on purpose must
// therefore clear app.problems before it ends.
beforeEach(async () => {
  app = await visit({ phone: '13800000001' })
  return () => expect(app.problems).toEqual([])
})

const button = (name: string | RegExp) =>
  app.top('.screen__scroller').getByRole('button', { name, exact: true })
/**
 * The name is matched as a part of the row's text, so the size or a failure message may stand
 * beside it.
 */
const row = (name: string) => app.top('.file-row').filter({ hasText: name })

/** Keeps a file on the server, and answers its id. */
async function store(name: string, content: Buffer): Promise<string> {
  const reply = await app.page.request.post(`${inject('appUrl')}api/system/files/accessory`, {
    headers: { Authorization: await app.page.evaluate(() => localStorage.getItem('mobile_token')!) },
    multipart: { file: { name, mimeType: 'application/octet-stream', buffer: content } },
  })
  return (await reply.json()).data
}

describe('a field with files', () => {
  it('keeps what arrived, of files that fail, are taken out on their way, or are of another kind', async () => {
    await app.open('/crm/pages/newContact/newContact?customerId=1&customerName=青屿')
    const input = (name: string) => app.top('.screen__scroller').getByRole('textbox', { name })
    await input('姓名').fill('沈一诺')
    await input('手机').fill('13900001234')

    // Routes kept here are neither continued nor aborted, which leaves their uploads under way for
    // as long as the test wants.
    const held: Route[] = []
    // they set out together, and may arrive in any order
    await app.page.route(UPLOAD, route => {
      // The name of the file is part of the multipart body, so the body read as text tells which
      // of the uploads this is.
      const body = route.request().postDataBuffer()?.toString() ?? ''
      if (body.includes('车间.png')) return route.abort('connectionfailed')
      if (body.includes('仓库.png')) return void held.push(route)
      return route.continue()
    })
    const content = Buffer.alloc(2000)
    await chooseFiles(button('上传附件'), {
      '大门.png': content,
      '车间.png': content,
      '仓库.png': content,
      '合同.pdf': content,
    })
    // The PDF is turned down in a dialog of its own, which has to be confirmed before the form
    // below can be tapped again.
    await app.page.getByText('“合同.pdf”仅支持').waitFor()
    await app.page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()

    await row('车间.png').getByText('上传失败').waitFor()
    // The upload of 仓库.png has to have reached the route, so that the submission that follows
    // surely meets a file on its way.
    await expect.poll(() => held.length).toBe(1)
    await button('提交').tap()
    await app.says('附件上传中，请稍候')
    await button('删除仓库.png').tap()
    // With 仓库.png taken out, 大门.png may still be uploading. Until it has arrived, submitting could
    // speak of an upload under way instead of the failed one.
    await row('大门.png').getByRole('progressbar').waitFor({ state: 'detached' })
    await button('提交').tap()
    await app.says('有附件上传失败')
    // From here on uploads go to the server again; with the route in place, the retry of 车间.png
    // would be aborted like the first attempt.
    await app.page.unroute(UPLOAD)
    await button(/上传失败/).tap()
    await row('车间.png').getByText('KB').waitFor()
    await row('车间.png').getByRole('progressbar').waitFor({ state: 'detached' })

    await button('提交').tap()
    await app.says('提交成功')
    const [save] = await app.requests('/crm/contacts/batch')
    // Wrapping and flattening takes the body either way, as a single contact or as a list of them.
    const [contact] = [JSON.parse(save!.body)].flat()
    const card = contact.contactsDetailList.find(
      ({ systemField }: { systemField: string }) => systemField === 'card',
    )
    // Neither the file taken out nor the PDF is kept. Ids of 19 digits exceed what a JavaScript
    // number holds exactly, so they have to remain strings.
    expect(JSON.parse(card.defineFormContent)).toEqual([
      { id: expect.stringMatching(/^\d{19}$/), fileName: '大门.png', fileSize: 2000 },
      { id: expect.stringMatching(/^\d{19}$/), fileName: '车间.png', fileSize: 2000 },
    ])
    // The aborted upload was intended, so what it left among the problems must not fail the check
    // after the test.
    app.problems.splice(0)
  })

  it('gives stored files back as they came, also those with an address in place of an id', async () => {
    const { records, ask, sent } = onForm(app)
    const [contact] = await records<{ id: string }>('/crm/contacts/page')
    const { id } = contact!
    const { defineFormList } = await ask<{ defineFormList: { id: string; systemField: string }[] }>(
      'get',
      '/crm/contacts/form',
    )
    const defineFormId = defineFormList.find(({ systemField }) => systemField === 'card')!.id
    // This entry has a url where newer ones have an id, and an uploadUser that new uploads lack.
    // Both must survive editing, so the whole object is compared at the end.
    const old = { url: '1700000000000000011', fileName: '旧名片.png', fileSize: 900, uploadUser: '沈一诺' }
    const contactsDetailList = [{ defineFormId, defineFormContent: JSON.stringify([old]) }]
    await ask('put', '/crm/contacts', { id, contactsDetailList })

    await app.open(`/crm/pages/contactsDetail/contactsDetail?id=${id}`)
    await app.top('.screen__scroller').getByRole('tab', { name: '联系人详情' }).tap()
    await app.top('.detail-pictures img[src^="blob:"]').waitFor()
    await app.open(`/crm/pages/newContact/newContact?id=${id}`)
    // Sizes are shown in units of 1024 bytes with two decimals: 900 / 1024 gives 0.88KB, and 2000
    // / 1024 gives 1.95KB.
    await row('旧名片.png').getByText('0.88KB').waitFor()
    await chooseFiles(button('上传附件'), { '新名片.png': Buffer.alloc(2000) })
    await row('新名片.png').getByText('1.95KB').waitFor()
    await app.says('上传成功')
    await button('提交').tap()
    await app.says('提交成功')
    const saves = await sent<{ contactsDetailList: typeof contactsDetailList }>('PUT', '/crm/contacts')
    // The last PUT is the form's own save; the contact was prepared with a PUT to the same path.
    const card = saves.at(-1)!.contactsDetailList.find(value => value.defineFormId === defineFormId)!
    expect(JSON.parse(card.defineFormContent)).toEqual([
      old,
      { id: expect.stringMatching(/^\d{19}$/), fileName: '新名片.png', fileSize: 2000 },
    ])
  })
})

describe('a stored file', () => {
  const book = utils.book_new()
  const table = utils.aoa_to_sheet([['设备参数'], ['型号', '价格'], ['PK-30', 286000]])
  // Rows and columns count from 0, so this joins the first two cells of the first row. The preview
  // has to turn that into one cell with a colspan of 2.
  table['!merges'] = [{ s: { r: 0, c: 0 }, e: { r: 0, c: 1 } }]
  utils.book_append_sheet(book, table, '设备')

  it.each([
    ['a document', '报价单.pdf', '1700000000000000028', 'canvas[width="750"]'],
    ['a text', '安装说明.txt', '1700000000000000042', 'pre:has-text("接入 380 V 电源")'],
    ['a recording', '通话录音.wav', '1700000000000000059', 'audio'],
    ['a picture, in any case', '布局.PNG', '1700000000000000011', 'img[src^="blob:"]'],
    [
      'a table',
      '参数.xlsx',
      write(book, { type: 'buffer', bookType: 'xlsx' }),
      'td[colspan="2"]:has-text("设备参数")',
    ],
  ])('is shown: %s', async (_kind, name, file: string | Buffer, content) => {
    // An app page is opened first, because store takes the token out of that page's localStorage.
    await app.open(SAVED)
    // A string is the id of a file that the server already has; a buffer is uploaded first to get
    // one.
    const id = typeof file === 'string' ? file : await store(name, file)
    await app.open(`${PREVIEW}?id=${id}&fileName=${name}`)
    await app.top(content).waitFor()
  })

  it('is offered for download when it can not be shown, kept on the phone, and deleted there', async () => {
    await app.open(SAVED)
    await app.page.getByText('暂无文件').waitFor()
    const id = await store('合同.docx', Buffer.from('PK'))
    // The name asks for a parent folder. The saved file must be listed under 合同.docx alone, which
    // the exact name of its delete button proves further down.
    await app.open(`${PREVIEW}?id=${id}&fileName=../合同.docx`)
    await app.page.getByText('此类型文件暂不支持在线预览！').waitFor()
    await button('下载').tap()
    await app.says('下载成功')

    // the next person on this phone does not find it
    const signIn = async (phone: string) => {
      const token = await app.server<string>('signIn', { phone })
      await app.page.evaluate(stored => {
        localStorage.removeItem('userInfo')
        localStorage.setItem('mobile_token', stored)
      }, token)
      await app.open(SAVED)
    }
    await signIn('13800000002')
    await app.page.getByText('暂无文件').waitFor()
    await signIn('13800000001')
    // The content was the two letters PK, hence 2B. That the row is back shows that the file was
    // hidden from the other person, not lost.
    await row('合同.docx').getByText('2B').waitFor()
    await button('删除合同.docx').tap()
    await app.page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
    await app.says('删除成功')
    await app.page.getByText('暂无文件').waitFor()
    app.problems.splice(0)
  })

  it('is asked for again where what reads it did not come', async () => {
    // Only the first request for the worker is aborted, so the retry can load it.
    await app.page.route(/pdf\.worker/, route => route.abort(), { times: 1 })
    await app.open(`${PREVIEW}?id=1700000000000000028&fileName=报价单.pdf`)
    await button('重试').tap()
    await app.top('canvas[width="750"]').waitFor()
    app.problems.splice(0)
  })

  it('is offered for download where the browser is too old for what shows it', async () => {
    // The chunk arrives but does not parse, as when a browser meets syntax it does not know.
    // Unlike a failed request, loading it again would not help, so a download is offered.
    await app.page.route(/\/PdfView-.*\.js$/, route =>
      route.fulfill({ body: 'syntax of tomorrow', contentType: 'text/javascript' }),
    )
    await app.open(`${PREVIEW}?id=1700000000000000028&fileName=报价单.pdf`)
    await button('下载').waitFor()
    // Taking the problems out also empties the list: exactly one SyntaxError is expected here, and
    // none is left for the check after the test.
    expect(app.problems.splice(0)).toEqual([expect.stringContaining('SyntaxError')])
  })

  it('is fetched with the token of whoever looks, and with none from another server', async () => {
    const { origin } = new URL(inject('appUrl'))
    await app.open(SAVED)
    await app.page.evaluate(() => localStorage.setItem('member-mobile-token', 'M'))
    const seen: string[] = []
    await app.page.route(/notes\.md/, route => {
      const { authorization = '-', memberauthorization = '-' } = route.request().headers()
      // Notes both headers of each request, with a dash for one that is missing. Four characters
      // of the token are enough to see that it is there.
      seen.push(`${authorization.slice(0, 4)} ${memberauthorization}`)
      return route.fulfill({ body: '# 说明', headers: { 'Access-Control-Allow-Origin': '*' } })
    })
    // In order: the app's own files, which get the user's token; member files, which get M alone;
    // the same path on another server; and an address of the app outside its files. The last two
    // must be fetched without either token.
    const addresses = [
      [`${origin}/api/system/files/notes.md`, ''],
      [`${origin}/api/system/member/files/notes.md`, 'true'],
      ['https://elsewhere.test/api/system/files/notes.md', ''],
      [`${origin}/api/auth/logout?notes.md`, ''],
    ]
    for (const [address, isMember] of addresses) {
      await app.open(`/pages/preview/preview?onlinePath=${address}&fileName=notes.md&isMember=${isMember}`)
      await app.top('pre').getByText('# 说明').waitFor()
    }
    expect(seen).toEqual([expect.stringMatching(/^\d+ -$/), '- M', '- -', '- -'])
  })
})

/**
 * These two exist in the widgets page, not in the test. The declarations merely let the functions
 * passed to evaluate name them.
 */
declare const shown: { widget: string; props: object }
declare const phone: { openAddress: (address: string) => void }

it('an article in Markdown copies its own code, opens what is safe to open, and runs nothing', async () => {
  const page = await (await newPhone()).newPage()
  const told: string[] = []
  await page.exposeFunction('tell', (text: string) => told.push(text))
  // Init scripts run before the page's own, so copied text is already reported to the test instead
  // of reaching the clipboard when the widget first uses it.
  await page.addInitScript(() => {
    const { tell } = window as unknown as { tell: (text: string) => void }
    Object.assign(navigator.clipboard, { writeText: async (text: string) => tell(text) })
  })
  await page.goto(`${inject('shellUrl')}widgets.html`)
  const draw = (source: string) =>
    page.evaluate(text => {
      const { tell } = window as unknown as { tell: (text: string) => void }
      phone.openAddress = tell
      Object.assign(shown, { widget: 'UaMarkdown', props: { source: text } })
    }, source)

  // Even the language of the block is markup that would call tell. Were it inserted as HTML, an
  // extra entry would turn up in told.
  const code = (text: string) => `\`\`\`<img src=x onerror=tell('language')>\n${text}\n\`\`\`\n`
  await draw(code('one'))
  // The second source replaces the first in the same widget, so a copy button that still held the
  // old text would report one.
  await draw(
    `${code('<b>two</b>')}${code('three')}<img src=x onerror="tell('image')"><script>tell('script')</script>\n\n` +
      `\`\`\`mermaid\n<svg onload=tell('diagram')>\n\`\`\`\n\n` +
      `[电话](tel:057188886666) [暗码](tel:*%2306%23) <a href="javascript:tell('link')">脚本</a> [官网](https://a.test/)`,
  )
  await page.getByText('<b>two</b>').waitFor()
  // The last block is copied before the first, so that a button handing out another block's code
  // shows in the order of the entries.
  for (const link of [page.getByText('复制代码').last(), page.getByText('复制代码').first()]) await link.tap()
  for (const name of ['电话', '暗码', '脚本', '官网']) await page.getByText(name).tap()
  // The comparison is exact: neither 暗码 nor 脚本 leaves an entry though both are tapped, and no
  // handler or script from the source has reported itself.
  await expect.poll(() => told).toEqual(['three\n', '<b>two</b>\n', 'tel:057188886666', 'https://a.test/'])
  await page.context().close()
})
