import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { crmApi } from '@/api/crm'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import { useJourney, useWholeJourney, type Journey, type JourneyRequest } from './journey'

function open(make: () => Journey): Journey {
  let journey!: Journey
  createApp({ setup: () => void (journey = make()), render: () => null })
    .provide(screenKey, { hooks: { show: new Set() } } as unknown as Screen)
    .mount(document.createElement('div'))
  return journey
}

it('is read again where an entry was liked while it was on its way', async () => {
  vi.spyOn(crmApi, 'getFollowType').mockRejectedValue(new Error('offline'))
  const page = { records: [{ id: '1', type: 'follow' }], total: 1, pages: 1 }
  const reply = { statusCode: 200, header: {}, data: { code: 200, data: page } }
  const request = vi.fn<JourneyRequest>().mockResolvedValue(reply as never)
  const journey = open(() => useJourney({ objectId: '7', request }))
  journey.liked(true)
  await vi.waitFor(() => expect(journey.state).toBe('ready'))
  journey.liked(true)
  expect(request).toHaveBeenCalledTimes(2)
})

it('keeps its pages when it is read again', async () => {
  vi.spyOn(crmApi, 'getFollowType').mockRejectedValue(new Error('offline'))
  const request = vi.fn<JourneyRequest>(async ({ current }) => {
    const data = { records: [{ id: String(current), type: 'follow' }], total: 50, pages: 3 }
    return { statusCode: 200, header: {}, data: { code: 200, data } } as never
  })
  const journey = open(() => useJourney({ objectId: '7', request, reloadsOnLike: true }))
  const shown = () => journey.eventList.map(({ id }) => id)
  await vi.waitFor(() => expect(journey.state).toBe('ready'))
  journey.more()
  await vi.waitFor(() => expect(shown()).toEqual(['1', '2']))
  journey.liked(true)
  await vi.waitFor(() => expect(journey.state).toBe('ready'))
  expect(shown()).toEqual(['1', '2'])
  expect(request).toHaveBeenCalledTimes(4)
})

it('that comes at once is narrowed without asking again', async () => {
  vi.spyOn(crmApi, 'getFollowType').mockRejectedValue(new Error('offline'))
  const data = [
    { id: '1', type: 'modify', content: '[{"content":"A"}]' },
    { id: '2', type: 'create' },
  ]
  const request = vi.fn(() => Promise.resolve({ code: 200, data }))
  const kinds = [
    { id: 'all', name: '全部' },
    { id: 'handle', name: '操作记录', holds: ({ type }: { type: string }) => type !== 'modify' },
  ]
  const journey = open(() => useWholeJourney(request, kinds))
  await vi.waitFor(() => expect(journey.state).toBe('ready'))

  expect(journey.eventList.map(({ content }) => content)).toEqual([[{ content: 'A' }], undefined])
  journey.choose('handle')
  expect(journey.eventList.map(({ id }) => id)).toEqual(['2'])
  expect(request).toHaveBeenCalledTimes(1)
})
