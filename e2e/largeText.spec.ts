/** Texts half as large again, as a phone draws them for whoever asks it to. */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { visit, type Visit } from './app'

/** Enlarges what the styles say of texts, as the phone does: nothing else grows with them. */
const enlarge = (page: Page) =>
  page.evaluate(() => {
    const sizes = /^(font-size|line-height|--size.*|--van.*(font-size|line-height).*)$/
    const grow = (style: CSSStyleDeclaration) => {
      for (const name of [...style].filter(name => sizes.test(name))) {
        const [, pixels] = /^([\d.]+)px$/.exec(style.getPropertyValue(name).trim()) ?? []
        if (pixels) style.setProperty(name, `${Number(pixels) * 1.5}px`, style.getPropertyPriority(name))
      }
    }
    for (const { cssRules } of document.styleSheets)
      for (const rule of cssRules) if (rule instanceof CSSStyleRule) grow(rule.style)
    document.querySelectorAll<HTMLElement>('[style]').forEach(({ style }) => grow(style))
  })

/** The buttons whose text is larger than they are, or leaves the window where nothing scrolls. */
const cutLabels = (page: Page) =>
  page.evaluate(() => {
    const scrolls = (element: Element | null): boolean =>
      element !== null &&
      (/auto|scroll/.test(getComputedStyle(element).overflowX) || scrolls(element.parentElement))
    const sheet = document.querySelector('.screen:not([inert]) .sheet__panel')
    const buttons = (sheet ?? document.querySelector('.screen:not([inert])')!).querySelectorAll('button')
    return [...buttons]
      .filter(button => {
        // what a swipe brings in waits beside the window
        if (button.closest('[inert], .van-swipe-cell__right')) return false
        const text = document.createRange()
        text.selectNodeContents(button)
        const [inner, outer] = [text.getBoundingClientRect(), button.getBoundingClientRect()]
        if (!inner.width || getComputedStyle(button).textOverflow === 'ellipsis') return false
        return (
          inner.left < outer.left - 1 ||
          inner.right > outer.right + 1 ||
          inner.top < outer.top - 1 ||
          inner.bottom > outer.bottom + 1 ||
          (outer.right > innerWidth + 1 && !scrolls(button.parentElement))
        )
      })
      .map(button => button.innerText)
  })

const first = async ({ top }: Visit) => top('.card-opener').first().tap()

it.each<[string, string, string, ((app: Visit) => Promise<void>)?]>([
  ['the CRM tab', '/crm/pages/crmPage/crmPage', '.stat-card'],
  [
    'the menu of what can be created',
    '/crm/pages/crmPage/crmPage',
    '.create-menu',
    ({ top }) => top('.create-button').tap(),
  ],
  ['the ticket tab', '/tallwick/pages/tabbar/ticket/ticket', '.ticket-nodes'],
  ['the to-do tab', '/pages/toDeal/index', '.schedule-row'],
  ['the messages', '/tallwick/pages/tabbar/notice/notice', '.notice-card'],
  ['the apps', '/qwAssistant/pages/index', '.app-card'],
  ['a list', '/crm/pages/crmList/customer', '.record-card'],
  ['a list with a switch', '/tallwick/pages/ticketList/ticketList?type=allTicket', '.record-card'],
  ['a record', '/crm/pages/crmList/customer', '.action-bar__row', first],
  ['a form', '/crm/pages/newContract/newContract', '.edit-frame__form .form-row'],
  ['an approval', '/pages/review/review', '.review-btn--line', first],
])('cut no button off on %s', async (_name, address, content, act) => {
  const app = await visit({ phone: '13800000001', company: '青屿自动化' })
  await app.open(address)
  await act?.(app)
  await app.top(content).first().waitFor()
  await enlarge(app.page)
  expect(await cutLabels(app.page)).toEqual([])
  expect(app.problems).toEqual([])
})
