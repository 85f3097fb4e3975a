import { createApp, shallowRef } from 'vue'
import { expect, it, vi } from 'vitest'
import { coreApi } from '@/api/core'
import type { HttpReply } from '@/common/reply'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import { useOpportunityState } from './opportunityState'

it('shows the opportunities of the customer chosen last, whichever answer comes last', async () => {
  const answers: ((names: string[]) => void)[] = []
  const ask = vi.spyOn(coreApi, 'getCustomerOpportunityList').mockImplementation(
    () =>
      new Promise(resolve => {
        answers.push(names =>
          resolve({
            statusCode: 200,
            data: { code: 200, data: names.map(content => ({ id: content, content: `<p>${content}</p>` })) },
          } as unknown as HttpReply<never>),
        )
      }),
  )
  const customer = shallowRef<string | undefined>('1')
  let opportunities!: ReturnType<typeof useOpportunityState>
  const form = {
    setup: () => void (opportunities = useOpportunityState(() => customer.value)),
    render: () => null,
  }
  createApp(form)
    .provide(screenKey, { hooks: { show: new Set() } } as unknown as Screen)
    .mount(document.createElement('div'))
  customer.value = '2'
  answers[1]!(['of 2'])
  await vi.waitFor(() => expect(opportunities.value.data).toEqual([{ id: 'of 2', name: 'of 2' }]))
  answers[0]!(['of 1'])
  await Promise.resolve()
  expect(opportunities.value.data).toEqual([{ id: 'of 2', name: 'of 2' }])

  customer.value = undefined
  expect(opportunities.value).toMatchObject({ state: 'ready', data: undefined })
  expect(ask).toHaveBeenCalledTimes(2)
})
