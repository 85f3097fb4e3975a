import { effectScope } from 'vue'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { usePagedList, type PageParams, type PageReply } from './pagedList'

interface Row {
  id: string
  isStarred?: boolean
}

/** A server that holds so many rows, and a list that reads them. */
function listOf(count: number, options: { keeps?: boolean } = {}) {
  const server = { count, refuses: false, lost: false, from: 0 }
  const load = vi.fn(async ({ current, size }: PageParams): Promise<PageReply<Row>> => {
    if (server.lost) throw new Error('no line')
    if (server.refuses) return 'refused'
    const all = Array.from({ length: server.count }, (_, index) => ({ id: String(server.from + index) }))
    return { records: all.slice((current - 1) * size, current * size), total: server.count }
  })
  const scope = effectScope()
  return { server, load, scope, list: scope.run(() => usePagedList({ load, ...options }))! }
}
const ids = (rows: Row[]) => rows.map(({ id }) => Number(id))
const upTo = (count: number) => Array.from({ length: count }, (_, index) => index)

afterEach(() => vi.useRealTimers())

it('goes on page by page until all rows are there', async () => {
  const { list, load } = listOf(47)
  await list.restart()
  await list.loadMore()
  await list.loadMore()
  await list.loadMore()
  expect(ids(list.rows.value)).toEqual(upTo(47))
  expect([list.total.value, load.mock.calls.length]).toEqual([47, 3])

  const [first] = list.pages.value
  await list.getDataList()
  expect(ids(list.rows.value)).toEqual(upTo(47))
  expect(list.pages.value[0]).toBe(first)
})

it('takes a page without its list for an empty one', async () => {
  const list = usePagedList<Row>({ load: async () => ({ total: 0 }) })
  await list.restart()
  expect([list.state.value, list.rows.value]).toEqual(['ready', []])
})

it('goes on past the total for as long as the server says that more follows', async () => {
  const page = (current: number) => ({ records: [{ id: String(current) }], total: 1, goesOn: current < 3 })
  const list = usePagedList<Row>({ load: async ({ current }) => page(current) })
  await list.restart()
  for (let more = 0; more < 3; more++) await list.loadMore()
  expect(ids(list.rows.value)).toEqual([1, 2, 3])
})

it('drops an answer that comes after a newer question', async () => {
  const answers: ((page: PageReply<Row>) => void)[] = []
  const arrived = vi.fn()
  const list = usePagedList<Row>({ load: () => new Promise(resolve => answers.push(resolve)), arrived })
  const older = list.restart()
  const newer = list.restart()
  answers[1]!({ records: [{ id: 'new' }], total: 1 })
  answers[0]!({ records: [{ id: 'old' }], total: 1 })
  await Promise.all([older, newer])
  expect(list.rows.value).toEqual([{ id: 'new' }])
  expect(arrived.mock.calls).toEqual([[{ records: [{ id: 'new' }], total: 1 }]])
})

it('holds what the user has changed over answers that do not know of it', async () => {
  const answers: (() => void)[] = []
  const load = () =>
    new Promise<PageReply<Row>>(resolve =>
      answers.push(() => resolve({ records: [{ id: 'a' }, { id: 'b' }], total: 2 })),
    )
  const list = usePagedList<Row>({ load })
  const shown = () => list.rows.value.map(({ id, isStarred }) => (isStarred ? `${id}*` : id)).join('')
  const answered = async (question: Promise<void>, meanwhile = () => {}) => {
    meanwhile()
    answers.at(-1)!()
    await question
    return shown()
  }
  await answered(list.restart())

  let store = () => {}
  const stored = new Promise<void>(resolve => (store = resolve))
  list.replaceRow('a', row => ({ ...row, isStarred: true }), stored)
  expect(shown()).toBe('a*b')
  expect(await answered(list.reload(), store)).toBe('a*b')
  expect(await answered(list.refresh(), () => list.dropRow('b'))).toBe('a')
  // by now the server knows better
  expect(await answered(list.reload())).toBe('ab')
})

it('misses no row where one has gone while the list was brought up to date', async () => {
  const { list, server } = listOf(50)
  await list.restart()
  const late = list.refresh()
  list.dropRow('0')
  server.from = 1
  server.count = 49
  await late
  await list.loadMore()
  expect(ids(list.rows.value)).toEqual(upTo(41).slice(1))
})

it('asks again for all that did not come', async () => {
  const { list, server } = listOf(50)
  await list.restart()
  await list.loadMore()
  server.lost = true
  server.from = 1
  await list.reload()
  server.lost = false
  await list.getDataList()
  expect(ids(list.rows.value)).toEqual(upTo(41).slice(1))
})

