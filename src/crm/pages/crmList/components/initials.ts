/** Customers by their initials. From the letter that was jumped to the list goes on in both directions. */
import { computed, shallowRef } from 'vue'
import { crmApi } from '@/api/crm'
import type { Envelope, ListQuery, PageResult } from '@/common/reply'
import { paramsOf } from '@/shell/address'
import { latestOnly, orNothing } from '@/util/requests'
import type { GeneralRecord } from './generalKinds'

/** For names that begin with no letter. */
const OTHERS = '#'

type Page = Envelope<PageResult<GeneralRecord>>

export function useInitials(ask: (query: ListQuery) => Promise<Page>) {
  /** Of the question that was asked last; none until they are known. */
  const letters = shallowRef<string[]>([])
  /** Rows above those of the list itself. */
  const above = shallowRef<GeneralRecord[]>([])
  let letter = ''
  /** What the letter was chosen for: another question begins with the first customer again. */
  let question = ''
  /** The page on which the list begins, the one that a pull brings, and what was asked for then. */
  let first = 1
  const earlier = shallowRef(0)
  let asked: ListQuery = {}
  /** The first page that was asked for last. */
  let started: Promise<unknown> | undefined
  const newStart = latestOnly()
  const newLetters = latestOnly()

  async function loadLetters({ q, scope, beginTime, endTime }: ListQuery): Promise<void> {
    const isLatest = newLetters()
    const reply = await orNothing(crmApi.getInitialList<string[]>(paramsOf({ q, scope, beginTime, endTime })))
    if (reply?.data.code !== 200 || !isLatest()) return
    const present = (reply.data.data ?? []).filter(Boolean)
    const named = present.filter(name => name !== OTHERS)
    letters.value = named.length < present.length || !present.length ? [...named, OTHERS] : named
  }

  /** The list is to begin with this letter. */
  function begin(at = ''): void {
    letter = at
    question = ''
    asked = {}
    earlier.value = 0
    above.value = []
  }

  async function start(query: ListQuery): Promise<Page> {
    const isLatest = newStart()
    const own = JSON.stringify(query)
    if (question && question !== own) {
      begin()
      letters.value = []
    }
    question = own
    if (!letter) void loadLetters(query)
    const reply = await ask({ ...query, initial: letter })
    if (isLatest()) {
      asked = query
      first = letter ? (reply.data?.current ?? 1) : 1
      if (above.value.length) void renewEarlier(reply.data?.records ?? [])
      else earlier.value = letter ? first : 0
    }
    return shifted(reply, query.size)
  }

  /** The server counts pages from the first customer on, the list from the letter that it begins with. */
  async function request(query: ListQuery): Promise<Page> {
    const { current = 1, size } = query
    if (current === 1) return (started = start(query))
    // where the letter begins may have changed
    await Promise.allSettled([started])
    return shifted(await ask({ ...query, current: first + current - 1 }), size)
  }

  const shifted = ({ data, ...reply }: Page, size = 0): Page => ({
    ...reply,
    data: data && { ...data, total: data.total - (first - 1) * size },
  })

  /** A letter may begin within a page: that one is asked for whole, then those before it. */
  async function loadEarlier(shown: readonly GeneralRecord[]): Promise<void> {
    const known = new Set([...above.value, ...shown].map(({ id }) => id))
    const query = asked
    while (earlier.value > 0) {
      const reply = await orNothing(ask({ ...query, current: earlier.value }))
      if (!reply?.data || query !== asked) return
      earlier.value--
      const fresh = (reply.data.records ?? []).filter(({ id }) => !known.has(id))
      above.value = [...fresh, ...above.value]
      if (fresh.length) return
    }
  }

  /** A record may have changed there, too. */
  async function renewEarlier(below: readonly GeneralRecord[]): Promise<void> {
    const query = asked
    const next = earlier.value
    const pages = Array.from({ length: Math.max(first - next, 0) }, (_, index) => next + 1 + index)
    const replies = await Promise.all(pages.map(current => orNothing(ask({ ...query, current }))))
    if (query !== asked || next !== earlier.value || replies.some(reply => !reply?.data)) return
    const known = new Set(below.map(({ id }) => id))
    above.value = replies.flatMap(reply => reply!.data!.records ?? []).filter(({ id }) => !known.has(id))
  }

  /** The rows under their letters. One that the server does not name hides nobody. */
  function groupsOf(rows: readonly GeneralRecord[]) {
    const all = [...above.value, ...rows].map(row => ({ ...row, nameInitial: row.nameInitial || OTHERS }))
    return [...new Set([...letters.value, ...all.map(({ nameInitial }) => nameInitial)])]
      .map(label => ({ label, children: all.filter(({ nameInitial }) => nameInitial === label) }))
      .filter(({ children }) => children.length)
  }

  return {
    letters: computed(() => letters.value),
    hasEarlier: computed(() => earlier.value > 0),
    groupsOf,
    begin,
    request,
    loadEarlier,
  }
}
