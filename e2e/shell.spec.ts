/*
 * Drives the shell's small page in a phone-sized browser and checks what is drawn, what the
 * address says and what the screens have logged. Before each test a new phone opens the page;
 * calls to the shell run inside the page through `window.shell`, while taps, swipes and keys come
 * from outside. History moves late, so results that depend on it are polled, and things that must
 * not happen are given time first. Tests share the current page and its list of problems, which
 * has to be empty when a test ends.
 */
import type { Page } from 'playwright-core'
import { afterEach, beforeEach, expect, inject, it } from 'vitest'
import { newPhone } from './app'
import { complaints, phoneContext, swipe } from './browser'

/**
 * Mirrors what main.ts puts on `window`. The `typeof import` parts are types only, so the shell's
 * modules are not loaded into the test process.
 */
type Shell = typeof import('../src/shell/stack') &
  typeof import('../src/shell/feedback') & {
    log: string[]
    unreachable: Set<string>
    held: Set<string>
    mistakes: Set<string>
  }

/**
 * Replaced for each test, and once more by the test that calls `start` itself; the helpers below
 * read it at the time of the call.
 */
let page: Page
/**
 * Grows while the page runs. A test that provokes errors takes them out with `splice(0)`, which
 * empties this same array, or the check after the test fails.
 */
let problems: string[]

/**
 * Listening begins before the page is opened, so that complaints during loading count as well.
 */
const start = async (context = phoneContext) => {
  page = await (await newPhone(context)).newPage()
  problems = complaints(page)
  await open('')
}
// Wrapped, because the runner hands its own context to a hook, and `start` would take that for the
// phone's.
beforeEach(() => start())
afterEach(async () => {
  expect(problems).toEqual([])
  await page.context().close()
})

/**
 * Ready means that a reachable screen shows its `.query`, so this can't be used for an address
 * whose screen never has one. Where only the hash differs from the current address, the browser
 * keeps the document and doesn't load it again.
 */
const open = async (hash: string) => {
  await page.goto(inject('shellUrl') + hash)
  await top('.query').waitFor()
}

/** Runs something in the page with the shell at hand. */
const shell = <T>(work: (shell: Shell) => T): Promise<T> =>
  page.evaluate(text => (0, eval)(`(${text})`)((window as unknown as { shell: Shell }).shell), String(work))

/**
 * `decodeURI` leaves the escapes of reserved signs alone: `%20` becomes a space, but `%2C` stays
 * as it is.
 */
const address = () => decodeURI(new URL(page.url()).hash)
/**
 * Covered screens are inert, so a selector finds its match only on the uppermost one, even when
 * several notes have the same fields.
 */
const top = (selector = '') => page.locator(`.screen:not([inert]) ${selector}`)
/**
 * Covered screens and hidden tabs count as well, in the order of the document. A screen that is
 * known but not yet drawn after a reload is missing.
 */
const drawn = () =>
  page.locator('.screen').evaluateAll(screens => screens.map(screen => (screen as HTMLElement).dataset.route))
/**
 * Returns before the browser has gone back, hence the polling or `settled` after it.
 */
const backKey = () => page.evaluate(() => history.back())
const forwardKey = () => page.evaluate(() => history.forward())
/** Gives the page the time for what must not happen. */
const settled = () => page.evaluate(() => new Promise(resolve => setTimeout(resolve, 80)))

it('keeps what was typed and scrolled below, and drops a screen that was closed', async () => {
  await shell(s => s.openScreen('/note?id=1'))
  await top('.text').fill('half a sentence')
  await top('.screen__scroller').evaluate(scroller => scroller.scrollTo(0, 300))
  await shell(s => s.openScreen('/note?id=2'))
  await shell(s => s.openScreen('/note?id=3'))
  expect(await drawn()).toEqual(['home', 'note', 'note', 'note'])

  // Closes notes 3 and 2 in one step and leaves note 1 on top.
  await shell(s => s.navigateBack(2))
  expect(await top('.text').inputValue()).toBe('half a sentence')
  expect(await top('.screen__scroller').evaluate(scroller => scroller.scrollTop)).toBe(300)
  await expect.poll(address).toBe('#/note?id=1')
  expect(await drawn()).toEqual(['home', 'note'])
})

