/*
 * Shows `foldUrges` matching urges to nodes by `taskId`, whether their type is 16 or '16'.
 */
import { expect, it } from 'vitest'
import { foldUrges, type FlowHistoryEntry } from './flow'

const entry = (taskId: string, type?: string | number): FlowHistoryEntry => ({
  taskId,
  comment: type === undefined ? null : { type },
})

it('counts urges at the node that they urged, and draws none as a node', () => {
  // Task 9 has an urge but no node, so it is missing from the result.
  const history = [
    entry('1', 0),
    entry('2'),
    entry('2', 16),
    entry('2', '16'),
    entry('9', 16),
    entry('3', -1),
  ]
  expect(foldUrges(history).map(({ taskId, urges }) => [taskId, urges.length])).toEqual([
    ['1', 0],
    ['2', 2],
    ['3', 0],
  ])
})
