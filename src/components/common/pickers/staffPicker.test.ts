import { describe, expect, it } from 'vitest'
import type { Branch } from '@/api/types'
import { limitedStaff, staffOf, type BranchNode } from './staff'
import { useStaffPicker, type StaffPickerOptions } from './useStaffPicker'

const person = (userId: string, name: string, roleId = '') => ({
  userId,
  userFormValueVo: { name, nameLower: name.toLowerCase(), roleId },
})

/** 销售部 with 华东组 below it, and 服务部. 陈默 works in both; nobody works in 档案室. */
const branches: Branch[] = [
  {
    id: 'sales',
    name: '销售部',
    parentId: '0',
    userBranchVoList: [person('1', '林晓彤'), person('2', '陈默')],
  },
  { id: 'east', name: '华东组', parentId: 'sales', userBranchVoList: [person('3', 'Amy', 'lead')] },
  {
    id: 'service',
    name: '服务部',
    parentId: '0',
    userBranchVoList: [person('2', '陈默'), person('4', '赵一鸣')],
  },
  { id: 'archive', name: '档案室', parentId: '-1' },
  { id: 'lost', name: '旧部门', parentId: 'gone', userBranchVoList: [person('5', '钱多')] },
]

function open({ ownBranch = '', ...options }: Partial<StaffPickerOptions> & { ownBranch?: string } = {}) {
  const picker = useStaffPicker(() => ({ multiple: true, given: [], ...options }))
  picker.start(ownBranch)
  picker.offer(staffOf(branches))
  const branch = (name: string): BranchNode => picker.branches.value.find(node => node.name === name)!
  return {
    ...picker,
    branch,
    branchNames: () => picker.branches.value.map(({ name }) => name),
    userIds: () => picker.users.value.map(({ id }) => id),
    states: () => picker.branches.value.map(picker.stateOf),
  }
}

describe('walking through the departments', () => {
  it('goes down level by level, and on the way back ends with everybody at the top', () => {
    const picker = open()
    expect(picker.branchNames()).toEqual(['销售部', '服务部', '档案室'])
    expect(picker.userIds()).toEqual([])
    picker.openBranch(picker.branch('销售部'))
    picker.openBranch(picker.branch('华东组'))
    expect(picker.userIds()).toEqual(['3'])
    expect(picker.goUp()).toBe(true)
    expect([picker.branchNames(), picker.userIds()]).toEqual([['华东组'], ['1', '2']])
    expect(picker.goUp()).toBe(true)
    expect(picker.userIds()).toEqual(['1', '2', '3', '4', '5'])
    expect(picker.goUp()).toBe(false)
    expect(picker.branchId.value).toBe('east')
  })

  it.each([
    { ownBranch: '', users: ['1', '2', '3', '4', '5'], isBelow: false },
    { ownBranch: 'all', users: ['1', '2', '3', '4', '5'], isBelow: false },
    { ownBranch: 'service', users: ['2', '4'], isBelow: true },
    { ownBranch: 'lost', users: ['5'], isBelow: true },
  ])('opens in the department "$ownBranch" of the one who is chosen', ({ ownBranch, users, isBelow }) => {
    const picker = open({ multiple: false, given: ['4'], ownBranch, listsEverybody: !isBelow })
    expect(picker.userIds()).toEqual(users)
    expect(picker.isChosen('4')).toBe(true)
    expect(picker.goUp()).toBe(isBelow)
  })

  it('offers nobody until a department is opened, when the chosen one is of none that is known', () => {
    const picker = open({ multiple: false, given: ['4'], ownBranch: 'dissolved' })
    expect([picker.branchNames().length, picker.userIds()]).toEqual([3, []])
  })

  it('offers everybody at once where the departments did not come', () => {
    const picker = open()
    picker.offer(staffOf([], [{ id: '1', name: '林晓彤' }]))
    expect(picker.userIds()).toEqual(['1'])
  })
})

describe('choosing', () => {
  it('takes a department with all below it, and leaves out nobody who was chosen before', () => {
    const picker = open({ given: ['4'] })
    expect(picker.states()).toEqual(['none', 'part', 'none'])
    picker.toggleBranch(picker.branch('销售部'))
    expect(picker.ids.value).toEqual(['4', '1', '2', '3'])
    expect(picker.states()).toEqual(['all', 'all', 'none'])
    picker.toggleBranch(picker.branch('服务部'))
    expect(picker.ids.value).toEqual(['1', '3'])
    expect(picker.states()).toEqual(['part', 'none', 'none'])
  })

  it('keeps the order of choosing in the ids, and the order of the staff in the records', () => {
    const picker = open({ given: ['left the company'] })
    for (const id of ['4', '1', '2', '1']) picker.choose(id)
    expect(picker.ids.value).toEqual(['left the company', '4', '2'])
    expect(picker.names.value).toBe('陈默、赵一鸣')
  })

  it('takes everybody, then nobody', () => {
    const picker = open({ given: ['3'] })
    picker.toggleEverybody()
    expect([picker.ids.value, picker.isEverybodyChosen.value]).toEqual([['1', '2', '3', '4', '5'], true])
    picker.toggleEverybody()
    expect([picker.ids.value, picker.isEverybodyChosen.value]).toEqual([[], false])
  })

  it('leaves the list of the host as it is', () => {
    const held = ['1']
    const picker = open({ given: held })
    picker.choose('2')
    picker.remove(['1'])
    expect([held, picker.ids.value]).toEqual([['1'], ['2']])
  })
})

describe('searching', () => {
  it.each([
    { search: '陈', scoped: false, found: ['销售部', '服务部', '档案室', '2'] },
    { search: 'amy', scoped: false, found: ['销售部', '服务部', '档案室'] },
    { search: 'amy', scoped: true, found: ['3'] },
    { search: '部', scoped: true, found: ['销售部', '服务部'] },
  ])('finds $found by "$search" at the top', ({ search, scoped, found }) => {
    const picker = open({ searchesBranches: scoped, listsEverybody: true })
    picker.search.value = search
    expect([...picker.branchNames(), ...picker.userIds()]).toEqual(found)
  })
})

describe('a limit', () => {
  it.each([
    { limit: { branch: ['service'] }, offered: { service: ['2', '4'] } },
    { limit: { user: ['2'] }, offered: { sales: ['2'], service: ['2'] } },
    { limit: { role: ['lead'] }, offered: { east: ['3'] } },
  ])('$limit offers $offered', ({ limit, offered }) => {
    const staff = limitedStaff(branches, limit)
    const shown = staff.tree.map(({ id, userBranchVoList }) => [
      id,
      userBranchVoList!.map(({ userId }) => userId),
    ])
    expect(Object.fromEntries(shown)).toEqual(offered)
    expect(new Set(staff.users.map(({ id }) => id)).size).toBe(staff.users.length)
  })
})

it('lists the company in the order of its user list', () => {
  const users = ['5', '1'].map(id => ({ id, name: id }))
  expect(staffOf(branches, users).users).toEqual(users)
})