it('carries every value unharmed, and keeps ordinary ones readable in the address', async () => {
  // Each value has its trap: `&`, `=`, `#` and `?` divide an address, `%41` turns into `A` if
  // decoded twice, `+` may turn into a space, and the empty value must not lose its key.
  const query = { name: 'A&B=1#x?%41+50%', place: '上海,浦东 100', lines: 'a\nb', none: '' }
  await page.evaluate(
    value => (window as unknown as { shell: Shell }).shell.openScreen('/note', value),
    query,
  )
  const shown = async () => JSON.parse((await top('.query').textContent())!)
  expect(await shown()).toEqual(query)
  // The comma has to stand unescaped in the address itself, since `address` would leave `%2C` as
  // it is.
  expect(address()).toContain('place=上海,浦东 100')

  await page.reload()
  await page.waitForSelector('.query')
  expect(await shown()).toEqual(query)
})

it('brings the screens below back after a reload, but draws them only when they are needed', async () => {
  await shell(s => s.openScreen('/note?id=1'))
  await shell(s => s.openScreen('/note?id=2'))
  // Lets the address catch up with both screens before the page is thrown away.
  await settled()
  await page.reload()
  await page.waitForSelector('.query')
  expect(await drawn()).toEqual(['note'])
  // Home and note 1 are still beneath, but nothing of them is drawn, so there is nothing to hand
  // out.
  expect(await shell(s => s.screenBelow())).toBeNull()

  await backKey()
  await expect.poll(address).toBe('#/note?id=1')
  await expect.poll(() => top('.query').textContent()).toBe('{"id":"1"}')
  await backKey()
  await expect.poll(drawn).toEqual(['home'])
})

it('opens after a reload what a screen has come to show', async () => {
  await shell(s => s.openScreen('/note?id=1'))
  // Changes the entry in place: a single back key afterwards leads to home, not to the note with
  // id 1.
  await shell(s => s.changeQuery(s.topScreen.value!, { id: '7' }))
  await expect.poll(address).toBe('#/note?id=7')
  await page.reload()
  await expect.poll(() => top('.query').textContent()).toBe('{"id":"7"}')
  await backKey()
  await expect.poll(address).toBe('#/home')
})

it('never reopens a closed screen by the browser’s own keys', async () => {
  await shell(s => s.openScreen('/note?id=1'))
  await shell(s => s.openScreen('/note?id=2'))
  await shell(s => s.reLaunch('/note?id=9'))
  await expect.poll(address).toBe('#/note?id=9')
  await forwardKey()
  // The address is right already, so polling would pass at once; only waiting shows that the
  // forward key changes nothing later.
  await settled()
  expect(address()).toBe('#/note?id=9')

  await shell(s => s.openScreen('/note?id=10'))
  await backKey()
  await expect.poll(address).toBe('#/note?id=9')
  // Here the back key has closed note 10, whose address the browser may still hold ahead. The
  // shell has to end up on note 9 again.
  await forwardKey()
  await expect.poll(address).toBe('#/note?id=9')
  expect(await drawn()).toEqual(['note'])
})

it('keeps the address in step when screens open and close at once', async () => {
  // All in one turn, with no time for the history in between. The stack goes home-1, home-1-2,
  // home-1, home-1-3, home-1-4, so two back keys must meet note 1 and then home.
  await shell(s => {
    s.openScreen('/note?id=1')
    s.openScreen('/note?id=2')
    s.navigateBack()
    s.openScreen('/note?id=3')
    s.redirectTo('/note?id=4')
  })
  await expect.poll(address).toBe('#/note?id=4')
  await backKey()
  await expect.poll(address).toBe('#/note?id=1')
  await backKey()
  await expect.poll(address).toBe('#/home')
})

it('opens an address that the user pastes over the current screen', async () => {
  // Nobody calls the shell here: the browser makes the history entry, and the shell has to follow
  // it.
  await page.evaluate(() => (location.hash = '#/note?id=7'))
  await expect.poll(() => top('.query').textContent()).toBe('{"id":"7"}')
  await backKey()
  await expect.poll(drawn).toEqual(['home'])
})

