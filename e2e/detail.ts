/** What a person does on the screen of one record. */
import { expect } from 'vitest'
import { textOf, type Visit } from './app'

export function onDetail(app: Visit) {
  const top = app.page.locator('.screen:not([inert])')
  const button = (name: string | RegExp) => top.getByRole('button', { name, exact: true })
  const title = () => app.top('.detail-card h2')

  /** The texts of the bar and of what stands behind "more". */
  async function actions(): Promise<string[]> {
    const inBar = await app.top('.action-bar__row button').allInnerTexts()
    if (inBar.at(-1) !== '更多') return inBar
    await button('更多').tap()
    const others = await app.top('.action-bar__more button').allInnerTexts()
    await app.page.goBack()
    return [...inBar.slice(0, -1), ...others]
  }

  /** Taps an action, wherever it stands. */
  async function act(name: string) {
    await app.top('.action-bar__row button').first().waitFor()
    if (!(await button(name).isVisible())) await button('更多').tap()
    await button(name).tap()
  }

  /** Opens a record out of its list: the first one whose row holds the text. */
  async function openFromList(list: string, text = '') {
    await app.open(list)
    const row = app.top('.record-card').filter({ hasText: text }).first()
    // the names come with the fields of the form
    const nameOf = () => textOf(row.locator('h3'))
    await expect.poll(nameOf).not.toBe('')
    const name = await nameOf()
    await row.tap()
    await expect.poll(() => title().innerText()).toContain(name)
    return name
  }

  return {
    button,
    title,
    actions,
    act,
    openFromList,
    tab: (name: string) => top.getByRole('tab', { name, exact: true }),
    /** A panel by its title, or by the question that it asks. */
    sheet: (name: string) => app.page.getByRole('dialog', { name }),
    /** Answers the question that an action asks first. */
    answer: (question: string, name: '确定' | '取消') =>
      app.page.getByRole('dialog', { name: question }).getByRole('button', { name }),
    /** The bodies of what was sent. */
    sent: async (path: string, method = 'PUT') =>
      (await app.requests(path, method)).map(({ body }) => JSON.parse(body)),
  }
}

export type OnDetail = ReturnType<typeof onDetail>
