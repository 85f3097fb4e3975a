import { expect, it } from 'vitest'
import { arrangedModules, toHomePageJson } from './modules'

const names = (list: { name: string }[]) => list.map(({ name }) => name).join()

it('starts with nine modules', () => {
  expect(names(arrangedModules(undefined))).toBe('线索,客户,联系人,商机,跟进记录,通话记录,代理商,合伙人,订单')
})

it('gives an arrangement back as it was stored, without modules that are no more', () => {
  const [clue, customer, contacter] = arrangedModules(null)
  const stored = toHomePageJson([contacter!, clue!, customer!])
  expect(stored.contacter).toEqual({ sort: '0', cateId: 'customer', id: 'contacter' })
  expect(names(arrangedModules({ ...stored, gone: { sort: '1', cateId: 'x', id: 'gone' } }))).toBe(
    '联系人,线索,客户',
  )
})