it('keeps tabs alive, and lays other screens over the tab that was open', async () => {
  await top('.text').fill('kept')
  // what is seen below the field
  const look = () => page.screenshot({ clip: { x: 0, y: 300, width: 375, height: 300 } })
  const home = await look()
  await shell(s => s.switchTab('/news'))
  await shell(s => s.switchTab('/home'))
  await expect.poll(async () => home.equals(await look())).toBe(true)

  await shell(s => s.switchTab('/news'))
  // A tab isn't replaced by a redirect: the note lies over news, and going back leads there and
  // not to home.
  await shell(s => s.redirectTo('/note?id=1'))
  expect(await drawn()).toEqual(['home', 'news', 'note'])
  await shell(s => s.navigateBack())
  expect(await shell(s => s.currentRoute())).toBe('news')
  await shell(s => s.switchTab('/home'))
  expect(await top('.text').inputValue()).toBe('kept')

  // Unlike `switchTab`, this builds home anew, so its text is gone, and news with it.
  await shell(s => s.reLaunch('/home'))
  expect(await top('.text').inputValue()).toBe('')
  expect(await drawn()).toEqual(['home'])
})

it('goes home when nothing is below', async () => {
  // Leaves the document first. From the open page only the hash would change, and home would lie
  // below the note.
  await page.goto('about:blank')
  await open('#/note?id=1')
  await top('.navigation-bar__back').tap()
  await expect.poll(drawn).toEqual(['home'])
  expect(address()).toBe('#/home')
})

it('shows the tip for an address that names no screen, and leaves the address', async () => {
  await page.goto(`${inject('shellUrl')}#/no/such/screen?id=5`)
  // The first step only changes the hash of the open page; the reload makes the shell start with
  // that address.
  await page.reload()
  await page.getByText('no such screen').waitFor()
  expect(address()).toBe('#/no/such/screen?id=5')
})

it('tells screens when they are shown and covered', async () => {
  await shell(s => s.openScreen('/note?id=1'))
  // Waits until the note is shown, so that the order of the log doesn't depend on how fast it
  // loads.
  await expect.poll(() => shell(s => s.log.at(-1))).toBe('note1 show')
  await shell(s => s.navigateBack())
  await expect
    .poll(() => shell(s => s.log))
    .toEqual([
      'home mounted',
      'home show',
      'home hide',
      'note1 mounted',
      'note1 show',
      'home show',
      'note1 unmounted',
    ])
})

it('lets a screen call and set what the one below exposes', async () => {
  await shell(s => s.openScreen('/note?id=1'))
  await expect.poll(() => shell(s => s.log.at(-1))).toBe('note1 show')
  await shell(s => {
    // Taken before going back, while home is still the one below. Both ways are tried: calling a
    // method and setting a value.
    const below = s.screenBelow() as { getDataList(value: string): void; received: string }
    below.getDataList('news')
    below.received = 'a choice'
    s.navigateBack()
  })
  expect(await shell(s => s.log)).toContain('home got news')
  expect(await top('.received').textContent()).toBe('a choice')
})

it('asks the question, the panel and the screen before it goes back', async () => {
  await shell(s => s.openScreen('/note?id=1'))
  // While this is checked the screen refuses to close, which matters only after the question and
  // the panel are gone.
  await top('.keeps').check()
  await top('.panel-open').tap()
  // `void` drops the result: the page's answer would otherwise wait for a promise that is settled
  // only once the question is closed.
  await shell(s => void s.showModal({ content: 'sure?' }))
  // What was opened last goes first, and one back key takes away one thing.
  for (const gone of ['.modal', '.panel']) {
    await page.locator(gone).waitFor()
    await backKey()
    await page.locator(gone).waitFor({ state: 'detached' })
  }
  await backKey()
  await settled()
  expect(address()).toBe('#/note?id=1')
  await top('.keeps').uncheck()
  await backKey()
  await expect.poll(address).toBe('#/home')
})

// Each row gives the label for the title, the selector that finds the thing and the way to open
// it. Home has nothing below, so a back key that isn't caught would lead out of the app.
it.each([
  ['a panel', '.panel', () => top('.panel-open').tap()],
  ['a dialog', 'role=dialog[name="sure?"]', () => shell(s => void s.showModal({ content: 'sure?' }))],
  ['an action sheet', 'role=dialog[name="请选择"]', () => shell(s => void s.showActionSheet(['this month']))],
])('closes %s over a root screen by the back key, and stays in the app', async (_, selector, open) => {
  await open()
  await page.locator(selector).waitFor()
  await settled()
  await backKey()
  await page.locator(selector).waitFor({ state: 'detached' })
  await settled()
  expect(address()).toBe('#/home')
})

