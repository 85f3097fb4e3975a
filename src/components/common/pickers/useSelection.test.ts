import { ref } from 'vue'
import { expect, it } from 'vitest'
import { useSelection } from './useSelection'

const branches = [
  { id: 'a', name: '销售部' },
  { id: 'b', name: '客服部' },
  { id: 'c', name: '财务部' },
]

it('keeps ids as they were chosen, and names and records as they are listed', () => {
  const given = ref(['left', 'c'])
  const { ids, names, records, choose, restore } = useSelection({
    items: () => branches,
    given: () => given.value,
  })
  choose('b')
  choose('a')
  choose('c')
  expect(ids.value).toEqual(['left', 'b', 'a'])
  expect(names.value).toBe('销售部、客服部')
  expect(records.value).toEqual([branches[0], branches[1]])

  expect(given.value).toEqual(['left', 'c'])
  restore()
  expect(ids.value).toEqual(['left', 'c'])
})

it('lets one choice take the place of the other', () => {
  const { ids, choose } = useSelection({ items: () => branches, given: () => ['a'], multiple: () => false })
  choose('b')
  choose('b')
  expect(ids.value).toEqual(['b'])
})
