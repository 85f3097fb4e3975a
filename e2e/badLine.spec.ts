/*
 * Walks through the screens that exist as files, each opened by its address while the server is
 * out of reach, refuses or answers with nothing, and gathers page errors, Vue warnings and masks
 * that stay. The list of screens comes from the source tree and is held against the app's own
 * configuration first. The other tests disturb single requests instead: they hold one back, let it
 * fail or drop its reply, and then look at what the screen still shows and what it asks before it
 * is left.
 */
import { expect, it } from 'vitest'
import { screens } from '@/config/screens'
import { visit } from './app'
import { onDetail } from './detail'
import { MANAGER, onForm } from './form'

/** What an address can open: as the app itself looks for its screens. */
const files = import.meta.glob([
  '../src/{pages,crm,tallwick,qwAssistant,member}/**/*.vue',
  '!../src/**/components/**',
])
/**
 * Both ends go in one pass, which is what the g flag is for: '../src/pages/toDeal/index.vue'
 * becomes 'pages/toDeal/index', the form in which routes are compared and addresses are built.
 */
const built = Object.keys(files).map(file => file.replace(/^\.\.\/src\/|\.vue$/g, ''))

/** These take over a sign-in, and lead elsewhere without one. */
const isEntry = (route: string) => /^pages\/(login|thirdIndex|workWxCallback)\//.test(route)
/**
 * An entry may replace the sign-in that the other screens depend on, so these come after all the
 * others have been seen.
 */
const entriesLast = [...built.filter(route => !isEntry(route)), ...built.filter(isEntry)]

/** Something for every screen to ask the server about. */
const query =
  'id=1&procInsId=1&objectId=1&customerId=1&type=customer&dataType=customer&pageType=cluePool&isTransferPlan=1' +
  '&orvane_appid=1&appid=1&code=1&fileName=a.txt&onlinePath=/api/system/files/preview/accessory/1'

/**
 * The order counts, because the test takes the three results apart by position. The last reply has
 * the code of a success but no data, which a screen can stumble over although it copes with a
 * refusal.
 */
const lines = {
  lost: { drop: 'request' },
  refusing: { reply: { code: 500, msg: '系统繁忙' } },
  empty: { reply: { code: 200, success: 0, msg: '' } },
}

/** Opens one screen after the other on a line that breaks once the app has started; answers what went wrong. */
async function openAll(line: object): Promise<string[]> {
  const { page, open, top, server } = await visit({ phone: '13800000001' })
  const troubles: string[] = []
  let current = ''
  // Reads current at the moment of the trouble, so the loop has to assign this outer variable and
  // not one of its own.
  const note = (trouble: unknown) => troubles.push(`${current}: ${trouble}`)
  page.on('pageerror', note)
  // Failed requests are logged to the console by the browser itself, and here they are intended;
  // so just the warnings of Vue count.
  page.on('console', message => message.text().startsWith('[Vue warn]') && note(message.text()))

  await open('/crm/pages/crmPage/crmPage')
  await top('.module-tile').first().waitFor()
  const token = await page.evaluate(() => localStorage.getItem('mobile_token')!)
  // Comes after the first tile is there and the token has been read: the app has to start on a
  // working line. The huge count keeps the line broken for the whole walk.
  await server('disturb', { path: '/*', times: 1e9, ...line })

  /** As a link does, for somebody who is signed in. */
  const follow = (address: string) =>
    page.evaluate(
      ([address, token]) => {
        // Put back before each address, since the screen before may have dropped or replaced it.
        // Changing the hash alone does not load the page again.
        localStorage.setItem('mobile_token', token!)
        location.hash = address!
        // by the next picture the app has heard of it
        return new Promise(requestAnimationFrame)
      },
      [address, token],
    )

  for (current of entriesLast) {
    await follow(`/${current}?${query}`)
    await top('.screen__scroller > *').first().waitFor({ state: 'attached' })
    const mask = page.locator('.notice__spinner')
    // A mask that outlasts the wait is noted and not thrown, so the remaining screens still get
    // their turn.
    await mask.waitFor({ state: 'detached' }).catch(() => note('the mask stays'))
    // closes what lies over the tabs
    if (!isEntry(current)) await follow('/pages/toDeal/index')
  }
  return troubles
}