it('lays the panel that opens later above, whichever stands first on the screen, and closes it first', async () => {
  const open = (name: string) => page.getByRole('dialog', { name })
  await top('.choose').tap()
  // Two rounds of opening and closing before the one that counts: a closed panel must leave
  // nothing behind that spoils the order.
  for (let question = 0; question < 2; question++) {
    await top('.ask').tap()
    await top('.sure').tap()
  }
  await top('.ask').tap()
  await backKey()
  await open('question').waitFor({ state: 'detached' })
  expect(await open('choice').isVisible()).toBe(true)
  await backKey()
  await open('choice').waitFor({ state: 'detached' })
})

it('holds the back key while a mask stands, and keeps a toast when the mask goes', async () => {
  await shell(s => s.openScreen('/note?id=1'))
  await shell(s => {
    s.showLoading('saving')
    // A million milliseconds, far longer than the test, so the toast can't vanish by itself.
    s.toast('saved', { duration: 1e6 })
  })
  await backKey()
  await settled()
  expect(address()).toBe('#/note?id=1')
  await shell(s => s.hideLoading())
  expect(await page.locator('.notice').allTextContents()).toEqual(['saved'])
})

it('closes only itself when a late answer tells a screen to leave', async () => {
  await shell(s => s.openScreen('/note?id=1'))
  // Held as an element, because `top('.leave')` would find the button of note 2 once that lies
  // above.
  const leave = await top('.leave').elementHandle()
  await shell(s => s.openScreen('/note?id=2'))
  // A click from inside the page reaches the covered, inert button, which a finger couldn't.
  await leave!.evaluate(button => (button as HTMLButtonElement).click())
  await expect.poll(address).toBe('#/note?id=2')
  expect(await drawn()).toEqual(['home', 'note'])
  // The button's screen is gone by now, and a second call must not close note 2 in its place.
  await leave!.evaluate(button => (button as HTMLButtonElement).click())
  expect(await drawn()).toEqual(['home', 'note'])
})

it('closes a screen by a swipe from its edge, except where that is forbidden', async () => {
  await shell(s => s.openScreen('/fixed'))
  await swipe(page, [5, 300], [300, 310])
  expect(await shell(s => s.currentRoute())).toBe('fixed')
  await shell(s => s.redirectTo('/note?id=1'))
  await settled()
  // Starts at the edge but covers only 55 pixels, too few to close. The next one is long enough,
  // with 250, but starts 100 pixels from the edge.
  await swipe(page, [5, 300], [60, 305])
  expect(await shell(s => s.currentRoute())).toBe('note')
  await swipe(page, [100, 300], [350, 305])
  expect(await shell(s => s.currentRoute())).toBe('note')
  await swipe(page, [5, 300], [300, 305])
  await expect.poll(() => shell(s => s.currentRoute())).toBe('home')
})

it('shows the screen below while a finger drags the upper one, and lets go when a second finger comes', async () => {
  await shell(s => s.openScreen('/note?id=1'))
  const below = () =>
    page.locator('[data-route=home]').evaluate(screen => getComputedStyle(screen).visibility)
  // Raw touch events allow a stop in the middle of a drag, which `swipe` has no place for.
  const session = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...fingers: number[]) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: fingers.map((x, id) => ({ x, y: 300, id })),
    })
  await touch('touchStart', 5)
  for (const x of [40, 120, 250]) await touch('touchMove', x)
  await expect.poll(below).toBe('visible')
  // The list holds all fingers that are down: the first stays at 250 and a second comes at 320.
  // The drag is given up, so letting go doesn't close the note although the finger had come far
  // enough.
  await touch('touchStart', 250, 320)
  await touch('touchEnd')
  await expect.poll(below).toBe('hidden')
  expect(await shell(s => s.currentRoute())).toBe('note')
})

it('closes nothing else when a screen goes by itself under the finger that drags it', async () => {
  await shell(s => s.openScreen('/note?id=1'))
  await shell(s => s.openScreen('/note?id=2'))
  await expect.poll(drawn).toEqual(['home', 'note', 'note'])
  const session = await page.context().newCDPSession(page)
  // Without `x` the list is empty, as the end of a touch demands.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: x ? [{ x, y: 300 }] : [] })
  await touch('touchStart', 5)
  for (const x of [40, 120, 250]) await touch('touchMove', x)
  // Note 2 closes while the finger is still down after 245 pixels. Letting go must not count for
  // note 1, which is now on top.
  await shell(s => s.navigateBack())
  await expect.poll(drawn).toEqual(['home', 'note'])
  await touch('touchEnd')
  await settled()
  expect(await drawn()).toEqual(['home', 'note'])
})

