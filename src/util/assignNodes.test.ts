import { expect, it } from 'vitest'
import { nodeComplaint, nodeIds, type AssignNode } from './assignNodes'

const node = (taskKey: string, selectValue: string): AssignNode => ({ taskKey, name: taskKey, selectValue })

const nodes = [node('初审', 'ASSIGNEE'), node('会签', 'USERS'), node('归档', 'DEPT'), node('结束', 'SYSTEM')]
const filled = { 初审: { id: '7' }, 会签: { id: ['7', '8'] }, 归档: { id: ['3'] } }

it.each([
  { changed: {}, complaint: '' },
  { changed: { 初审: { name: '初审' } }, complaint: '【初审】请选择处理用户' },
  { changed: { 会签: { id: [] } }, complaint: '【会签】请选择处理用户组' },
  { changed: { 归档: undefined }, complaint: '【归档】请选择处理部门' },
])('names the first node without a handler: "$complaint"', ({ changed, complaint }) => {
  expect(nodeComplaint(nodes, { ...filled, ...changed })).toBe(complaint)
})

it('sends the ids by node', () => {
  expect(nodeIds(nodes.slice(0, 2), filled)).toEqual({ 初审: '7', 会签: ['7', '8'] })
})
