/*
 * Runs one set of branches through different filters and compares each result as short texts of
 * branch id and member names.
 */
import { expect, it } from 'vitest'
import { filterOrganize, type PeopleFilter } from './filterOrganize'

const member = (userId: string, roleId: string) => ({
  userId,
  userFormValueVo: { name: `员工${userId}`, roleId },
})

const branches = [
  { id: 'A', name: '华东', userBranchVoList: [member('1', 'sales'), member('2', 'lead')] },
  { id: 'B', name: '华南', userBranchVoList: [member('3', 'sales'), member('4', 'service')] },
  { id: 'C', name: '筹备中' },
]

// In the third row B is offered whole, so its service member stays; A keeps only its sales member;
// C stays although it has no members.
it.each<[PeopleFilter, string[]]>([
  [{}, ['A:员工1,员工2', 'B:员工3,员工4', 'C:']],
  [{ user: ['2'] }, ['A:员工2']],
  [{ branch: ['B', 'C'], role: ['sales'] }, ['A:员工1', 'B:员工3,员工4', 'C:']],
  [{ role: ['boss'] }, []],
])('%j offers %j', (filter, offered) => {
  const shown = filterOrganize(branches, filter).map(
    ({ id, userBranchVoList }) => `${id}:${userBranchVoList.map(({ name }) => name)}`,
  )
  expect(shown).toEqual(offered)
})
