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
  const settings = settingsWith(config, 'customer', Object.keys(config.customerQueryMap), chosen)
  expect(JSON.parse(JSON.stringify(settings))).toEqual({
    id: '7',
    customerQuery: '{"1870000000000000011":null,"1870000000000000013":null,"1870000000000000014":null}',
    customerPage: '{"1870000000000000012":null}',
    clueQuery: '{"1870000000000000021":null}',
  })
})

it('changes only what the user has changed, whatever was changed elsewhere meanwhile', () => {
  const seen = ['1870000000000000010', '1870000000000000011', '1870000000000000012']
  const chosen = ['1870000000000000010', '1870000000000000012', '1870000000000000014']
  expect(settingsWith(config, 'customer', seen, chosen).customerQuery).toBe(
    '{"1870000000000000012":null,"1870000000000000013":null,"1870000000000000014":null}',
  )
})
