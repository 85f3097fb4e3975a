/*
 * One small set of records serves the grouping and the lookups by id.
 */
import { expect, it } from 'vitest'
import { arrObjUnique, groupSignal, matchingName, matchingObj, unique } from './list'

/**
 * The types run b, a, b, so order of occurrence differs from alphabetical order. The first name
 * holds "市" twice, and only the first one is removed.
 */
const rows = [
  { id: 1, type: 'b', name: '市北区市' },
  { id: 2, type: 'a', name: '李雷' },
  { id: 3, type: 'b', name: '韩梅梅' },
]

it('groups and thins out in the order of first occurrence', () => {
  expect(groupSignal(rows, 'type')).toEqual([
    { type: 'b', list: [rows[0], rows[2]] },
    { type: 'a', list: [rows[1]] },
  ])
  expect(arrObjUnique(rows, 'type')).toEqual([rows[0], rows[1]])
  // A `Set` keeps 1 and '1' apart, while the lookup by id below treats a number and its text as
  // equal.
  expect(unique([3, 1, 3, '1'])).toEqual([3, 1, '1'])
  expect(matchingObj('2', rows, 'id')).toBe(rows[1])
})

// An empty value or list gives '', a value that is not found gives undefined.
it.each([
  ['2', rows, '李雷'],
  [1, rows, '北区市'],
  ['上海市', ['北京市', '上海市'], '上海市'],
  [9, rows, undefined],
  ['', rows, ''],
  [2, [], ''],
])('finds the name of %j', (value, list, name) => {
  expect(matchingName<object | string>(value, list)).toBe(name)
})
