/*
 * Exercises forms whose fields the server defines, chiefly those of contacts and contracts: entry,
 * rules between fields, refused saves, keyboard use and layout. Fields are sought on the top
 * screen, buttons and options on the whole page, because these also stand in panels. Tests compare
 * what the screen shows with the bodies that were sent, while `ask` reads the server's own state
 * beside the page. The hook gives each test a new `app` and fails it if problems are left at the
 * end.
 */
import { beforeEach, describe, expect, inject, it } from 'vitest'
import { visit, type SeenRequest, type Visit } from './app'
import { swipe } from './browser'

const MANAGER = '13800000001'
const LIST = '/crm/pages/crmList/contacts'
const FORM = '/crm/pages/newContact/newContact'

interface Page {
  records: { id: string; name: string }[]
}
interface Value {
  systemField: string
  defineFormContent: unknown
}

let app: Visit
beforeEach(async () => {
  app = await visit({ phone: MANAGER })
  return () => expect(app.problems).toEqual([])
})

const screen = () => app.top('.screen__scroller')
const input = (name: string) => screen().getByRole('textbox', { name: new RegExp(`^${name}`) })
const field = (name: string) => screen().getByRole('button', { name: new RegExp(`^${name}`) })
/**
 * Looks for the text inside a radio or checkbox, so the same words in a label elsewhere are not
 * tapped.
 */
const option = (name: string) =>
  app.page.locator(`[role=radio], [role=checkbox]`).getByText(name, { exact: true })
const button = (name: string) => app.page.getByRole('button', { name, exact: true })
const sheet = () => app.page.getByRole('dialog')
const route = () => new URL(app.page.url()).hash.split('?')[0]

/** Asks the server as the app would. */
async function ask<Data>(path: string, body?: object): Promise<Data> {
  // Any body makes it a POST, even an empty object, which is how the paged lists are asked. Each
  // call signs in for a token of its own.
  const reply = await app.page.request.fetch(`${inject('appUrl')}api${path}`, {
    method: body ? 'POST' : 'GET',
    headers: { Authorization: await app.server<string>('signIn', { phone: MANAGER }) },
    data: body,
  })
  return (await reply.json()).data
}

/** The values that were sent, by their roles. */
const sent = ({ body }: SeenRequest) => {
  // A batch sends a list and an edit a single contact; wrapped and flattened, `[c]` and `c` both
  // yield `c`. Further contacts of a batch are ignored.
  const contact = [JSON.parse(body)].flat()[0]
  return Object.fromEntries(
    (contact.contactsDetailList as Value[]).map(value => [value.systemField, value.defineFormContent]),
  )
}

describe('a contact', () => {
  it('is created for a customer, read back and edited', async () => {
    await app.open(LIST)
    await button('新建').tap()
    await field('所属客户').tap()
    await sheet().getByRole('button').filter({ hasText: '有限公司' }).first().tap()
    // The blanks around the name must not be sent.
    await input('姓名').fill(' 沈一诺 ')
    await input('手机').fill('13900001234')
    await field('兴趣').tap()
    await option('徒步').tap()
    await option('茶').tap()
    // Going back closes the panel and keeps both ticks, as the saved 徒步,茶 shows further down.
    await app.page.goBack()
    await field('籍贯').tap()
    // Only 天津 is tapped; the country and the district settle by themselves. The field shows three
    // names, the request carries their three ids as one JSON string.
    await sheet().getByText('天津').tap()
    await button('确定').tap()
    await expect.poll(() => field('籍贯').textContent()).toBe('中国 天津 和平')

    await button('提交').dblclick()
    await app.says('提交成功')
    await expect.poll(route).toBe(`#${LIST}`)
    await screen().getByText('沈一诺').waitFor()
    const saves = await app.requests('/crm/contacts/batch')
    // The double tap may have sent one batch only.
    expect(saves).toHaveLength(1)
    expect(sent(saves[0]!)).toMatchObject({ name: '沈一诺', region: '[1000000,1100001,1110001]' })

    // Takes the first record of the list for the new contact; the name read back below confirms
    // it.
    const { records } = await ask<Page>('/crm/contacts/page?current=1&size=1', {})
    await app.open(`${FORM}?id=${records[0]!.id}`)
    await expect.poll(() => input('姓名').inputValue()).toBe('沈一诺')
    expect(await field('兴趣').textContent()).toBe('徒步,茶')
    await expect.poll(() => field('籍贯').textContent()).toBe('中国 天津 和平')
    await input('职务').fill('设备经理')
    await button('提交').tap()
    await app.says('提交成功')
    const change = (await app.requests('/crm/contacts')).find(({ method }) => method === 'PUT')!
    expect(sent(change)).toMatchObject({ name: '沈一诺', position: '设备经理' })
  })

  it('keeps what was typed when the save is refused, or gets no answer', async () => {
    const { records } = await ask<Page>('/crm/customer/page?current=1&size=1', {})
    const [{ id = '', name = '' } = {}] = records
    // Encodes the Chinese name, and any `&` in it, for the address.
    const query = new URLSearchParams({ customerId: id, customerName: name })
    await app.open(`${FORM}?${query}`)
    // A customer that comes with the address cannot be exchanged on the form.
    expect(await field('所属客户').isDisabled()).toBe(true)
    await button('提交').tap()
    await app.says('[姓名]不能为空')
    await input('姓名').fill('沈一诺')
    // The missing name was reported before the phone was even filled in; now that the name is
    // there, the malformed phone is what stops the save.
    await input('手机').fill('139')
    await button('提交').tap()
    await app.says('[手机]格式不正确')

    await input('手机').fill('13900001234')
    // The refusal has to be set before the tap, and it is spent by it: the last save of this test
    // gets through to the same path.
    await app.server('disturb', { path: '/crm/contacts/batch', reply: { code: 10702, msg: '手机已存在' } })
    await button('提交').tap()
    await app.says('手机已存在')
    // The focus is on the button again after the refusal, so someone working by keys can retry at
    // once.
    expect(await button('提交').evaluate(element => element === document.activeElement)).toBe(true)
    // No answer is a different case from a refusal: the server may have stored the contact, which
    // is why a notice has to be confirmed before the next attempt.
    await app.page.route('**/contacts/batch', request => request.abort(), { times: 1 })
    await button('提交').tap()
    await app.page.getByText('内容可能已经提交').waitFor()
    await app.page.getByText('我知道了').tap()
    expect(await input('手机').inputValue()).toBe('13900001234')
    await button('提交').tap()
    await app.says('提交成功')
    // Emptied in place, because the cleanup compares this very array.
    app.problems.splice(0)
  })
})

