/*
 * Holds back two replies and releases them in reverse order, to show that a late one for an
 * earlier customer cannot replace the list of the current one.
 */
import { expect, it, vi } from 'vitest'
import { coreApi } from '@/api/core'
import type { HttpReply } from '@/common/reply'
import { useOpportunityState } from './opportunityState'

it('shows the opportunities of the customer chosen last, whichever answer comes last', async () => {
  const answers: ((ids: string[]) => void)[] = []
  vi.spyOn(coreApi, 'getCustomerOpportunityList').mockImplementation(
    () =>
      new Promise(resolve => {
        answers.push(ids =>
          resolve({ data: { data: ids.map(id => ({ id })) } } as unknown as HttpReply<never>),
        )
      }),
  )
  const { opportunityList, getOpportunity } = useOpportunityState()
  const first = getOpportunity('1')
  const second = getOpportunity('2')
  answers[1]!(['of 2'])
  answers[0]!(['of 1'])
  await Promise.all([first, second])
  expect(opportunityList.value).toEqual([{ id: 'of 2' }])

  // An empty id clears the list and returns before anything is requested, so the count of held
  // replies stays at 2.
  await getOpportunity('')
  expect(opportunityList.value).toEqual([])
  expect(answers).toHaveLength(2)
})
