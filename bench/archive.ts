/** Whether a long chat can be read back to its first message as lightly as to its second page. */
import type { Browser } from 'playwright-core'
import { median, ms, signedInPage, type MeasuredPage } from './page.ts'

const SIZE = 30
const MESSAGES = 2000
const TIMES = 10

/** Opens the first friend's chat, made as long as it is wanted. */
async function longChat({ page, open }: MeasuredPage): Promise<string> {
  const list = page.waitForResponse('**/corp/corpFriendsUser/page*')
  await open('/qwAssistant/pages/goodFriend/goodFriend')
  const [friend] = (await (await list).json()).data.records
  let samples: object[] = []
  await page.route('**/corpMessageDetail/pageByFriendsIdAndUserId*', async route => {
    const current = Number(new URL(route.request().url()).searchParams.get('current'))
    if (!samples.length) samples = (await (await route.fetch()).json()).data.records
    const records = samples
      .map((message, index) => ({ ...message, id: String((current - 1) * SIZE + index) }))
      .slice(0, MESSAGES - (current - 1) * SIZE)
    await route.fulfill({ json: { code: 200, success: 0, data: { records, total: MESSAGES } } })
  })
  const ids = `id=${friend.id}&friends=${friend.friendsId}&userId=${friend.userIdList[0]}`
  return `/qwAssistant/pages/goodFriend/messageRecord?${ids}`
}

/** The list asks for more this near to its top. */
const NEAR = 300
const FAR = 500

/** Reads back until `wanted` messages stand. Tells the work of it, and how far what was in sight has moved. */
async function readBack({ page, metric }: MeasuredPage, wanted: number) {
  const seen = await page.evaluateHandle(async far => {
    const list = document.querySelector('.paged-list')!
    list.scrollTo(0, list.clientHeight + far - list.scrollHeight)
    await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))
    const { left, top, height } = list.getBoundingClientRect()
    const element = document.elementFromPoint(left + 100, top + height / 2)!
    return { element, place: element.getBoundingClientRect().top }
  }, FAR)
  const before = await metric('TaskDuration')
  await page.evaluate(
    async ([way, count]) => {
      const messages = document.getElementsByClassName('chat-message')
      document.querySelector('.paged-list')!.scrollBy(0, -way!)
      while (messages.length < count!) await new Promise(resolve => setTimeout(resolve, 5))
      await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))
    },
    [FAR - NEAR, wanted],
  )
  const time = (await metric('TaskDuration')) - before
  const way = await seen.evaluate(({ element, place }) => element.getBoundingClientRect().top - place)
  return { time, moved: Math.abs(way - (FAR - NEAR)) }
}

export async function measureArchive(browser: Browser, url: string): Promise<void> {
  const measured = await signedInPage(browser, url)
  const chat = await longChat(measured)
  const second: number[] = []
  for (let run = 0; run < TIMES; run++) {
    await measured.open(chat)
    await measured.page.locator('.chat-message').first().waitFor()
    await measured.page.waitForTimeout(300)
    second.push((await readBack(measured, 2 * SIZE)).time)
  }
  const later: Awaited<ReturnType<typeof readBack>>[] = []
  for (let wanted = 3 * SIZE; wanted < MESSAGES + SIZE; wanted += SIZE)
    later.push(await readBack(measured, Math.min(wanted, MESSAGES)))
  const last = median(later.slice(-TIMES).map(({ time }) => time))
  const moved = Math.max(...later.map(({ moved }) => moved))
  console.log(
    `chat of 2,000 messages  last page ${ms(last)} of work, second ${ms(median(second))}: ${(last / median(second)).toFixed(2)} times (at most 1.5); what is read moves by ${moved.toFixed(0)} px`,
  )
  await measured.context.close()
}
