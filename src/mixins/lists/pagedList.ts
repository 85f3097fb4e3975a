/**
 * A list that comes page by page. A reply counts only for the request that is still wanted; a page's number
 * goes up once the page has arrived.
 */
import { computed, getCurrentScope, onScopeDispose, shallowRef } from 'vue'
import { bodyOf, hasWorked, Refused, type PageResult, type Reply } from '@/common/reply'
import { latestOnly, orNothing, reportMistake } from '@/util/requests'
import { atMost, debounce } from '@/util/timing'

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

type Sent<Row, Beside> = Omit<Page<Row, Beside>, 'records'> & Partial<Pick<Page<Row>, 'records'>>

/** A refusal has been told to the user by whoever asked. */
export type PageReply<Row, Beside = unknown> = Sent<Row, Beside> | 'refused'

/** What a reply brings of a list: without data there are no rows. */
export function pageOf<Row>(reply: Reply<PageResult<Row>>, succeeded = hasWorked): PageReply<Row> {
  const body = bodyOf(reply)
  return succeeded(body) ? (body.data ?? { total: 0 }) : 'refused'
}

export type ListState = 'idle' | 'loading' | 'loadingMore' | 'ready' | 'failed'

export interface PagedListOptions<Row, Beside> {
  /** Quietly when no user waits for it, who is not told of a failure then. */
  load: (page: PageParams, isQuiet?: boolean) => Promise<PageReply<Row, Beside>>
  /** Told of the pages that count: one that comes too late changes nothing on the screen. */
  arrived?: (page: Page<Row, Beside>) => void
  size?: number
  /** A refusal leaves the rows that stand. */
  keeps?: boolean
}

/** Changes that follow each other faster than this ask once. */
const SEARCH_PAUSE = 120
/** So many pages are asked for at a time: what else the user wants comes through beside them. */
const AT_ONCE = 3

/** What has become of a row. */
interface RowChange<Row> {
  id: string
  /** Missing where the row has gone. */
  change?: (row: Row) => Row
  isStored: boolean
}

/** How the rows stand to those of the server, as its latest answer has it. */
interface Standing {
  total: number
  /** The total counts all rows: the server does not tell by itself whether more follow. */
  isCounted: boolean
  /** The server has pages that were not asked for. */
  hasNext: boolean
  /** Its pages told of different totals. */
  differed: boolean
  /** Rows may have left the server's answer, and those behind them have moved up: some into pages that stand. */
  hasGap: boolean
  /** One has left between the answers that make up the list: another one may have slipped through. */
  isTorn: boolean
}

const nothingKnown: Standing = {
  total: 0,
  isCounted: false,
  hasNext: false,
  differed: false,
  hasGap: false,
  isTorn: false,
}

/** An answer without what is known already. Rows without an id can't be told apart: they all stand. */
function newRows<Row extends { id: string }>(records: Row[], known: Set<string>): Row[] {
  return records.filter(row => row && (!row.id || (!known.has(row.id) && known.add(row.id))))
}