it('opens nothing by an address but screens', () => {
  const routes = screens.map(({ route }) => route)
  // Works in one direction: a file without a route is reported, a route without a file is not.
  expect(built.filter(route => !routes.includes(route))).toEqual([])
})

it(
  'opens every screen on a bad line, with no error and no mask that stays',
  async () => {
    const [lost, refusing, empty] = await Promise.all(Object.values(lines).map(openAll))
    // Compared as one object, so a failure shows the troubles of all three lines together.
    expect({ lost, refusing, empty }).toEqual({ lost: [], refusing: [], empty: [] })
    // each screen has its own time
  },
  Infinity,
)

it('has nothing to show of a record that the address does not name, and leads back', async () => {
  const { open, top, page, requests } = await visit(MANAGER)
  await open('/crm/pages/customerDetail/customerDetail')
  await top('.state-note').getByText('没有可显示的内容').waitFor()
  // Asked after the note has appeared; before that, an empty list could merely mean that the
  // screen had not got so far.
  expect(await requests('/crm/customer/*')).toEqual([])
  await top('.state-note button').tap()
  await page.getByText('数据统计').waitFor()
})

it('keeps the place of a picture until it has come, and shows the initial of a person whose is lost', async () => {
  const { open, top, hold } = await visit(MANAGER)
  const pictures = await hold('/system/files/*', { http: 500, times: 100 })
  await open('/qwAssistant/pages/goodFriend/goodFriend')
  const avatar = top('.name-avatar').first()
  await avatar.locator('img.picture-to-come').waitFor()
  // Lets the held requests go on to their status 500. An image has no inner text, so any text
  // found afterwards is what took its place.
  await pictures.release()
  await expect.poll(() => avatar.innerText()).not.toBe('')
})

it('says that a contact may have been stored when the answer is lost, and it was', async () => {
  const app = await visit(MANAGER)
  const on = onForm(app)
  await app.open('/crm/pages/newContact/newContact?customerId=1&customerName=青屿')
  await on.input('姓名').fill('沈一诺')
  await on.input('手机').fill('13900001234')
  // the browser itself sends again over each other connection that stands
  await app.server('disturb', { path: '/crm/contacts/batch', drop: 'reply', times: 20 })
  await on.button('提交').tap()
  await app.page.getByText('内容可能已经提交').waitFor()
  await app.page.getByText('我知道了').tap()
  expect(await on.input('姓名').inputValue()).toBe('沈一诺')

  // Cancels the question again, which leaves the form open for the next attempt.
  const mayLeave = async (question: string) => {
    await app.page.goBack()
    await app.page.getByText(question).waitFor()
    await app.page.getByRole('button', { name: '取消' }).tap()
  }
  await mayLeave('内容可能已经提交，确定退出吗？')
  // The same name once more: writing in the field is enough to turn the question back into the one
  // about unsaved content.
  await on.input('姓名').fill('沈一诺')
  await mayLeave('内容尚未保存，确定退出吗？')
  const [newest] = await on.records<{ name: string }>('/crm/contacts/page')
  expect(newest!.name).toBe('沈一诺')
})

it('edits what was saved last, also before the screen has read it again', async () => {
  const app = await visit(MANAGER)
  const { ask } = onForm(app)
  const { act, title } = onDetail(app)
  const { records } = await ask<{ records: { id: string }[] }>('post', '/ticket/ticketSon/myCreatePage', {})
  const { id } = records[0]!
  const dialog = app.page.getByRole('dialog', { name: '修改子工单' })
  const save = () => dialog.getByRole('button', { name: '确定' }).tap()

  await app.open(`/tallwick/pages/childTicketDetail/childTicketDetail?id=${id}`)
  await title().waitFor()
  await act('编辑')
  await dialog.getByRole('textbox', { name: /工单标题/ }).fill('更换压力传感器')
  // Set up after the screen has loaded, so that it catches the reading that follows the save and
  // not the first one.
  const reading = await app.hold(`/ticket/ticketSon/${id}`)
  await save()
  await app.says('修改成功')
  await dialog.waitFor({ state: 'detached' })
  await act('编辑')
  // The late answer arrives while the dialog is open again, and must not put the old title back.
  await reading.release()
  expect(await dialog.getByRole('textbox', { name: /工单标题/ }).inputValue()).toBe('更换压力传感器')
  expect(app.problems).toEqual([])
})