it('follows the rules of the form', async () => {
  await app.open(FORM)
  await input('姓名').waitFor()
  // `count` does not wait, so the rule must already hold once the field 姓名 is there.
  expect(await input('决策影响').count()).toBe(0)
  await option('决策人').tap()
  await input('决策影响').fill('最后拍板')
  // One choice works on two fields: 决策影响 goes away and the mail becomes required, which is read
  // from its accessible name.
  await option('采购').tap()
  expect(await input('决策影响').count()).toBe(0)
  await input('邮箱必填').waitFor()
  await option('决策人').tap()
  // A field that a rule had hidden returns with what was typed in it.
  expect(await input('决策影响').inputValue()).toBe('最后拍板')

  // The times on offer depend on the preferred way of contact: none before it is chosen, three for
  // 微信, two for 电话.
  const offered = () =>
    screen().getByRole('radiogroup', { name: '方便时间' }).getByRole('radio').allTextContents()
  expect(await offered()).toEqual([])
  await field('首选联系方式').tap()
  await option('微信').tap()
  expect(await offered()).toEqual(['上午', '下午', '晚上'])
  await option('晚上').tap()
  await field('首选联系方式').tap()
  await option('电话').tap()
  expect(await offered()).toEqual(['上午', '下午'])
  // 晚上 was chosen and is no longer offered, so its choice must be dropped as well; 决策人 remains the
  // only one.
  expect(await screen().getByRole('radio', { checked: true }).allTextContents()).toEqual(['决策人'])
})

it.each([
  '/crm/pages/newContact/newContact',
  '/crm/pages/newContract/newContract',
  '/crm/pages/newApprovalForm/newApprovalForm',
  '/pages/schedule/form',
  '/qwAssistant/pages/goodFriend/editBasicInformation',
])('tells why it does not open once a colleague has deleted what it would edit: %s', async address => {
  // The id must be one that the server has no record for, in each of the five forms.
  await app.open(`${address}?id=7`)
  await app.top('.edit-frame__form').getByText('不存在或已被删除').waitFor()
  expect(await button('提交').isDisabled()).toBe(true)
})

it('closes an open sheet before it leaves the screen', async () => {
  await app.open(LIST)
  await button('新建').tap()
  await field('生日').tap()
  await sheet().getByText('12月').waitFor()
  await app.page.goBack()
  // Waits for the sheet to be gone before the route is read, since that check does not poll. An
  // open sheet takes a step of the history for itself: the first way back closes it, the second
  // leaves the form.
  await sheet().waitFor({ state: 'detached' })
  expect(route()).toBe(`#${FORM}`)
  await app.page.goBack()
  await expect.poll(route).toBe(`#${LIST}`)
})