export function usePagedList<Row extends { id: string }, Beside = unknown>({
  load: request,
  arrived,
  size = 20,
  keeps = false,
}: PagedListOptions<Row, Beside>) {
  /** Page by page, so that rows which stand keep still when others come. */
  const pages = shallowRef<Row[][]>([])
  const state = shallowRef<ListState>('idle')
  /** The page that was asked for last, and whether it was to follow those that stand. */
  const pageParams = shallowRef<PageParams>({ current: 1, size })
  let wasNext = false

  const rows = computed(() => pages.value.flat())
  /** Another question was asked since: the rows stand until its answer comes, and go when it does not. */
  const isOutdated = shallowRef(false)

  const newRequest = latestOnly()
  /** They hold over the answer that is under way, which may not know of them. */
  let changes: RowChange<Row>[] = []
  /** So many changes are on their way to the server. */
  const unstored = shallowRef(0)

  const standing = shallowRef(nothingKnown)
  const hasMore = computed(() => standing.value.hasNext || (standing.value.isTorn && !unstored.value))

  function newQuestion(): () => boolean {
    changes = changes.filter(({ isStored }) => !isStored)
    return newRequest()
  }

  async function load(page: PageParams, isQuiet?: boolean): Promise<Page<Row, Beside>> {
    const reply = await request(page, isQuiet)
    if (reply === 'refused') throw new Refused()
    return { ...reply, records: reply.records ?? [] }
  }

  /** Those that have not been asked for when nobody wants them any more never are. */
  function loadPages(first: number, last: number, isWanted: () => boolean): Promise<Page<Row, Beside>[]> {
    const inTurn = atMost(AT_ONCE)
    const pages = Array.from({ length: last - first + 1 }, (_, index) => first + index)
    return Promise.all(
      pages.map(current =>
        inTurn(async () => {
          if (!isWanted()) throw new Error('Nobody waits for this page')
          return load({ current, size })
        }),
      ),
    )
  }

  /** Rows as the user has left them. */
  const withChanges = (records: Row[], made = changes): Row[] =>
    made.reduce(
      (rows, { id, change }) =>
        change ? rows.map(row => (row.id === id ? change(row) : row)) : rows.filter(row => row.id !== id),
      records,
    )

  /** So many pages of an answer that takes the place of all: rows keep their page, new ones join their neighbours. */
  function renewed(records: Row[], count: number): Row[][] {
    const pageOf = new Map(pages.value.flatMap((page, index) => page.map(({ id }) => [id, index] as const)))
    const rows = newRows(withChanges(records), new Set())
    return Array.from({ length: count }, (_, page) => {
      if (page === count - 1) return rows
      // it ends where most rows stand on their own side of its end: whatever has moved takes nobody along
      let [lead, most, end] = [0, 0, 0]
      rows.forEach(({ id }, index) => {
        const own = pageOf.get(id)
        if (own !== undefined) lead += own > page ? -1 : 1
        if (lead >= most) [most, end] = [lead, index + 1]
      })
      return rows.splice(0, end)
    })
  }

  /** Those that stand keep still when the next one comes, which brings what they lack. */
  function extended(answers: Page<Row>[], last: number): Row[][] {
    const known = new Set(pages.value.flat().map(({ id }) => id))
    const first = last - answers.length + 1
    const fresh = answers.flatMap(({ records }, index) => {
      const rows = newRows(withChanges(records), known)
      // what has no id stands there already
      return first + index > pages.value.length ? rows : rows.filter(({ id }) => id)
    })
    const merged = [...pages.value]
    merged[last - 1] = [...(merged[last - 1] ?? []), ...fresh]
    return merged
  }

  /** Asks for all pages anew or for the next one, which brings along what has moved up into those before it. */
  async function fetchPages(last: number, isNext = false): Promise<void> {
    const isLatest = newQuestion()
    const first = isNext && !standing.value.hasGap ? last : 1
    pageParams.value = { current: last, size }
    wasNext = isNext
    state.value = isNext && last > 1 ? 'loadingMore' : 'loading'
    try {
      const answers = await loadPages(first, last, isLatest)
      if (!isLatest()) return
      const newest = answers.at(-1)!
      for (const answer of isNext ? [newest] : answers) arrived?.(answer)
      const records = answers.flatMap(({ records }) => records)
      pages.value = isNext ? extended(answers, last) : renewed(records, last)
      settle(answers, last, newest.records.length > 0 && (newest.goesOn || last * size < newest.total))
    } catch (error) {
      reportMistake(error)
      if (isLatest()) fail(error instanceof Refused && !keeps)
    }
  }

  /** These have come, the page `last` at the end. Those before them stand from earlier. */
  function settle(answers: Page<Row>[], last: number, hasNext = false): void {
    const { total, goesOn } = answers.at(-1)!
    const before = standing.value
    // somebody else may have taken a row out of the pages before
    const hasShrunk = last > answers.length && before.isCounted && total < before.total
    // or moved one between two answers; totals that never agree are asked about once
    const differed = answers.some(answer => answer.total !== total)
    const hasGap = hasShrunk || (differed && !before.differed) || changes.length > 0
    standing.value = { total, isCounted: !goesOn, hasNext, differed, hasGap, isTorn: hasGap && last > 1 }
    isOutdated.value = false
    state.value = 'ready'
  }

  function fail(isEmptied: boolean): void {
    // what was to come with it is no longer wanted
    newRequest()
    if (isEmptied || isOutdated.value) pages.value = []
    state.value = 'failed'
  }

  /** Fetches again what was asked for last, and puts it in its place. */
  const getDataList = (): Promise<void> =>
    fetchPages(Math.min(pageParams.value.current, pages.value.length + 1), wasNext)

  /** Asks again for what did not come. */
  const retry = (): unknown => state.value === 'failed' && getDataList()

  /** Fetches all pages that stand: a record has gone, or others have moved. */
  const reload = (): Promise<void> => fetchPages(pages.value.length || 1)

  /**
   * Brings all that stands up to date in one request that nobody notices: rows keep their page, new ones join
   * their neighbours. It gives way to every other request, and makes up for one that failed.
   */
  async function refresh(): Promise<void> {
    if (!['ready', 'failed'].includes(state.value)) return
    const isLatest = newQuestion()
    const asked = { current: 1, size: size * Math.max(pages.value.length, 1) }
    const reply = await orNothing(load(asked, true))
    if (!isLatest() || !reply) return
    arrived?.(reply)
    pages.value = renewed(reply.records, Math.max(pages.value.length, 1))
    settle([reply], 1, reply.records.length < reply.total)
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
    await fetchPages(pages.value.length + (standing.value.hasNext ? 1 : 0), true)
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
    standing.value = { ...standing.value, hasGap: true }
    pages.value = pages.value.map(page =>
      page.some(({ id }) => id === change.id) ? withChanges(page, [change]) : page,
    )
  }

  /**
   * Changes one row where it stands, whether or not the list would hold it still. `stored` ends when the server knows
   * of it, too.
   */
  function replaceRow(id: string, change: (row: Row) => Row, stored?: Promise<unknown>): void {
    const entry = { id, change, isStored: !stored }
    applyChange(entry)
    if (!stored) return
    unstored.value++
    void orNothing(stored).then(() => {
      entry.isStored = true
      unstored.value--
    })
  }

  /** The server has none any more. */
  const dropRow = (id: string): void => applyChange({ id, isStored: true })

  return {
    pages,
    rows,
    total: computed(() => standing.value.total),
    state,
    starts,
    hasMore,
    isOutdated,
    pageParams,
    getDataList,
    retry,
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
