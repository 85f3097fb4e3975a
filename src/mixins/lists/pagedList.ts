/**
 * A list that comes page by page. A reply counts only for the request that is still wanted; a page's number
 * goes up once the page has arrived.
 */
import { computed, getCurrentScope, onScopeDispose, shallowRef } from 'vue'
import { latestOnly, orNothing, reportMistake } from '@/util/requests'
import { debounce } from '@/util/timing'

export type PageParams = {
  /** From 1. */
  current: number
  size: number
}

export interface Page<Row, Beside = unknown> {
  records: Row[]
  total: number
  /** What the screen needs to show them. */
  beside?: Beside
  /** More follows, whatever the total says. */
  goesOn?: boolean
}

/** A refusal has been told to the user by whoever asked. */
export type PageReply<Row, Beside = unknown> = Page<Row, Beside> | 'refused'

export type ListState = 'idle' | 'loading' | 'loadingMore' | 'ready' | 'failed'

export interface PagedListOptions<Row, Beside> {
  /** Quietly when no user waits for it, who is not told of a failure then. */
  load: (page: PageParams, isQuiet?: boolean) => Promise<PageReply<Row, Beside>>
  /** Told of the pages that count: one that comes too late changes nothing on the screen. */
  arrived?: (page: Page<Row, Beside>) => void
  size?: number
  /** Rows shown once already are left out when they come again. */
  unique?: boolean
  /** A refusal leaves the rows that stand. */
  keeps?: boolean
}

/** Changes that follow each other faster than this ask once. */
const SEARCH_PAUSE = 120

/** What has become of a row. */
interface RowChange<Row> {
  id: string
  /** Missing where the row has gone. */
  change?: (row: Row) => Row
  isStored: boolean
}

