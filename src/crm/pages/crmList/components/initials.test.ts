import { expect, it, vi } from 'vitest'
import { crmApi } from '@/api/crm'
import type { ListQuery } from '@/common/reply'
import type { GeneralRecord } from './generalKinds'
import { useInitials } from './initials'

/** Answers pages of three, as the server does: the first one begins with the letter that is asked for. */
function listOf(names: string) {
  const rows = () => [...names].map(name => ({ id: name, nameInitial: name[0] }) as GeneralRecord)
  const ask = async ({ initial, current = 1, size = 3 }: ListQuery) => {
    const begin = initial ? names.indexOf(String(initial)) : 0
    const page = initial ? Math.floor(begin / size) + 1 : current
    const records = rows().slice((page - 1) * size, page * size)
    const data = {
      records: initial ? records.slice(begin % size) : records,
      current: page,
      total: names.length,
    }
    return { code: 200, data } as never
  }
  return { ask, remove: (name: string) => (names = names.replace(name, '')) }
}

it('leaves nobody out when the letter moves to the page before, since a customer above it has gone', async () => {
  const { ask, remove } = listOf('ABCSTUVWXYZ')
  const initials = useInitials(ask)
  initials.begin('S')
  const load = async () => {
    const pages = await Promise.all([1, 2, 3].map(current => initials.request({ current, size: 3 })))
    return pages.flatMap(({ data }) => data!.records!.map(({ id }) => id)).join('')
  }
  expect(await load()).toBe('STUVWXYZ')
  remove('B')
  expect(await load()).toBe('STUVWXYZ'.slice(0, 7))
})

it('has no letters at the edge before the first rows where the server refuses them, and asks again with a letter', async () => {
  const { ask } = listOf('ABC')
  const letters = vi.spyOn(crmApi, 'getInitialList').mockResolvedValue({ data: { code: 500 } } as never)
  let answer = () => {}
  const initials = useInitials(query => new Promise(resolve => (answer = () => resolve(ask(query)))))
  const rows = initials.request({ current: 1, size: 3 })
  await new Promise(resolve => setTimeout(resolve))
  expect(initials.letters.value).toEqual([])
  answer()
  await rows
  await vi.waitFor(() => expect(initials.letters.value).toBeUndefined())

  letters.mockResolvedValue({ data: { code: 200, data: ['A', 'B', 'C'] } } as never)
  initials.begin('B')
  void initials.request({ current: 1, size: 3 })
  await vi.waitFor(() => expect(initials.letters.value).toEqual(['A', 'B', 'C']))
})
