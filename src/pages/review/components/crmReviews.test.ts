import { expect, it, vi } from 'vitest'
import { crmReviews } from './crmReviews'

const styled = (field: string) => ({ content: JSON.stringify([{ identification: field }]) })
const contacts = [{ id: '1' }, { id: '2', formStyleVo: styled('a') }, { id: '3', formStyleVo: styled('b') }]

it.each([
  ['customer', { data: { id: '9', contractsVoList: contacts } }, 'aab'],
  ['contacts', { dataList: contacts }, 'bab'],
])('shows all contacts in a review of %s, also those without a layout', async (type, data, layouts) => {
  vi.stubGlobal('fetch', async () => Response.json({ success: 0, data }))
  const reply = await crmReviews[type]!('1')
  const blocks = reply.data!.blocks.filter(({ title }) => title?.startsWith('联系人'))
  expect(blocks.map(({ fields }) => fields!.layout[0]!.identification).join('')).toBe(layouts)
})