it('takes two quick taps on the arrow for one, while the screen slides away', async () => {
  // The check after the test closes only the current page's context, so the first one is closed
  // here before `start` replaces it.
  await page.context().close()
  await start({ ...phoneContext, reducedMotion: 'no-preference' })
  for (const address of ['/note?id=1', '/note?id=2']) {
    // The address goes in as an argument: `shell` sends its function as text, which can't see
    // variables of the test.
    await page.evaluate(text => (window as unknown as { shell: Shell }).shell.openScreen(text), address)
    await expect.poll(() => page.locator('.screen--entering').count()).toBe(0)
  }
  // it slides until both taps have come, however long they take on a busy machine
  const sliding = '.screen--leaving, .shell__shield'
  await page.addStyleTag({ content: `${sliding} { animation-play-state: paused !important }` })
  // Taps a place, not an element, so the second one hits whatever lies there while the screen
  // slides.
  for (let tap = 0; tap < 2; tap++) await page.touchscreen.tap(20, 22)
  // Ends the paused animations as well, so that the leaving screen can go.
  await page.evaluate(() => document.getAnimations().forEach(animation => animation.finish()))
  await expect.poll(drawn).toEqual(['home', 'note'])
  expect(address()).toBe('#/note?id=1')
})

it('keeps the focus with what is open, and gives it back', async () => {
  const focused = () => page.evaluate(() => document.activeElement!.className)
  await top('.panel-open').focus()
  // A second round shows that the focus is remembered anew each time.
  for (let question = 0; question < 2; question++) {
    await shell(s => void s.showModal({ content: 'really?' }))
    await expect.poll(() => page.locator('.modal:focus, .modal :focus').count()).toBe(1)
    await page.keyboard.press('Escape')
    await expect.poll(focused).toBe('panel-open')
  }
  await shell(s => s.openScreen('/note?id=1'))
  await expect.poll(focused).toBe('navigation-bar__title')
  await shell(s => s.navigateBack())
  await expect.poll(focused).toBe('panel-open')
})

it('lets keys reach nothing below the topmost panel, whichever closes first', async () => {
  const focused = () => page.evaluate(() => document.activeElement!.className)
  /** Where the key leads, several times around. */
  const reached = async () => {
    // A set, since six steps pass the same few controls several times.
    const places = new Set<string>()
    // the browser's own bars have their turn, too
    for (let step = 0; step < 6 || !(await focused()); step++) {
      await page.keyboard.press('Tab')
      places.add(await focused())
    }
    // An empty name means that nothing with a class had the focus, as when it is in the browser's
    // bars.
    return [...places].filter(Boolean)
  }
  await top('.choose').tap()
  expect(await reached()).toEqual(['ask'])
  await top('.ask').tap()
  expect(await reached()).toEqual(['sure'])
  // An empty text leaves out the cancel button, so confirm is the only place to reach.
  await shell(s => void s.showModal({ content: 'really?', cancelText: '' }))
  expect(await reached()).toEqual(['modal__confirm'])

  // Closes the middle panel from inside the page, as the question above keeps fingers away. The
  // keys must stay with the question.
  await top('.sure').evaluate((button: HTMLElement) => button.click())
  await expect.poll(() => top('.sheet').count()).toBe(1)
  expect(await reached()).toEqual(['modal__confirm'])
  await page.keyboard.press('Escape')
  // The button that had the focus before the question went with its panel, so the focus falls to
  // the panel that is left.
  await expect.poll(focused).toBe('ask')
  expect(await reached()).toEqual(['ask'])
  // past the last control, where nothing has the focus
  await page.keyboard.press('Tab')
  await page.keyboard.press('Escape')
  await expect.poll(focused).toBe('choose')
  // Whatever order they closed in, no part of the page may stay locked.
  expect(await page.locator('[inert]').count()).toBe(0)
})

