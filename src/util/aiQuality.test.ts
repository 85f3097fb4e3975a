import { expect, it } from 'vitest'
import { findingOf, type Finding } from './aiQuality'

const plan = { reason: '有意向' }

it.each<[what: string, type: string, action: number, output: object, finding: Partial<Finding>]>([
  [
    'an intent, whatever was done',
    '2',
    6,
    { analysis_report: { ...plan, tags: ['a'] } },
    { texts: ['有意向'], tags: [], label: '分析' },
  ],
  ['plans', '1', 2, { analysis_report: { schedules: [{ content: '到厂' }, {}] } }, { texts: ['到厂', ''] }],
  ['no plans', '1', 2, { analysis_report: plan }, { texts: ['有意向'] }],
  ['no work tasks', '1', 9, { workTasks: null }, { texts: ['暂无'] }],
  ['no tags', '1', 6, { tagList: null, analysis_report: { tags: null } }, { tags: [] }],
  [
    'a follow-up',
    '3',
    1,
    { analysis_report: { follows: { id: '7', content: '已电联' } } },
    { texts: ['已电联'], followId: '7' },
  ],
  ['a summary', '3', 1, { analysis_report: { summary: '要方案' } }, { texts: ['要方案'], color: '#488BFE' }],
  [
    'tags of both kinds',
    '1',
    6,
    { tagList: [{ id: '1', name: 'A' }, 'B'], analysis_report: { tags: ['C'] } },
    {
      tags: [
        { name: 'A', origin: 'system' },
        { name: 'B', origin: 'outside' },
      ],
    },
  ],
  [
    'a changed field',
    '1',
    5,
    { analysis_report: { content: 'A级' } },
    { tags: [{ name: 'A级' }], color: '#00C185' },
  ],
  ['a field without its value', '1', 5, { analysis_report: {} }, { tags: [], texts: ['暂无'] }],
  [
    'an unknown action',
    '1',
    77,
    { call_id: '7', points: [{ id: '8', name: '礼貌', score: 9, isMain: true }, ''] },
    { texts: ['礼貌', '9'], color: '#488BFE' },
  ],
])('shows %s', (_, type, action, output, finding) => {
  const item = { action, itemName: '规则', content: JSON.stringify(output) }
  expect(findingOf(type, item)).toMatchObject({ name: '规则', ...finding })
})
