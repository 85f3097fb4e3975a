/*
 * Mounts one journey entry for a phone call in a bare app, with the server mocked and the timers
 * faked, and reads the label of its button twice: after a poll, and after the list was handed in
 * anew.
 */
import { createPinia } from 'pinia'
import { createApp, h, nextTick, shallowRef } from 'vue'
import { expect, it, vi } from 'vitest'
import { crmApi } from '@/api/crm'
import { moment } from '@/mixins/server/moments'
import { screenKey } from '@/shell/screen'
import * as rights from '@/store/rights'
import EventRecord from './EventRecord.vue'

it('tells how far the text of a call is by whichever answer is newer', async () => {
  vi.useFakeTimers()
  vi.spyOn(rights, 'jurisdiction').mockReturnValue(true)
  const answer = { success: 0, data: { isTrans: 4 } } as never
  vi.spyOn(crmApi, 'getCallDetail').mockResolvedValue(answer)
  vi.spyOn(crmApi, 'getCallTransResult').mockResolvedValue({ success: 1 } as never)

  const read = (isTrans: number) => {
    const call = { id: 'a', fileId: '1', isTrans }
    // `askedAt` is taken afresh on every call, so the list that is read after the poll counts as
    // newer, and its 3 replaces the polled 4.
    return [{ id: '1', type: 'phone_follow', phoneCallVo: call, askedAt: moment() }]
  }
  const eventList = shallowRef(read(2))
  const page = document.body.appendChild(document.createElement('div'))
  const app = createApp(() => h(EventRecord, { eventList: eventList.value }))
  app
    .provide(screenKey, undefined as never)
    .use(createPinia())
    .mount(page)

  const button = page.querySelector<HTMLElement>('.event-buttons button')!
  button.click()
  // One polling interval: the first question about the state goes out only now.
  await vi.advanceTimersByTimeAsync(3000)
  expect(button.textContent.trim()).toBe('转换失败')
  eventList.value = read(3)
  await nextTick()
  expect(button.textContent.trim()).toBe('查看语音文字')
  app.unmount()
  vi.useRealTimers()
})
