/*
 * Follows a location through the app: found by the phone, chosen on a map, written into a form or
 * a visit, and sent with it. The first group runs the real screens and changes permissions,
 * position, clock and server replies between steps to see which place wins. The second group draws
 * the map widget alone, with a small substitute for the Baidu script, and checks where its markers
 * stand. It ends with the separate map page, which takes its content from its address.
 */
import type { Page } from 'playwright-core'
import { beforeEach, describe, expect, inject, it } from 'vitest'
import { chooseFiles, newPhone, visit, type Visit } from './app'
import { swipe } from './browser'
import { onForm } from './form'

const FORM = '/crm/pages/newContact/newContact'
const PICKER = '/pages/visiting/locationAcquisition'
/**
 * Given to the picker through its address in one of the tests below, and expected unchanged in the
 * sign-in that follows.
 */
const COMPANY = { latitude: 30.208, longitude: 120.212 }

describe('a place', () => {
  let app: Visit

  // The returned check runs after each test and fails it for any problem the app has recorded. A
  // test that provokes an error has to empty that list itself.
  beforeEach(async () => {
    app = await visit({ phone: '13800000001' })
    return () => expect(app.problems).toEqual([])
  })

  const button = (name: string | RegExp) => app.top('.screen__scroller').getByRole('button', { name })
  const site = () => app.top('.location-field')
  const address = () => app.top('.screen__scroller').getByRole('textbox', { name: '详细地址' })
  const found = (name: string) => app.top('.point-picker li').filter({ hasText: name })

  interface Value {
    systemField: string
    defineFormContent: unknown
  }
  interface FormReply {
    defineFormList: object[]
    formStyle: { content: string }
  }

  /** A form with the address of a customer, and the site of an opportunity. */
  async function openForm() {
    await app.open('/pages/file/fileList')
    const headers = { Authorization: await app.page.evaluate(() => localStorage.getItem('mobile_token')!) }
    const ask = async (type: string): Promise<FormReply> =>
      (await (await app.page.request.get(`${inject('appUrl')}api/crm/${type}/form`, { headers })).json()).data
    const forms = [await ask('customer'), await ask('opportunity')]
    const data = {
      defineFormList: forms.flatMap(form => form.defineFormList),
      formStyle: { content: JSON.stringify(forms.flatMap(form => JSON.parse(form.formStyle.content))) },
    }
    await app.server('disturb', { path: '/crm/contacts/form', reply: { code: 200, success: 0, data } })
    await app.open(FORM)
  }

  it('fills an address, and no other field that waits for a place', async () => {
    await openForm()
    await site().getByText('江陵路 1760 号青屿自动化').waitFor()

    await button('在地图上选择').tap()
    await found('青屿自动化').getByRole('button', { pressed: true }).waitFor()
    // Dragging the map moves its centre, and the place nearest to the new centre becomes the
    // chosen one without a tap on the list.
    await swipe(app.page, [200, 250], [120, 150])
    await found('江陵路地铁站').getByRole('button', { pressed: true }).waitFor()
    const search = app.top('.screen__scroller').getByPlaceholder('搜索地点')
    await search.fill('智造园')
    await search.press('Enter')
    await found('钱塘智造园').getByRole('button', { pressed: true }).waitFor()
    await button('确定').tap()
    await expect.poll(() => address().inputValue()).toBe('文渊北路 88 号钱塘智造园')
    // Confirming fills the region as well as the street address. The site field keeps the place it
    // was given when the form opened.
    await button(/^国家.*中国\/浙江省\/杭州市\/钱塘区\/城东街道/).waitFor()
    await site().getByText('江陵路 1760 号青屿自动化').waitFor()

    // A house number typed by hand has to survive a visit to the map that ends by going back and
    // not by confirming.
    await address().fill('3 号楼')
    await button('在地图上选择').tap()
    await found('钱塘智造园').waitFor()
    await app.page.goBack()
    expect(await address().inputValue()).toBe('3 号楼')
  })

  it('is located again with a tap, where it may not be chosen', async () => {
    await app.page.context().clearPermissions()
    // With this setting a tap on the site field locates the user again and does not open the map.
    // That is why the address of the screen is checked after the last tap.
    const reply = { code: 200, success: 0, data: { isLocScope: 0 } }
    await app.server('disturb', { path: '/system/company/scheduleDetail', reply })
    await openForm()
    await site().getByText('拒绝授权位置信息').waitFor()
    await site().tap()
    await app.page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()

    // Permission returns only after the refusal has been shown and its dialog closed, so the next
    // tap has to try again and not rely on the earlier answer.
    await app.page.context().grantPermissions(['geolocation'])
    await site().tap()
    await site().getByText('江陵路 1760 号青屿自动化').waitFor()
    await site().tap()
    expect(app.page.url()).toContain(FORM)
    await button(/^项目现场 .*江陵路 1760 号青屿自动化/).waitFor()
  })

  it('stays empty on a stored record, and on a new one that nobody could locate', async () => {
    const on = onForm(app)
    const screen = '/crm/pages/createCustomer/createOpportunity'
    // Gives the site field of each deal sent with this method. Both cases below expect one deal
    // with an empty text for it.
    const sitesSent = async (method: string) => {
      const deals = await on.sent<{ opportunityDetailList: Value[] }>(method, '/crm/opportunity')
      return deals.map(deal => deal.opportunityDetailList.find(({ systemField }) => systemField === 'site'))
    }
    const [deal] = await on.records<Record<string, string>>('/crm/opportunity/page')
    await app.open(`${screen}?id=${deal!.id}`)
    // A stored record without a site must not be given the place where somebody happens to edit
    // it, so the field only invites a tap.
    await site().getByText('点击获取位置').waitFor()
    await on.button('提交').tap()
    await app.says('提交成功')
    expect(await sitesSent('PUT')).toMatchObject([{ defineFormContent: '' }])

    await app.page.context().clearPermissions()
    const { customerId = '', customerName = '' } = deal!
    await app.open(`${screen}?${new URLSearchParams({ customerId, customerName })}`)
    await site().getByText('拒绝授权位置信息').waitFor()
    await on.field('销售流程').tap()
    await on.sheet().locator('.choice-row').first().tap()
    await on.input('商机名称').fill('二期扩产')
    await on.input('预算金额').fill('500000')
    await on.button('提交').tap()
    await app.says('提交成功')
    expect(await sitesSent('POST')).toMatchObject([{ defineFormContent: '' }])
  })

  it('is waited for by a save that comes while the user is being located', async () => {
    const on = onForm(app)
    const [deal] = await on.records<Record<string, string>>('/crm/opportunity/page')
    const { customerId = '', customerName = '' } = deal!
    // Holds back the address look-up, which keeps the field in its searching state for as long as
    // the test needs.
    const position = await app.hold('/system/common/getAddress')
    await app.open(
      `/crm/pages/createCustomer/createOpportunity?${new URLSearchParams({ customerId, customerName })}`,
    )
    await site().getByText('正在获取位置…').waitFor()
    await on.field('销售流程').tap()
    await on.sheet().locator('.choice-row').first().tap()
    await on.input('商机名称').fill('二期扩产')
    await on.input('预算金额').fill('500000')
    await on.button('提交').tap()
    await position.asked()
    // The form has been submitted by now, but no deal may leave before the place is known. Once
    // the look-up is released, the same submit finishes without another tap.
    expect(await on.sent('POST', '/crm/opportunity')).toEqual([])
    await position.release()
    await app.says('提交成功')
    const [sent] = await on.sent<{ opportunityDetailList: Value[] }>('POST', '/crm/opportunity')
    const place = sent!.opportunityDetailList.find(({ systemField }) => systemField === 'site')
    expect(place!.defineFormContent).toContain('江陵路 1760 号青屿自动化')
  })

  it('of a visit stays as it was for a photo, until the text was edited and left', async () => {
    const lookUps = () => app.requests('/system/common/getAddress')
    await app.page.clock.install()
    await app.open('/pages/visiting/visiting?type=review&taskId=1&procInsId=2')
    await app.top('.sign-form').getByText('江陵路').waitFor()
    // Counted once the first address is on screen, so the look-up made on opening is not mistaken
    // for a later one.
    const before = (await lookUps()).length
    await chooseFiles(button('拍照'), { '门口.png': Buffer.alloc(9) })
    await app.says('上传成功')
    await button('拍照').blur()
    // Five minutes pass after the photo without a new look-up. Another five pass after the text
    // was edited and left, and exactly one is added. The total at the end covers both waits.
    await app.page.clock.runFor(300_000)
    await app.top('textarea').fill('到了')
    await app.top('textarea').blur()
    await app.page.context().setGeolocation({ latitude: 31.55, longitude: 120.55 })
    await app.page.clock.runFor(300_000)
    // Only the beginning of the latitude is compared, which is enough to tell the new position
    // from the one before.
    const isFound = async () => JSON.stringify((await lookUps()).at(-1)).includes('=31.5')
    await expect.poll(isFound).toBe(true)
    expect(await lookUps()).toHaveLength(before + 1)
  })

  it('of a visit is looked up again by a tap, where its address was lost', async () => {
    // The failure hits the first look-up only, so the tap on retry gets a proper answer.
    await app.server('disturb', { path: '/system/common/getAddress', http: 502 })
    await app.open('/pages/visiting/visiting?type=review&taskId=1&procInsId=2')
    await app.top('.sign-form__place').getByText('重试').tap()
    await app.top('.sign-form__place').getByText('江陵路').waitFor()
    app.problems.splice(0)
  })

  const VISIT = '/pages/visiting/visiting?type=schedule&id=1'

  it.each([
    ['a form', '/crm/pages/createCustomer/createOpportunity', '.location-field'],
    ['a visit', VISIT, '.sign-form__place'],
  ])('can be moved by whoever taps before the company has said so: %s', async (_case, address, place) => {
    // Holds back the company's setting and finally answers it with an error. The first tap comes
    // while the setting is unknown, and the second after the answer was lost. That one must still
    // lead to the map.
    const late = await app.hold('/system/company/scheduleDetail', { http: 502 })
    await app.open(address)
    await app.top(place).getByText('江陵路').waitFor()
    await app.top(place).tap()
    await late.release()
    // its answer was lost
    await app.top(place).tap()
    await expect.poll(() => app.page.url()).toContain(PICKER)
    app.problems.splice(0)
  })

  // The table is built before any phone exists, so each way of waking the app is a function that
  // looks up the current one when it is called.
  it.each([
    ['the phone had put the tab away', () => app.page.reload()],
    ['the app went on', () => app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))],
  ])('of a visit is that of the next day, where the map was open over night: %s', async (_case, wake) => {
    await app.page.clock.install()
    await app.open('/pages/toDeal/index')
    // Changing the hash puts the visit on top of the calendar screen within the same running app.
    await app.page.evaluate(visit => (location.hash = visit), VISIT)
    await app.top('.sign-form__place .van-icon').waitFor()
    await app.top('.sign-form__place').tap()
    await found('青屿自动化').getByRole('button', { pressed: true }).waitFor()

    // Moves the date on by 24 hours without firing the timers in between, as when a phone sleeps.
    // The position changes too, so yesterday's place and today's can be told apart in what is
    // sent.
    await app.page.clock.setSystemTime(Date.now() + 86_400_000)
    await app.page.context().setGeolocation({ latitude: 31.55, longitude: 120.55 })
    await wake()
    // The place confirmed here was chosen the day before. The visit must show and send the new
    // position instead, with a latitude beginning 31.5.
    await button('确定').tap()
    await app.top('textarea').fill('到了')
    await app.top('.sign-form__place').getByText('临平物流港').waitFor()
    await button('确认签到').tap()
    const sent = async () => (await app.requests('/system/schedule/signIn')).map(({ body }) => body)
    await expect.poll(sent).toEqual([expect.stringMatching(/"lat":31\.5/)])
  })

  it('goes to a new visit when no screen waits for it', async () => {
    // Opened straight from its address, the picker has no field to return to. It starts a new
    // visit and hands the place over, and the sign-in must carry the same coordinates and the
    // address text.
    await app.open(`${PICKER}?data=${JSON.stringify({ ...COMPANY, name: '位置', address: '江陵路' })}`)
    await found('青屿自动化').waitFor()
    await button('返回').tap()
    await expect.poll(() => app.page.url()).toContain('/pages/visiting/visiting?locationData=cache')
    await app.top('textarea').fill('到了')
    await button('确认签到').tap()
    const sent = async () =>
      (await app.requests('/system/schedule/signIn')).map(({ body }) => JSON.parse(body))
    const { latitude: lat, longitude: lng } = COMPANY
    await expect.poll(sent).toMatchObject([{ lat, lng, signInLoc: '江陵路' }])
  })
})