it('refreshes by a pull only where that is on', async () => {
  await swipe(page, [180, 200], [180, 420])
  await expect.poll(() => shell(s => s.log.at(-1))).toBe('home refreshed')
  await expect.poll(() => page.locator('.screen__pull').count()).toBe(0)

  await shell(s => s.openScreen('/note?id=1'))
  await swipe(page, [180, 200], [180, 420])
  await settled()
  expect(await shell(s => s.log)).not.toContain('note1 refreshed')
})

it('goes on with a pull when what the finger has touched goes from the page', async () => {
  // The note covers the page and removes itself at the first move. Touch events go on to the
  // removed element and no longer bubble through the screen, so the pull must not rely on that.
  await page.locator('.screen__scroller').evaluate(scroller => {
    const note = scroller.appendChild(document.createElement('p'))
    note.style.cssText = 'position: fixed; inset: 0'
    note.addEventListener('touchmove', () => note.remove(), { once: true })
  })
  await swipe(page, [180, 200], [180, 420])
  await expect.poll(() => shell(s => s.log.at(-1))).toBe('home refreshed')
})

it('leaves the screen below in sight of a see-through one, but out of reach', async () => {
  await shell(s => s.openScreen('/overlay'))
  const home = page.locator('[data-route=home]')
  // The attribute is an empty string when set, and null only when it is missing.
  expect(await home.getAttribute('inert')).not.toBeNull()
  expect(await home.evaluate(screen => getComputedStyle(screen).visibility)).toBe('visible')
  // The note isn't see-through, so home is hidden even though the overlay lies between them.
  await shell(s => s.openScreen('/note?id=1'))
  expect(await home.evaluate(screen => getComputedStyle(screen).visibility)).toBe('hidden')
})

it('opens one screen for two quick taps', async () => {
  // The same address twice in one turn gives one note; different ones would each open.
  await shell(s => {
    s.openScreen('/note?id=1')
    s.openScreen('/note?id=1')
  })
  expect(await drawn()).toEqual(['home', 'note'])
})

it('says that a screen is on its way, and leads back from it', async () => {
  await shell(s => {
    // Has to come before the opening, since the loader looks here when it is asked; its promise
    // then never settles.
    s.held.add('note')
    s.openScreen('/note?id=1')
  })
  await page.getByRole('status', { name: '加载中' }).waitFor()
  await page.getByRole('button', { name: '返回' }).tap()
  await expect.poll(drawn).toEqual(['home'])
})

it('offers another try when a screen’s file is out of reach', async () => {
  await shell(s => {
    s.unreachable.add('note')
    s.openScreen('/note?id=1')
  })
  // the server answers, but not with the file
  await page.getByText('页面加载失败，应用可能已更新').waitFor()
  await page.getByText('重新加载').tap()
  await page.locator('.modal').getByText('取消').tap()
  await shell(s => s.unreachable.clear())
  await page.getByText('重新加载').tap()
  await expect.poll(() => top('.query').textContent()).toBe('{"id":"1"}')
  // Two loads failed, on opening and on the first retry; the one after `clear` adds nothing. Taken
  // out here, or the check after the test would fail.
  expect(problems.splice(0)).toHaveLength(2)
})

it('loses no more to a mistake than the part that has it', async () => {
  await shell(s => s.openScreen('/note?id=1'))
  await top('.text').fill('half a sentence')
  for (const part of ['.fail', '.break']) await top(part).tap()
  await expect.poll(() => problems.length).toBe(2)
  // Waits for it to be in the document only, since an element without text may not count as
  // visible.
  await top('.received').waitFor({ state: 'attached' })
  expect(await top('.text').inputValue()).toBe('half a sentence')

  // nothing is left of this one
  await shell(s => s.openScreen('/fragile'))
  const failure = top('.state-note')
  await expect.poll(() => failure.textContent()).toMatch(/^\s*页面加载失败\s*重新加载\s*返回$/)
  await failure.getByText('重新加载').tap()
  // Two from the taps, one from opening the fragile screen and one from the retry.
  await expect.poll(() => problems.length).toBe(4)
  await failure.waitFor()
  await shell(s => s.mistakes.clear())
  await failure.getByText('重新加载').tap()
  await expect.poll(() => top('.query').textContent()).toBe('whole')
  // The three mistakes are the `.break` tap, the opening and the failed retry, in this order after
  // the tap's own error.
  expect(problems.splice(0)).toEqual(['a tap', ...Array(3).fill('a mistake')].map(text => `Error: ${text}`))
})
