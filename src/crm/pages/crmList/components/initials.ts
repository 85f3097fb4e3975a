/** Customers by their initials. From the letter that was jumped to the list goes on in both directions. */
import { computed, shallowRef } from 'vue'
import { crmApi } from '@/api/crm'
import type { Envelope, ListQuery, PageResult } from '@/common/reply'
import { paramsOf } from '@/shell/address'
import { latestOnly, orNothing } from '@/util/requests'
import { atMost } from '@/util/timing'
import type { GeneralRecord } from './generalKinds'

/** For names that begin with no letter. */
const OTHERS = '#'

type Page = Envelope<PageResult<GeneralRecord>>

/** Where among all customers the list begins. */
interface Place {
  /** None: with the first customer. */
  letter: string
  /** What the letter was chosen for: another question begins with the first customer again. */
  question: string
  /** What was asked for then. */
  asked: ListQuery
  /** The page on which the list begins, and the one that a pull brings. */
  first: number
  earlier: number
  /** Rows above those of the list itself. */
  above: GeneralRecord[]
}

const atTheStart: Place = { letter: '', question: '', asked: {}, first: 1, earlier: 0, above: [] }

export function useInitials(ask: (query: ListQuery) => Promise<Page>) {
  /** Of the question that was asked last: none while they are on their way, undefined where they did not come. */
  const letters = shallowRef<string[] | undefined>([])
  const place = shallowRef(atTheStart)
  const move = (changes: Partial<Place>) => (place.value = { ...place.value, ...changes })
  /** The first page that was asked for last. */
  let started: Promise<unknown> | undefined
  const newStart = latestOnly()
  const newLetters = latestOnly()

  async function loadLetters({ q, scope, beginTime, endTime }: ListQuery): Promise<void> {
    const isLatest = newLetters()
    letters.value ??= []
    const reply = await orNothing(crmApi.getInitialList<string[]>(paramsOf({ q, scope, beginTime, endTime })))
    if (!isLatest()) return
    if (reply?.data.code !== 200) {
      // those of the rows stand in for them, once the rows stand in this order
      await Promise.allSettled([started])
      if (isLatest() && !letters.value?.length) letters.value = undefined
      return
    }
    const present = (reply.data.data ?? []).filter(Boolean)
    const named = present.filter(name => name !== OTHERS)
    letters.value = named.length < present.length || !present.length ? [...named, OTHERS] : named
  }

  /** The list is to begin with this letter. */
  const begin = (letter = ''): void => void (place.value = { ...atTheStart, letter })

  async function start(query: ListQuery): Promise<Page> {
    const isLatest = newStart()
    const question = JSON.stringify(query)
    if (place.value.question && place.value.question !== question) {
      begin()
      letters.value = []
    }
    move({ question })
    const { letter } = place.value
    // where they did not come, a letter that was jumped to would hide those before it
    if (!letter || !letters.value) void loadLetters(query)
    const reply = await ask({ ...query, initial: letter })
    if (isLatest()) {
      const first = letter ? (reply.data?.current ?? 1) : 1
      move({ asked: query, first })
      if (place.value.above.length) void renewEarlier(reply.data?.records ?? [])
      else move({ earlier: letter ? first : 0 })
    }
    return shifted(reply, query.size)
  }

  /** The server counts pages from the first customer on, the list from the letter that it begins with. */
  async function request(query: ListQuery): Promise<Page> {
    const { current = 1, size } = query
    if (current === 1) return (started = start(query))
    // where the letter begins may have changed
    await Promise.allSettled([started])
    return shifted(await ask({ ...query, current: place.value.first + current - 1 }), size)
  }

  const shifted = ({ data, ...reply }: Page, size = 0): Page => ({
    ...reply,
    data: data && { ...data, total: data.total - (place.value.first - 1) * size },
  })

  /** A letter may begin within a page: that one is asked for whole, then those before it. */
  async function loadEarlier(shown: readonly GeneralRecord[]): Promise<void> {
    const { asked, above } = place.value
    const known = new Set([...above, ...shown].map(({ id }) => id))
    while (place.value.earlier > 0) {
      const reply = await orNothing(ask({ ...asked, current: place.value.earlier }))
      if (!reply?.data || asked !== place.value.asked) return
      const fresh = (reply.data.records ?? []).filter(({ id }) => !known.has(id))
      move({ earlier: place.value.earlier - 1, above: [...fresh, ...place.value.above] })
      if (fresh.length) return
    }
  }

  /** A record may have changed there, too. */
  async function renewEarlier(below: readonly GeneralRecord[]): Promise<void> {
    const { asked, earlier, first } = place.value
    const pages = Array.from({ length: Math.max(first - earlier, 0) }, (_, index) => earlier + 1 + index)
    // one by one: the list below them asks, too
    const inTurn = atMost(1)
    const replies = await Promise.all(
      pages.map(current => inTurn(() => orNothing(ask({ ...asked, current })))),
    )
    const hasMoved = asked !== place.value.asked || earlier !== place.value.earlier
    if (hasMoved || replies.some(reply => !reply?.data)) return
    const known = new Set(below.map(({ id }) => id))
    move({
      above: replies.flatMap(reply => reply!.data!.records ?? []).filter(({ id }) => !known.has(id)),
    })
  }

  /** The rows under their letters. One that the server does not name hides nobody. */
  function groupsOf(rows: readonly GeneralRecord[]) {
    const all = [...place.value.above, ...rows].map(row => ({
      ...row,
      nameInitial: row.nameInitial || OTHERS,
    }))
    return [...new Set([...(letters.value ?? []), ...all.map(({ nameInitial }) => nameInitial)])]
      .map(label => ({ label, children: all.filter(({ nameInitial }) => nameInitial === label) }))
      .filter(({ children }) => children.length)
  }

  return {
    letters: computed(() => letters.value),
    hasEarlier: computed(() => place.value.earlier > 0),
    groupsOf,
    begin,
    request,
    loadEarlier,
  }
}
