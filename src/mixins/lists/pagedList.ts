/**
 * A list that comes page by page. A reply counts only for the request that is still wanted; a page's number
 * goes up once the page has arrived.
 */
import { computed, getCurrentScope, onScopeDispose, shallowRef } from 'vue'
import { Refused } from '@/common/reply'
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
  const total = shallowRef(0)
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
  /** Rows may have left the server's answer, and those behind them have moved up: some into pages that stand. */
  let hasGap = false
  /** So many rows there were at the latest answer; none where the server itself told that more follows. */
  let counted = 0
  /** The latest answers told of different totals. */
  let differed = false
  /** So many changes are on their way to the server. */
  const unstored = shallowRef(0)

  /** The server has pages that were not asked for. */
  const hasNext = shallowRef(false)
  /** A row has left between the answers that make up the list: another one may have slipped through. */
  const isTorn = shallowRef(false)
  const hasMore = computed(() => hasNext.value || (isTorn.value && !unstored.value))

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

  /** The rows of an answer as the user has left them. */
  const withChanges = (records: Row[]): Row[] =>
    changes.reduce(
      (rows, { id, change }) =>
        change ? rows.map(row => (row.id === id ? change(row) : row)) : rows.filter(row => row.id !== id),
      records,
    )

  /** The pages of an answer, the last of them being `last`. Those that stand keep still when it brings the next. */
  function merge(replies: Page<Row>[], last: number, isNext: boolean): Row[][] {
    const standing = isNext ? pages.value : []
    const known = new Set(standing.flat().map(({ id }) => id))
    const merged = [...standing]
    for (const [index, { records }] of replies.entries()) {
      const current = last - replies.length + index + 1
      const fresh = newRows(withChanges(records), known)
      const place = (isNext ? last : current) - 1
      merged[place] = [
        ...(merged[place] ?? []),
        // what has no id stands there already
        ...(current > standing.length ? fresh : fresh.filter(({ id }) => id)),
      ]
    }
    return merged
  }

  /** Asks for all pages anew or for the next one, which brings along what has moved up into those before it. */
  async function fetchPages(last: number, isNext = false): Promise<void> {
    const isLatest = newQuestion()
    const first = isNext && !hasGap ? last : 1
    pageParams.value = { current: last, size }
    wasNext = isNext
    state.value = isNext && last > 1 ? 'loadingMore' : 'loading'
    try {
      const answers = await loadPages(first, last, isLatest)
      if (!isLatest()) return
      const newest = answers.at(-1)!
      for (const answer of isNext ? [newest] : answers) arrived?.(answer)
      pages.value = merge(answers, last, isNext)
      const goesOn = newest.records.length > 0 && (newest.goesOn || last * size < newest.total)
      // somebody else may have taken a row out of the pages before
      const hasShrunk = first > 1 && newest.total < counted
      // or moved one between two answers; totals that never agree are asked about once
      const differs = answers.some(({ total }) => total !== newest.total)
      const hasMoved = differs && !differed
      differed = differs
      settle(newest, goesOn, last > 1, hasShrunk || hasMoved)
    } catch (error) {
      reportMistake(error)
      if (isLatest()) fail(error instanceof Refused && !keeps)
    }
  }

  function settle(answer: Page<Row>, goesOn: boolean, isPieced = false, hasShrunk = false): void {
    total.value = answer.total
    counted = answer.goesOn ? 0 : answer.total
    hasNext.value = goesOn
    hasGap = hasShrunk || changes.length > 0
    isTorn.value = hasGap && isPieced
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
    const pageOf = new Map(pages.value.flatMap((page, index) => page.map(({ id }) => [id, index] as const)))
    const fresh: Row[][] = pages.value.length ? pages.value.map(() => []) : [[]]
    let place = 0
    for (const record of newRows(withChanges(reply.records), new Set())) {
      place = Math.max(place, pageOf.get(record.id) ?? 0)
      fresh[place]!.push(record)
    }
    arrived?.(reply)
    pages.value = fresh
    settle(reply, reply.records.length < reply.total)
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
    await fetchPages(pages.value.length + (hasNext.value ? 1 : 0), true)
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
    hasGap = true
    pages.value = pages.value.map(page =>
      page.some(({ id }) => id === change.id) ? withChanges(page) : page,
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
    total,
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
