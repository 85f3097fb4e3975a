/*
 * Checks when leaving a form raises the question about unsaved content and when it does not. A
 * visit starts on the list, and the tests move on from there by changing the hash, which keeps the
 * list below the form in the history. They then go back and answer the question, and the address
 * tells whether the form was left. Uploads are held halfway where a file still on its way has to
 * count as unsaved.
 */
import { beforeEach, expect, it } from 'vitest'
import { chooseFiles, visit, type Visit } from './app'
import { swipe } from './browser'

const LIST = '/crm/pages/crmList/opportunity'
const FORM = '/crm/pages/createCustomer/createOpportunity'

let app: Visit
beforeEach(async () => {
  app = await visit({ phone: '13800000001', company: '青屿自动化' })
  await app.open(LIST)
  await app.top('.screen__scroller > *').first().waitFor()
  return () => expect(app.problems).toEqual([])
})

/**
 * Changes only the hash, so the running app keeps its screens and history. The test that needs
 * nothing below the form uses app.open instead.
 */
const follow = (address: string) => app.page.evaluate(to => (location.hash = to), address)
/**
 * Polls, because the address may change a moment after the tap, and compares the route without its
 * query.
 */
const isAt = (route: string) =>
  expect.poll(() => new URL(app.page.url()).hash.split('?')[0]).toBe(`#${route}`)
const arrow = () => app.top('').getByRole('button', { name: '返回' })
const question = () => app.page.getByRole('dialog').filter({ hasText: '内容尚未保存' })
const answer = (text: string) => question().getByRole('button', { name: text }).tap()

it('asks before it drops what was typed, whichever way the user goes back', async () => {
  const name = () => app.top('.edit-frame').getByRole('textbox', { name: /名称/ }).first()

  // defaults and a found position are no change
  await follow(FORM)
  await app.top('.location-field').getByText('江陵路 1760 号').waitFor()
  await arrow().tap()
  await isAt(LIST)

  await follow(FORM)
  await name().fill('青屿二期')
  // These are functions, so each way back is taken in its own turn, against the same form with the
  // same text.
  const ways = [() => arrow().tap(), () => app.page.goBack(), () => swipe(app.page, [4, 400], [300, 400])]
  for (const goBack of ways) {
    await goBack()
    await answer('取消')
    // it still catches a second tap, and a swipe
    await app.page.locator('.feedback').waitFor({ state: 'detached' })
    await isAt(FORM)
    expect(await name().inputValue()).toBe('青屿二期')
  }
  await arrow().tap()
  await answer('退出')
  await isAt(LIST)
})

it('asks also where nothing lies below', async () => {
  await app.open(FORM)
  await app.top('.edit-frame').getByRole('textbox', { name: /名称/ }).first().fill('青屿二期')
  // the page has just written its history: from outside, the browser may not have heard of it yet
  const goBack = () => app.page.evaluate(() => history.back())
  await goBack()
  await answer('取消')
  await isAt(FORM)
  await goBack()
  await answer('退出')
  await app.page.getByRole('navigation').waitFor()
})

it('leaves without a question where a draft is kept, once all of it has arrived', async () => {
  const RESULT = '/pages/schedule/writeResults?scheduleId=1'
  const text = () => app.top('.editor-html__text')
  await follow(RESULT)
  await text().fill('设备已验收')
  const upload = await app.hold('/system/files/accessory')
  await chooseFiles(app.top('').getByRole('button', { name: '上传附件' }), { '验收单.png': Buffer.alloc(9) })
  await upload.asked()
  await arrow().tap()
  await answer('取消')
  // Until here the file was not part of the draft and leaving would have lost it. Once it has
  // arrived, the same arrow leaves without asking, and opening the form again brings back text and
  // file.
  await upload.release()
  await app.says('上传成功')
  await arrow().tap()
  await isAt(LIST)
  await follow(RESULT)
  await expect.poll(() => text().textContent()).toBe('设备已验收')
  await app.top('.file-row').getByText('验收单.png').waitFor()
})

it('asks about a file that is on its way where nothing else was entered', async () => {
  await follow('/crm/pages/createCustomer/createCustomer?pageType=customer')
  const upload = await app.hold('/system/files/accessory')
  await chooseFiles(app.top('.file-upload__button').first(), { '厂区.png': Buffer.alloc(9) })
  // Makes sure the upload is under way before going back; with no text typed, it is the only
  // reason for a question.
  await upload.asked()
  await app.page.goBack()
  await answer('退出')
  await isAt(LIST)
})
