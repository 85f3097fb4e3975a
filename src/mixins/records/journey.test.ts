import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { crmApi } from '@/api/crm'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import { useWholeJourney, type Journey } from './journey'

it('that comes at once is narrowed without asking again', async () => {
  vi.spyOn(crmApi, 'getFollowType').mockRejectedValue(new Error('offline'))
  const data = [
    { id: '1', type: 'modify', content: '[{"content":"A"}]' },
    { id: '2', type: 'create' },
  ]
  const request = vi.fn(() => Promise.resolve({ code: 200, data }))
  let journey!: Journey
  const kinds = [
    { id: 'all', name: '全部' },
    { id: 'handle', name: '操作记录', holds: ({ type }: { type: string }) => type !== 'modify' },
  ]
  createApp({ setup: () => void (journey = useWholeJourney(request, kinds)), render: () => null })
    .provide(screenKey, { hooks: { show: new Set() } } as unknown as Screen)
    .mount(document.createElement('div'))
  await vi.waitFor(() => expect(journey.state).toBe('ready'))

  expect(journey.eventList.map(({ content }) => content)).toEqual([[{ content: 'A' }], undefined])
  journey.choose('handle')
  expect(journey.eventList.map(({ id }) => id)).toEqual(['2'])
  expect(request).toHaveBeenCalledTimes(1)
})
