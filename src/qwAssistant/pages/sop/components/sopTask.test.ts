import { expect, it, vi } from 'vitest'
import { wecomApi } from '@/api/wecom'
import { Unsent } from '@/mixins/wecom/sending'
import type { WecomClient, WecomMessage } from '@/mixins/wecom/wecom'
import { sendTask, type SopTask } from './sopTask'

it('sends after a failure only what has not reached the chat', async () => {
  const arrived: string[] = []
  /** The connection to the chat breaks before this message. */
  let broken = 'B'
  const client = {
    send: async (message: WecomMessage) => {
      const content = message.msgtype === 'text' ? message.text.content : ''
      if (content === broken) return false
      arrived.push(content)
      return true
    },
  } as WecomClient
  const report = vi.spyOn(wecomApi, 'corpSopDateSendByDetailDateld')
  const files = ['B', 'C'].map(content => ({ id: content, type: 'text', content }))
  const task: SopTask = { id: '7', sopDate: { content: 'A', fileList: files } }

  await expect(sendTask(task, client)).rejects.toThrow(Unsent)
  expect(report).not.toHaveBeenCalled()
  broken = ''
  report.mockResolvedValueOnce({ code: 500, msg: '系统繁忙' })
  await expect(sendTask(task, client)).rejects.toThrow('系统繁忙')
  report.mockResolvedValueOnce({ code: 200, success: 0 })
  await sendTask(task, client)
  expect(arrived).toEqual(['A', 'B', 'C'])
})