describe('any form that the server defines', () => {
  it('finds a company in the registry, and walks down an address', async () => {
    await app.open('/crm/pages/createCustomer/createCustomer')
    await input('客户名称').fill('青屿')
    await button('查询工商信息').tap()
    await button('宁波青屿食品有限公司').tap()
    await screen().getByText('信用代码：').waitFor()
    // The cursor goes behind the last character and the text is typed by key, as a person would
    // extend the name. One more character makes it another company, so the registry's details must
    // disappear.
    await input('客户名称').press('End')
    await input('客户名称').pressSequentially('厂')
    expect(await screen().getByText('信用代码：').count()).toBe(0)

    await field('国家').tap()
    // Each tap opens the next level, so the order from country down to street is fixed.
    for (const name of ['中国', '浙江省', '杭州市', '滨江区', '新桥街道'])
      await sheet().getByRole('listitem').getByRole('button', { name }).tap()
    expect(await field('国家').textContent()).toBe('中国/浙江省/杭州市/滨江区/新桥街道')
    await input('详细地址').fill('江陵路')
    // Moving on to another field is what starts the lookup of the address, and it may run once
    // only.
    await input('公司网站').focus()
    await expect.poll(async () => (await app.requests('/system/common/placeText')).length).toBe(1)
  })

  it('turns the wheels of a date by keys alone', async () => {
    await app.open('/crm/pages/newContract/newContract')
    const start = screen().getByRole('group', { name: '交付周期' }).getByRole('button').first()
    await start.press('Enter')
    const wheels = sheet().getByRole('spinbutton')
    // Reads the number at the head of each wheel's spoken value, so a year with 年 behind it
    // becomes a plain number. `parseFloat` ignores the index that `map` passes along.
    const told = async () =>
      (await wheels.evaluateAll(all => all.map(wheel => wheel.ariaValueText!))).map(parseFloat)
    await wheels.first().focus()
    expect(await wheels.evaluateAll(all => all.map(wheel => wheel.ariaLabel))).toEqual(['年', '月', '日'])
    const [year = 0, month, day = 0] = await told()
    // Stays inside every month: day 15 becomes 14, and day 1 becomes 2.
    const otherDay = day > 1 ? day - 1 : 2
    // the day first: next year may lack it
    const keys = ['Tab', 'Tab', day > 1 ? 'ArrowUp' : 'ArrowDown', 'Shift+Tab', 'Shift+Tab', 'ArrowDown']
    for (const key of keys) await app.page.keyboard.press(key)
    expect(await told()).toEqual([year + 1, month, otherDay])
    await button('确定').press('Enter')
    // Compares numbers, not text, so a month written 03 equals the 3 told by its wheel.
    const chosen = async () => (await start.innerText()).split('-').map(Number)
    await expect.poll(chosen).toEqual([year + 1, month, otherDay])
  })

  it('takes a signature, and a range of dates that runs forwards', async () => {
    await app.open('/crm/pages/newContract/newContract')
    await button('点击签名').tap()
    await button('保存').tap()
    await app.says('请先签名!')
    // A single tap leaves enough ink to count as a signature.
    await app.page.locator('canvas').tap()
    await button('保存').tap()
    await screen().locator('.signature-widget img').waitFor()

    const ends = screen().getByRole('group', { name: '交付周期' }).getByRole('button')
    const [start, end] = [ends.first(), ends.last()]
    // The end is confirmed as its wheels stand, so a start in the next year must lie behind it.
    await end.tap()
    await button('确定').tap()
    await start.tap()
    const nextYear = new Date().getFullYear() + 1
    await sheet().getByText(`${nextYear}年`).tap()
    await button('确定').tap()
    await app.says('开始时间不能大于结束时间')
    // The refused start falls back to its prompt while the end keeps its date.
    expect(await start.textContent()).toBe('开始时间')
    expect(await end.textContent()).toMatch(/^\d{4}-\d\d-\d\d$/)
  })
})

it.each(['/crm/pages/createCustomer/createCustomer?pageType=customer', '/crm/pages/newContract/newContract'])(
  'keeps the fields of %s in their places while the rarer ones come',
  async address => {
    // The promise hands its resolver out at once, so `release` is the real one before any script
    // is asked for.
    let release = () => {}
    const released = new Promise<void>(resolve => (release = resolve))
    // Must be in place before the form opens. It holds back the scripts of the rarer fields, so
    // that the form first appears with shapes where they will stand.
    await app.page.route(/assets\/(AddressFields|\w+Widget)-.*\.js$/, async file => {
      await released
      await file.continue()
    })
    await app.open(address)
    const places = () =>
      screen()
        .locator('.form-row')
        .evaluateAll(rows => rows.map(row => [row.id, Math.round(row.getBoundingClientRect().top)] as const))
    const shapes = screen().locator('.shape')
    // Without a shape on the screen there would be nothing to wait for, and the comparison would
    // prove nothing.
    await screen().locator('.form-row .shape').first().waitFor()
    const before = await places()
    release()
    await expect.poll(() => shapes.count()).toBe(0)
    const after = new Map(await places())
    // Looks up the earlier rows by id. Rows that came later are no fault by themselves, but one
    // that vanished gives undefined and fails.
    expect(before.map(([id]) => [id, after.get(id)])).toEqual(before)
  },
)