it('keeps its rows and its place over a lost connection, and empties on a refusal', async () => {
  const { list, server } = listOf(50)
  await list.restart()
  server.lost = true
  await list.loadMore()
  expect([list.state.value, list.rows.value.length]).toEqual(['failed', 20])
  server.lost = false
  await list.getDataList()
  expect(ids(list.rows.value)).toEqual(upTo(40))
  server.refuses = true
  await list.loadMore()
  expect([list.state.value, list.rows.value.length]).toEqual(['failed', 0])
  server.refuses = false
  await list.getDataList()
  expect(ids(list.rows.value)).toEqual(upTo(20))
})

it('comes by itself once the line is back, and goes on where it stood', async () => {
  const { list, server } = listOf(50)
  server.lost = true
  await list.restart()
  await list.refresh()
  expect(list.state.value).toBe('failed')
  server.lost = false
  await list.refresh()
  server.lost = true
  await list.loadMore()
  server.lost = false
  await list.refresh()
  await list.loadMore()
  expect([list.state.value, ids(list.rows.value)]).toEqual(['ready', upTo(40)])
})

it('misses no row where others have gone from the pages before', async () => {
  const { list, server } = listOf(50)
  await list.restart()
  server.from = 1
  server.count = 49
  list.dropRow('0')
  await list.loadMore()
  expect(ids(list.rows.value)).toEqual(upTo(41).slice(1))
})

it('loses a record that has gone, and no other', async () => {
  const { list, server } = listOf(50)
  await list.restart()
  await list.loadMore()
  server.from = 1
  await list.reload()
  expect(ids(list.rows.value)).toEqual(upTo(41).slice(1))
  await list.loadMore()
  expect(ids(list.rows.value)).toEqual(upTo(51).slice(1))
})

it('leaves each row on its page when others have come above it', async () => {
  const { list, server } = listOf(50)
  await list.restart()
  await list.loadMore()
  Object.assign(server, { from: -1, count: 51 })
  await list.reload()
  expect(list.pages.value.map(ids)).toEqual([[-1, ...upTo(20)], upTo(39).slice(20)])
})

it.each([1, 12])(
  'leaves the others on their pages when %i of a later one have moved to the top',
  async count => {
    const { list, load } = listOf(60)
    await list.restart()
    await list.loadMore()
    await list.loadMore()
    const [before, top, after] = [upTo(40), upTo(40 + count).slice(40), upTo(60).slice(40 + count)]
    const moved = [...top, ...before, ...after].map(id => ({ id: String(id) }))
    load.mockImplementation(async ({ current, size }) => ({
      records: moved.slice((current - 1) * size, current * size),
      total: 60,
    }))
    await list.reload()
    expect(list.pages.value.map(ids)).toEqual([[...top, ...upTo(20)], before.slice(20), after])
  },
)

it('misses no row where one has gone between the answers to a reload', async () => {
  const { list, server, load } = listOf(50)
  await list.restart()
  await list.loadMore()
  const answer = load.getMockImplementation()!
  load.mockImplementationOnce(page => {
    const reply = answer(page)
    Object.assign(server, { from: 1, count: 49 })
    return reply
  })
  await list.reload()
  await list.loadMore()
  expect(ids(list.rows.value).sort((one, other) => one - other)).toEqual(upTo(50))
})

it('misses no row where another goes whenever it asks, and believes no totals that never agree', async () => {
  const { list, server, load } = listOf(90)
  await list.restart()
  await list.loadMore()
  const answer = load.getMockImplementation()!
  const takeFirst = () => Object.assign(server, { from: server.from + 1, count: server.count - 1 })
  takeFirst()
  await list.loadMore()
  load.mockImplementation(page => {
    const reply = answer(page)
    if (page.current === 3 && server.from === 1) takeFirst()
    return reply
  })
  while (list.hasMore.value) await list.loadMore()
  expect(ids(list.rows.value).sort((one, other) => one - other)).toEqual(upTo(90))

  load.mockImplementation(async page => {
    const reply = await answer(page)
    return reply === 'refused' ? reply : { ...reply, total: 90 - page.current }
  })
  await list.reload()
  load.mockClear()
  while (list.hasMore.value) await list.loadMore()
  expect(load.mock.calls.map(([{ current }]) => current)).toEqual([1, 2, 3, 4, 5])
})

it('asks for three pages at a time, and for no more of them once something else is wanted', async () => {
  const answers: (() => void)[] = []
  const asked: number[] = []
  const list = usePagedList<Row>({
    load: ({ current }) => {
      asked.push(current)
      return new Promise(resolve =>
        answers.push(() => resolve({ records: [{ id: String(current) }], total: 200 })),
      )
    },
  })
  const answerAll = () => answers.splice(0).forEach(answer => answer())
  for (let page = 0; page < 8; page++) {
    const more = page ? list.loadMore() : list.restart()
    answerAll()
    await more
  }
  asked.length = 0
  const outdated = list.reload()
  expect(asked).toEqual([1, 2, 3])
  answers.shift()!()
  await vi.waitFor(() => expect(asked).toEqual([1, 2, 3, 4]))
  const wanted = list.restart()
  expect(asked).toEqual([1, 2, 3, 4, 1])
  answerAll()
  await Promise.all([outdated, wanted])
  expect([asked.length, ids(list.rows.value)]).toEqual([5, [1]])
})

