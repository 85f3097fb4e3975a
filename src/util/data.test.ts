import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { deepcopy, JSONparse, JSONstringify } from './data'

it('reads JSON, and leaves alone what is none', () => {
  expect(JSONparse('{"id":1234567890123456789}')).toEqual({ id: '1234567890123456789' })
  expect(JSONparse('公海 [1]')).toBe('公海 [1]')
  const list = [1]
  expect(JSONparse(list)).toBe(list)
})

it('writes lists and records as JSON, and nothing as an empty text', () => {
  expect([[1], { a: 1 }, null, undefined, 0, '', 'x', 5].map(JSONstringify)).toEqual([
    '[1]',
    '{"a":1}',
    'null',
    '',
    '',
    '',
    'x',
    5,
  ])
})

it('gives back what cannot be written', () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const loop: Record<string, unknown> = {}
  loop.self = loop
  expect(JSONstringify(loop)).toBe(loop)
})

it('copies lists, records and dates, and shares files', () => {
  const file = new File(['x'], 'x.txt')
  const original = reactive({ rows: [{ at: new Date(0), file }], note: null })
  const copy = deepcopy(original)
  expect(copy).toEqual({ rows: [{ at: new Date(0), file }], note: null })
  copy.rows[0]!.at.setFullYear(2000)
  copy.rows.push(copy.rows[0]!)
  expect(original.rows).toHaveLength(1)
  expect(original.rows[0]!.at).toEqual(new Date(0))
})