/**
 * These belong to the widget page. The last one is filled by the substitute map set up below.
 */
declare const shown: { widget: string; props: object }
declare const events: [name: string, payload: unknown][]
declare const ground: { lng: number; lat: number }[]

describe('a map', () => {
  let page: Page

  beforeEach(async () => {
    page = await (await newPhone()).newPage()
    // Runs before the page's own scripts, so the widget finds this class in place of the real
    // Baidu map. It draws nothing and only records each centre it is given.
    await page.addInitScript(() => {
      const centres: unknown[] = []
      class Point {
        constructor(
          readonly lng: number,
          readonly lat: number,
        ) {}
      }
      class Map {
        centerAndZoom = (centre: Point) => centres.push(centre)
      }
      Object.assign(window, { BMap: { Map, Point }, ground: centres })
    })
    await page.goto(`${inject('shellUrl')}widgets.html`)
  })

  // Both points share a longitude and lie 0.0027 degrees of latitude apart, about 392 metres in
  // Mercator units at this latitude. At zoom 16 a pixel is about 2.39 such units on a common web
  // map, giving 164 pixels, and 4 on Baidu's, giving 98.
  const [here, there] = [
    { latitude: 39.915, longitude: 116.404 },
    { latitude: 39.9177, longitude: 116.404 },
  ]

  it.each([
    ['amap', 164, []],
    // this ground has a datum of its own
    ['baidu', 98, [{ lng: expect.closeTo(116.41037, 4), lat: expect.closeTo(39.92134, 4) }]],
  ])('has its markers where they belong: %s', async (mapType, north, centres) => {
    const markers = [
      { id: 1, title: 'here', ...here, callout: { content: '<b>南门</b>' } },
      { id: 2, title: 'there', ...there },
    ]
    await page.evaluate(props => Object.assign(shown, { widget: 'DynamicMap', props }), {
      ...here,
      ...{ mapType, markers, scale: 16, baiduAk: 'key', showLocation: false, style: 'height: 400px' },
    })
    // A marker points at its place with the middle of its lower edge, so that is the point
    // measured and not the centre of its box.
    const foot = async (name: string) => {
      const { x, y, width, height } = (await page.getByRole('button', { name, exact: true }).boundingBox())!
      return { x: x + width / 2, y: y + height }
    }
    const distance = async () => Math.round((await foot('here')).y - (await foot('there')).y)
    await expect.poll(distance).toBe(north)
    // The first marker is also the centre of the map, so it stands at half of the 375 pixel width.
    // The height is allowed to be off by less than half a pixel.
    expect(await foot('here')).toEqual({ x: 187.5, y: expect.closeTo(244, 0) })
    expect(await page.evaluate(() => ground)).toEqual(centres)

    await page.getByRole('button', { name: 'here', exact: true }).tap()
    await page.getByText('南门').tap()
    // Only the last two events count, as the widget may have sent others while it was being drawn.
    expect((await page.evaluate(() => events)).slice(-2)).toEqual([
      ['markertap', { detail: { markerId: 1 } }],
      ['callouttap', expect.objectContaining({ id: 1 })],
    ])
  })

  it('is a page of its own, in which nothing from its address runs', async () => {
    const content = '<b>青屿</b><img src="x" onerror="hacked()"><a href="javascript:hacked()">详情</a>'
    // The zoom is deliberately not a number, and the page must still draw its marker. From the
    // callout only the bold text and a link without an address remain.
    const query = { marker: JSON.stringify([{ ...here, callout: { content } }]), zoom: 'abc' }
    const own = await page.context().newPage()
    await own.goto(`${inject('appUrl')}mobile/static/html/map/map?${new URLSearchParams(query)}`)
    await own.getByRole('button').tap()
    expect(await own.locator('.bubble').innerHTML()).toBe('<b>青屿</b><a>详情</a>')
  })
})
