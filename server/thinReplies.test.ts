/** The app's screens on replies that lack whatever a record may lack. */
import { nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { records, type RecordKind } from '@/config/records'
import { screens } from '@/config/screens'
import { reLaunch, topScreen } from '@/shell/stack'
import { sampleMembers, samplePeople } from './people.ts'
import { openClient } from './testClient.ts'

const { app, call } = openClient()

/** Who is signed in, and may do what, is known. */
const isWhole = (url: string) => /getMyInfo|getMyConfig|getAuth/.test(url)

/** What tells that a reply is one, which records it brings, and of what kind they are. */
const kept = /^(code|success|current|size|total|id|.*Ids?|.*Type|systemField|identification)$/

/** One way takes about half of the members, the other way the rest. */
const takes = (way: number, name: string) =>
  !kept.test(name) && (name.length + name.charCodeAt(name.length >> 1)) % 2 === way

function thin(value: unknown, way: number): unknown {
  if (Array.isArray(value)) return value.map(item => thin(item, way))
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(
    Object.entries(value).map(([name, held]) => [
      name,
      typeof held !== 'object' && takes(way, name) ? null : thin(held, way),
    ]),
  )
}

/** Which way the replies are thinned; none while they are whole. */
let way: number | undefined
/** Requests without a reply yet. */
let waiting = 0

async function answer(url: string, init?: RequestInit): Promise<Response> {
  waiting++
  try {
    const response = await app.request(url, init)
    const isJson = response.headers.get('Content-Type')?.includes('json')
    if (way === undefined || !isJson || isWhole(url)) return response
    return Response.json(thin(await response.json(), way))
  } finally {
    waiting--
  }
}

/** The screen on top, once it has got all that it asks for. */
async function arrive() {
  do await new Promise(resolve => setTimeout(resolve, 10))
  while (waiting || !topScreen.value?.mounted)
  await nextTick()
  const { route, address, element } = topScreen.value
  return { route, address, element: element! }
}

/** These begin or end a sign-in, or show a page of the web. */
const isOutside = (route: string) => /login|thirdIndex|workWxCallback|error|agreement/.test(route)

/** Where a tap leads to. */
async function follow(selector: string, text = ''): Promise<string[]> {
  const { route, element } = await arrive()
  const buttons = [...element.querySelectorAll<HTMLElement>(selector)]
  buttons.find(({ textContent }) => textContent?.includes(text))?.click()
  const next = await arrive()
  return next.route === route || isOutside(next.route) ? [] : [next.address]
}

/** All screens, and with them the first record that each of them lists, and the form that edits it. */
async function findAddresses() {
  const found: string[] = []
  const followed: string[] = []
  for (const { route } of screens) {
    if (isOutside(route)) continue
    const address = `/${route}?type=allTicket&pageType=customer&identity=qingyu`
    reLaunch(address)
    const record = await follow('.card-opener')
    const form = record.length ? await follow('.action-bar button', '编辑') : []
    found.push(address)
    followed.push(...record, ...form)
  }
  return { found, followed }
}

/** What stands there though nobody wrote it. */
const leaks = /\b(null|undefined|NaN)\b|\[object/

const leaksOf = (screen: HTMLElement): string[] =>
  [...screen.querySelectorAll('*')]
    .flatMap(element => [
      element.getAttribute('aria-label') ?? '',
      ...[...element.childNodes].map(node => (node instanceof Text ? node.data : '')),
    ])
    .filter(text => leaks.test(text))

// some four hundred screens take their time on a busy machine
it('breaks no screen, and leaves no trace in its texts', { timeout: 300_000 }, async () => {
  const troubles = new Set<string>()
  const note = (trouble: unknown) => void troubles.add(`${topScreen.value?.address}: ${String(trouble)}`)
  vi.stubGlobal('fetch', answer)
  vi.stubGlobal('reportError', note)
  vi.spyOn(console, 'warn').mockImplementation((...texts) => note(texts.join(' ')))

  const signIn = async (phone: string) => (await call<string>('POST', '/__test/signIn', { phone })).data
  localStorage.setItem('mobile_token', await signIn(samplePeople.manager))
  localStorage.setItem('member-mobile-token', await signIn(sampleMembers.equipmentManager))
  document.body.innerHTML = '<div id="app"></div>'
  await import('@/main')

  const { found, followed } = await findAddresses()
  const unseen = Object.values<RecordKind>(records).filter(
    ({ list, detail }) => list && !followed.some(address => address.startsWith(detail)),
  )
  expect(unseen).toEqual([])

  for (way of [0, 1]) {
    for (const address of [...found, ...followed]) {
      reLaunch(address)
      leaksOf((await arrive()).element).forEach(note)
    }
  }
  expect([...troubles]).toEqual([])
})
