import { beforeEach, expect, it, vi } from 'vitest'
import { byModule, readModules, togglePick } from './businessCommon'
import { loadRecords, type RecordsQuery } from './businessRecords'
import { signIn } from '@/util/signIns'

vi.mock('@/shell/stack', () => ({ isInSight: () => false, reLaunch: vi.fn() }))

const row = (id: string) => ({ id })
const ids = (text: string) => text.split('').map(row)

it.each([
  { picks: 'b', tap: 'a', rows: 'abc', after: 'ab' },
  { picks: 'ab', tap: 'a', rows: 'abc', after: 'b' },
  // picked under another search
  { picks: 'xb', tap: 'c', rows: 'abc', after: 'bcx' },
  { picks: 'a', tap: 'b', rows: 'abc', isRadio: true, after: 'b' },
  { picks: 'a', tap: 'a', rows: 'abc', isRadio: true, after: '' },
])('$picks and a tap on $tap gives $after', ({ picks, tap, rows, isRadio, after }) => {
  expect(togglePick(ids(picks), row(tap), ids(rows), isRadio)).toEqual(ids(after))
})

it('hands picks over by module, in the order in which each first occurs', () => {
  const pick = (id: string, modularType: string) => ({ id, name: id, modularType })
  const [a, b, c] = [pick('1', 'customer'), pick('2', 'clue'), pick('3', 'customer')]
  expect(Object.entries(byModule([a, b, c]))).toEqual([
    ['customer', [a, c]],
    ['clue', [b]],
  ])
})

it.each([
  ['["user"]', [{ value: 'user', id: 'user', name: 'user' }]],
  [
    '[{"name":"客户","value":"customer","checked":true}]',
    [{ value: 'customer', id: 'customer', name: '客户' }],
  ],
  ['{"value":"customer"}', []],
  ['[', []],
  [undefined, []],
])('reads the modules that %s offers', (text, modules) => {
  expect(readModules(text)).toEqual(modules)
})

const asked: string[] = []
let reply: unknown

beforeEach(() => {
  signIn('staff', 'token')
  asked.length = 0
  vi.stubGlobal('fetch', async (url: string, { method, body }: RequestInit) => {
    asked.push(`${method} ${url.split('/api')[1]} ${typeof body === 'string' ? body : ''}`)
    const data = url.includes('defineForm')
      ? [{ id: 'f1', systemField: 'name', formType: 'text', name: '名称' }]
      : reply
    return new Response(JSON.stringify({ code: 200, success: 0, data }))
  })
})

const query: RecordsQuery = {
  apiType: '',
  modular: 'customer',
  q: '',
  poolId: '',
  customerId: '9',
  customerIdList: ['7'],
}
const page = { current: 2, size: 20 }

it.each([
  ['', 'user', 'POST /system/user/page?current=2&size=20'],
  ['ticket', 'branch', 'GET /system/branch/list?'],
  ['crm', 'contacts', 'POST /system/common/modular/dataList?current=2&size=20'],
  ['ticket', 'ticket', 'POST /ticket/common/modular/dataList?current=2&size=20'],
  ['customer', 'opportunity', 'GET /crm/customer/opportunityList?'],
])('"%s" records of %s come from %s', async (apiType, modular, address) => {
  reply = null
  await loadRecords({ ...query, apiType, modular }, page)
  expect(asked[0]).toContain(address)
  expect(asked[0]!.includes('customerId=9')).toBe(apiType === 'customer')
})

it.each([
  ['customer', { detailMap: { f1: '青屿' } }, '青屿'],
  ['cluePool', { clueDetailVoList: [{ defineFormId: 'f1', defineFormContent: '展会' }] }, '展会'],
  ['quotation', { generateNum: 'BJ-1' }, 'BJ-1'],
  ['ticket', { title: '', ticketTemplateTypeName: '维修' }, '-- 维修'],
  ['follow', { name: 'x', followVo: { content: '<p>已报价 &lt;b&gt;</p>' } }, '已报价 <b>'],
  ['friends', { name: 'x', friends: { name: '小林' } }, '小林'],
])('a %s record is called by what it is known for', async (modular, record, name) => {
  reply = { records: [{ id: '1', ...record }], total: 1 }
  const found = await loadRecords({ ...query, modular }, page)
  expect(found).toMatchObject({ records: [{ name, modularType: modular }] })
})

it('never asks for a second page of what comes at once', async () => {
  reply = Array.from({ length: 30 }, (_, index) => ({ id: String(index), name: 'x' }))
  expect(await loadRecords({ ...query, modular: 'branch' }, page)).toMatchObject({ total: 0 })
})
