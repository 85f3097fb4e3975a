// @vitest-environment node
import { expect, it } from 'vitest'
import { samplePeople } from '../people.ts'
import { openClient } from '../testClient.ts'

// The seeds hold one personal base with one article, whose title is the search text. So its author
// must get one of each, and another member of the same company none.
it('shows personal notes to nobody but their author', async () => {
  const client = openClient()
  const found = async (phone: string) => {
    await client.become(phone, '青屿自动化')
    const bases = await client.call<{ total: number }>('POST', '/app/knowledgeBase/page')
    const articles = await client.call<unknown[]>('POST', '/app/knowledge/list', { q: '常见异议' })
    return [bases.data.total, articles.data.length]
  }
  expect(await found(samplePeople.manager)).toEqual([1, 1])
  expect(await found(samplePeople.service)).toEqual([0, 0])
})