export function usePagedList<Row extends { id: string }, Beside = unknown>({
  load,
  arrived,
  size = 20,
  unique = false,
  keeps = false,
}: PagedListOptions<Row, Beside>) {
  /** Page by page, so that rows which stand keep still when others come. */
  const pages = shallowRef<Row[][]>([])
  const total = shallowRef(0)
  const state = shallowRef<ListState>('idle')
  /** The page that was asked for last, and the first of those that were asked for with it. */
  const pageParams = shallowRef<PageParams>({ current: 1, size })
  let firstAsked = 1

  const rows = computed(() => pages.value.flat())
  const hasMore = shallowRef(false)
  /** Another question was asked since: the rows stand until its answer comes, and go when it does not. */
  const isOutdated = shallowRef(false)
  /** Rows have gone, and those behind them have moved up: some into pages that stand. */
  let hasGap = false
  const newRequest = latestOnly()
  /** They hold over the answer that is under way, which may not know of them. */
  let changes: RowChange<Row>[] = []

  function newQuestion(): () => boolean {
    changes = changes.filter(({ isStored }) => !isStored)
    return newRequest()
  }

  /** The rows of an answer as the user has left them. */
  const withChanges = (records: Row[]): Row[] =>
    changes.reduce(
      (rows, { id, change }) =>
        change ? rows.map(row => (row.id === id ? change(row) : row)) : rows.filter(row => row.id !== id),
      records,
    )

  /** Since the answer under way was asked for: its rows move up. */
  const hasDropped = () => changes.some(({ change }) => !change)

  function merge(current: number, records: Row[]): Row[][] {
    const kept = pages.value.slice(0, current - 1)
    if (!unique) return [...kept, records]
    const standing = current === 1 ? [] : pages.value
    const known = new Set(standing.flat().map(({ id }) => id))
    const fresh = records.filter(record => record && !known.has(record.id) && known.add(record.id))
    if (current > standing.length) return [...standing, fresh]
    return standing.map((page, index) => (index === current - 1 ? [...page, ...fresh] : page))
  }

  async function fetchPages(first: number, last = first): Promise<void> {
    const isLatest = newQuestion()
    pageParams.value = { current: last, size }
    firstAsked = first
    state.value = last > 1 && last > pages.value.length ? 'loadingMore' : 'loading'
    const wanted = Array.from({ length: last - first + 1 }, (_, index) => first + index)
    try {
      const replies = await Promise.all(wanted.map(current => load({ current, size })))
      if (!isLatest()) return
      for (const [index, reply] of replies.entries()) {
        if (reply === 'refused') return fail(!keeps)
        arrived?.(reply)
        total.value = reply.total
        pages.value = merge(wanted[index]!, withChanges(reply.records))
        hasMore.value = reply.records.length > 0 && (reply.goesOn || wanted[index]! * size < reply.total)
      }
      settle()
      if (first === 1) hasGap = hasDropped()
    } catch (error) {
      reportMistake(error)
      if (isLatest()) fail()
    }
  }

  function settle(): void {
    isOutdated.value = false
    state.value = 'ready'
  }

  function fail(isEmptied = false): void {
    if (isEmptied || isOutdated.value) pages.value = []
    state.value = 'failed'
  }

  /** Fetches again what was asked for last, and puts it in its place. */
  function getDataList(): Promise<void> {
    const next = pages.value.length + 1
    return fetchPages(Math.min(firstAsked, next), Math.min(pageParams.value.current, next))
  }

  /** Fetches all pages that stand: a record has gone, or others have moved. */
  const reload = (): Promise<void> => fetchPages(1, pages.value.length || 1)

  /**
   * Brings all that stands up to date in one request that nobody notices: rows keep their page, new ones join
   * their neighbours. It gives way to every other request, and makes up for one that failed.
   */
  async function refresh(): Promise<void> {
    if (!['ready', 'failed'].includes(state.value)) return
    const isLatest = newQuestion()
    const asked = { current: 1, size: size * Math.max(pages.value.length, 1) }
    const reply = await orNothing(load(asked, true))
    if (!isLatest() || !reply || reply === 'refused') return
    const pageOf = new Map(pages.value.flatMap((page, index) => page.map(({ id }) => [id, index] as const)))
    const fresh: Row[][] = pages.value.length ? pages.value.map(() => []) : [[]]
    let place = 0
    for (const record of withChanges(reply.records)) {
      place = Math.max(place, pageOf.get(record.id) ?? 0)
      fresh[place]!.push(record)
    }
    arrived?.(reply)
    pages.value = fresh
    total.value = reply.total
    hasMore.value = reply.records.length < reply.total
    hasGap = hasDropped()
    settle()
  }

  /** Goes up whenever the list starts anew: it is then shown from its top. */
  const starts = shallowRef(0)

  function restart(): Promise<void> {
    starts.value++
    return fetchPages(1)
  }

  /** Starts anew with rows of another kind, for which those that stand can't stand in. */
  function startOver(): Promise<void> {
    pages.value = []
    return restart()
  }

  async function loadMore(): Promise<void> {
    if (state.value !== 'ready' || !hasMore.value) return
    const next = pages.value.length + 1
    await fetchPages(hasGap ? 1 : next, next)
  }

  let open = true
  if (getCurrentScope()) onScopeDispose(() => (open = false))

  const askAnew = debounce(() => {
    if (open) void restart()
  }, SEARCH_PAUSE)

  /** Asks another question, once the changes have paused: the rows are no longer what the screen says. */
  function searchData(): void {
    // no answer to the question before counts any more
    newRequest()
    state.value = 'loading'
    isOutdated.value = true
    askAnew()
  }

  function applyChange(change: RowChange<Row>): void {
    changes.push(change)
    pages.value = pages.value.map(page =>
      page.some(({ id }) => id === change.id) ? withChanges(page) : page,
    )
  }

  /** Changes one row where it stands. `stored` ends when the server knows of it, too. */
  function replaceRow(id: string, change: (row: Row) => Row, stored?: Promise<unknown>): void {
    const entry = { id, change, isStored: !stored }
    applyChange(entry)
    if (stored) void orNothing(stored).then(() => (entry.isStored = true))
  }

  /** The server has none any more. */
  function dropRow(id: string): void {
    applyChange({ id, isStored: true })
    hasGap = true
  }

  return {
    pages,
    rows,
    total,
    state,
    starts,
    hasMore,
    isOutdated,
    pageParams,
    getDataList,
    reload,
    refresh,
    restart,
    startOver,
    searchData,
    loadMore,
    replaceRow,
    dropRow,
  }
}

export type PagedList<Row extends { id: string }> = ReturnType<typeof usePagedList<Row>>