it('shows no row twice where rows move between pages, and keeps them over a refusal', async () => {
  const { list, server } = listOf(47, { keeps: true })
  await list.restart()
  server.from = -3
  await list.loadMore()
  expect(ids(list.rows.value)).toEqual(upTo(37))
  await list.getDataList()
  expect(ids(list.rows.value)).toEqual(upTo(37))
  server.refuses = true
  await list.loadMore()
  expect(list.rows.value).toHaveLength(37)
})

describe('where a row has left the list of what is starred', () => {
  const nothing = () => {}
  /** Whoever waits for a promise that is kept has heard of it then. */
  const turn = () => new Promise(resolve => setTimeout(resolve))

  /** The user has just taken off the first star: it is `stored`, and the phone is `told` of it. */
  async function unstarFirst(count: number) {
    const starred = upTo(count)
    const server = {
      beforeSecondPage: nothing,
      remove: (id: number) => starred.splice(starred.indexOf(id), 1),
    }
    const list = usePagedList<Row>({
      load: async ({ current, size }) => {
        if (current === 2) server.beforeSecondPage()
        const records = starred.slice((current - 1) * size, current * size).map(id => ({ id: String(id) }))
        return { records, total: starred.length }
      },
    })
    await list.restart()
    let tell = nothing
    const stored = new Promise<void>(resolve => (tell = resolve))
    list.replaceRow('0', row => ({ ...row, isStarred: false }), stored)
    const removeBetween = () => {
      server.beforeSecondPage = () => {
        server.beforeSecondPage = nothing
        server.remove(0)
      }
    }
    return { list, server, tell, removeBetween }
  }

  it.each<[string, (setting: Awaited<ReturnType<typeof unstarFirst>>) => unknown, number?]>([
    ['stored before it was asked for', ({ server, tell }) => (server.remove(0), tell())],
    ['stored between two answers', ({ removeBetween }) => removeBetween()],
    [
      'stored after the list was brought up to date',
      ({ list, removeBetween }) => (removeBetween(), list.refresh()),
    ],
    ['refused', ({ tell }) => tell()],
    [
      'taken by somebody else',
      async ({ list, removeBetween, tell }) => {
        tell()
        await turn()
        await list.reload()
        removeBetween()
      },
    ],
    [
      'beside one that was deleted',
      ({ list, server, removeBetween }) => {
        removeBetween()
        server.remove(1)
        list.dropRow('1')
      },
      1,
    ],
  ])('the next page brings all others once, below those that stand: %s', async (_, happen, gone) => {
    for (const count of [25, 55]) {
      const setting = await unstarFirst(count)
      const { list, tell } = setting
      const scrollDown = async () => {
        while (list.hasMore.value) await list.loadMore()
      }
      await happen(setting)
      await scrollDown()
      tell()
      await turn()
      await scrollDown()
      const shown = ids(list.rows.value)
      const all = upTo(count).filter(id => id !== gone)
      expect([...shown].sort((one, other) => one - other)).toEqual(all)
      expect(shown.slice(0, 19)).toEqual(all.slice(0, 19))
    }
  })
})

it('keeps all of its rows where one of the pages is refused', async () => {
  let refused = 0
  const list = usePagedList<Row>({
    keeps: true,
    load: async ({ current }) =>
      current === refused ? 'refused' : { records: [{ id: String(current) }], total: 40 },
  })
  await list.restart()
  await list.loadMore()
  refused = 2
  await list.reload()
  expect(ids(list.rows.value)).toEqual([1, 2])
})

it('shows each row that has no id', async () => {
  const list = usePagedList<Row>({ load: async () => ({ records: [{ id: '' }, { id: '' }], total: 40 }) })
  await list.restart()
  await list.loadMore()
  expect(list.rows.value).toHaveLength(4)
})

it('asks once for changes that follow each other, and not at all when the screen has gone', async () => {
  vi.useFakeTimers()
  const { list, load, scope } = listOf(3)
  list.searchData()
  list.searchData()
  await vi.advanceTimersByTimeAsync(120)
  expect(load).toHaveBeenCalledTimes(1)
  list.searchData()
  scope.stop()
  await vi.advanceTimersByTimeAsync(120)
  expect(load).toHaveBeenCalledTimes(1)
})

it('holds rows of an earlier question only until it knows the answer to the new one', async () => {
  vi.useFakeTimers()
  const { list, server } = listOf(3, { keeps: true })
  await list.restart()
  const late = list.reload()
  list.searchData()
  await late
  expect([list.isOutdated.value, list.rows.value.length]).toEqual([true, 3])
  server.refuses = true
  await vi.advanceTimersByTimeAsync(120)
  expect([list.state.value, list.rows.value.length]).toEqual(['failed', 0])
  server.refuses = false
  await list.getDataList()
  expect([list.isOutdated.value, list.rows.value.length]).toEqual([false, 3])
})
