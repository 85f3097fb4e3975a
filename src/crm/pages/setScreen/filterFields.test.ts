import { expect, it } from 'vitest'
import { settingsWith } from './filterFields'

const config = {
  id: '7',
  enableSystem: 'crm',
  viewConfigJson: {},
  customerQueryMap: { '1870000000000000011': null, '1870000000000000012': null, '1870000000000000013': null },
  customerPageMap: { '1870000000000000012': null },
  clueQueryMap: { '1870000000000000021': null },
  agentQueryMap: null,
}

it('keeps the places of fields that stay, and every other list as it was', () => {
  const chosen = ['1870000000000000014', '1870000000000000013', '1870000000000000011']
  expect(JSON.parse(JSON.stringify(settingsWith(config, 'customer', chosen)))).toEqual({
    id: '7',
    customerQuery: '{"1870000000000000011":null,"1870000000000000013":null,"1870000000000000014":null}',
    customerPage: '{"1870000000000000012":null}',
    clueQuery: '{"1870000000000000021":null}',
  })
})