// A line is start x, start y, end x, end y, as parts of the pad. Held upright, the picture is the
// pad turned by a quarter: its x is the pad's y, its y is one minus the pad's x. So 0.8 across and
// 0.2 to 0.6 down becomes 0.2 to 0.6 across at height 0.2, the same as the sideways line.
it.each([
  // whoever holds an upright phone sideways writes downwards
  { held: 'upright', size: [375, 812], line: [0.8, 0.2, 0.8, 0.6] },
  { held: 'sideways', size: [812, 375], line: [0.2, 0.2, 0.6, 0.2] },
] as const)('keeps a line as it was signed on a phone held $held, also once it is turned', async phone => {
  const [width, height] = phone.size
  await app.page.setViewportSize({ width, height })
  await app.open('/crm/pages/newContract/newContract')
  await button('点击签名').tap()
  const canvas = app.page.locator('canvas')
  // it has slid into its place
  await canvas.hover()
  // Measured after the hover, which waits until the canvas stands still; an earlier box would put
  // the swipe beside the pad.
  const pad = (await canvas.boundingBox())!
  const [fromX, fromY, toX, toY] = phone.line
  const at = (x: number, y: number): [number, number] => [pad.x + x * pad.width, pad.y + y * pad.height]
  await swipe(app.page, at(fromX, fromY), at(toX, toY))
  // Swapping the sides turns the phone after the line is drawn and before it is saved.
  await app.page.setViewportSize({ width: height, height: width })
  await button('保存').click()

  const picture = screen().locator('.signature-widget img:not(.picture-to-come)')
  const ink = await picture.evaluate((image: HTMLImageElement) => {
    const { naturalWidth: width, naturalHeight: height } = image
    const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!
    context.drawImage(image, 0, 0)
    const { data } = context.getImageData(0, 0, width, height)
    // The bounds start inside out, so the first inked pixel sets all four. A picture without ink
    // leaves 1, 0, 1, 0 and fails.
    let [left, right, top, bottom] = [1, 0, 1, 0]
    for (let pixel = 0; pixel < width * height; pixel++) {
      // The fourth byte of a pixel is its opacity; clear ones are background.
      if (!data[pixel * 4 + 3]) continue
      // In a picture of 200 by 100, pixel 4050 gives x = 50 / 200 = 0.25 and y = 20.25 / 100,
      // about 0.2. The fraction of a row is too small to matter.
      const [x, y] = [(pixel % width) / width, pixel / width / height]
      left = Math.min(left, x)
      right = Math.max(right, x)
      top = Math.min(top, y)
      bottom = Math.max(bottom, y)
    }
    // One decimal swallows the thickness of the line.
    return [left, right, top, bottom].map(part => Number(part.toFixed(1)))
  })
  expect(ink).toEqual([0.2, 0.6, 0.2, 0.2])
})

it('keeps the field in hand in sight: between title and buttons, and above the keyboard', async () => {
  await app.open(FORM)
  await input('姓名').focus()
  const hidden = await app.page.evaluate(async () => {
    const keyboard = 412
    // No real keyboard opens in the test. An own property hides the viewport's height, and the
    // event makes the page take note.
    Object.defineProperty(visualViewport, 'height', { value: innerHeight - keyboard })
    visualViewport!.dispatchEvent(new Event('resize'))

    const form = document.querySelector('.edit-frame')!
    // The loop below reverses this array in place. Its first spread is copied before that, and
    // afterwards only the length is read.
    const fields = [...form.querySelectorAll<HTMLElement>('input:not([type=file], :disabled)')]
    const hidden: string[] = []
    // as the keys of the keyboard lead, down and up again
    for (const field of [...fields, ...fields.reverse()]) {
      field.focus()
      // Lets a frame and one more task pass, so that scrolling set off by the focus is done before
      // anything is measured.
      await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))
      const { top, bottom } = field.getBoundingClientRect()
      const title = form.querySelector('header')!.getBoundingClientRect()
      const buttons = form.querySelector('footer')!.getBoundingClientRect()
      if (buttons.bottom > innerHeight - keyboard || top < title.bottom || bottom > buttons.top)
        hidden.push(field.closest('label, [id]')?.textContent ?? field.id)
    }
    // A form with few or no fields would pass without a check, so it is reported as a failure.
    return fields.length > 4 ? hidden : ['no form']
  })
  expect(hidden).toEqual([])
})
