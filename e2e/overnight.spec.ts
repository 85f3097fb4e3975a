/*
 * Covers an app that stays open while the world around it changes, either by a new day or by files
 * that are gone from the server. The first test fakes the clock just before a midnight and follows
 * the marked calendar day and a relative date filter across it. The second makes the assets fail
 * to load and expects an offer to reopen that leads back to the same screen.
 */
import { expect, it } from 'vitest'
import { visit } from './app'

const LIST = '/crm/pages/crmList/contacts'

it('moves on to the next day at midnight, also where that day was an hour shorter', async () => {
  const app = await visit({ phone: '13800000001', company: '青屿自动化', timezoneId: 'Europe/Berlin' })
  const { page } = app
  const asked = async (path: string) => JSON.parse((await app.requests(path)).at(-1)!.body)
  const markedDay = () => app.top('.calendar__pages > :not([inert]) .is-today')
  const button = (name: string) => page.getByRole('button', { name, exact: true })

  // In Berlin the clocks go forward on this date, so the day has only 23 hours. Taking 24 hours
  // off the next midnight gives 23:00 on the 28th, so "yesterday" must be found by the calendar
  // and not by milliseconds.
  await page.clock.install({ time: '2026-03-29T23:50:00+02:00' })
  await app.open('/pages/toDeal/index')
  await expect.poll(() => markedDay().getAttribute('aria-label')).toBe('2026-03-29')
  // Changing only the hash keeps the running app and the calendar screen in its history, which the
  // step back further down returns to.
  await page.evaluate(to => (location.hash = to), LIST)
  await app.top('.filter-button').tap()
  await button('昨天').first().tap()
  await button('确定').tap()
  await expect
    .poll(() => asked('/crm/contacts/page'))
    .toMatchObject({ beginTime: '2026-03-28 00:00:00', endTime: '2026-03-28 23:59:59' })

  // Ten minutes from 23:50 lands exactly on midnight. The filter chosen earlier must then ask for
  // the 29th without being touched again.
  await page.clock.fastForward('10:00')
  const yesterday = { beginTime: '2026-03-29 00:00:00', endTime: '2026-03-29 23:59:59' }
  await expect.poll(() => asked('/crm/contacts/page')).toMatchObject(yesterday)
  await app.top('.filter-button').tap()
  await page.getByText('2026-03-29').first().waitFor()

  await page.goBack()
  await expect.poll(() => markedDay().getAttribute('aria-label')).toBe('2026-03-30')
  expect(await markedDay().getAttribute('aria-pressed')).toBe('true')
  await expect
    .poll(() => asked('/system/schedule/myList'))
    .toMatchObject({ startTime: '2026-03-30 00:00:00' })
  expect(app.problems).toEqual([])
})

it('asks to be opened again where a new build has taken the place of its files', async () => {
  const app = await visit({ phone: '13800000001' })
  const { page } = app
  const question = page.getByRole('dialog').filter({ hasText: '应用可能已更新' })
  const cases: [screen: string, control: string][] = [
    ['/pages/filePreviewPage/filePreviewPage?id=1700000000000000028&fileName=图纸.zip', '下载'],
    ['/pages/login/login', '登录'],
  ]
  for (const [screen, control] of cases) {
    const button = page.getByRole('button', { name: control, exact: true })
    await app.open(screen)
    await button.waitFor()
    for (const field of await app.top('input:not([type=checkbox])').all()) await field.fill('13800000001')
    await page.route(/\/assets\//, route => route.fulfill({ status: 404 }))
    await page.route(new URL(page.url()).origin + '/', route => route.fulfill({ body: 'another start' }))
    await button.tap()
    await question.waitFor()
    // The false answers have to go before the reopening, or the fresh start would be given them
    // too.
    await page.unrouteAll()
    await question.getByRole('button', { name: '重新打开' }).tap()
    await button.waitFor()
  }
})
