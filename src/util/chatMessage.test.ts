import { expect, it } from 'vitest'
import { getFilesize, getMessageLog, sizeOfKilobytes } from './chatLog'
import { callLength, contactOf, plainLine, transferLines, type ChatContent } from './chatMessage'
import { readChatRecord } from './chatRecord'

it.each([
  ['', '0.0M'],
  [500, '500.0B'],
  [2048, '2.0KB'],
  [2_097_152, '2.0M'],
])('writes %s bytes as %s', (bytes, text) => expect(getFilesize(bytes)).toBe(text))

it('tells the true size of what was turned into kilobytes', () => {
  expect(sizeOfKilobytes('1953.13')).toBe('1.9M')
  const { content } = getMessageLog({ msgType: 'file', content: { filesize: 100 } })
  expect(sizeOfKilobytes(content?.filesize)).toBe('100.0B')
})

it.each([
  [65, '01:05'],
  [3725, '01:02:05'],
])('tells a call of %i seconds as %s', (seconds, text) => expect(callLength(seconds)).toBe(text))

it.each<[number, ChatContent, string[]]>([
  [
    1,
    { payerUsername: '陈志远', receiverUsername: '于少华', amount: 5 },
    ['向陈志远转账￥5', '你发起了一笔转账'],
  ],
  [4, { receiverUsername: '于少华', amount: 5 }, ['来自于少华转账￥5', '已退回']],
  [1, { amount: 5 }, ['￥5', '请收款']],
  [3, { amount: 5 }, ['￥5', '已收款']],
])('tells a transfer in state %i with %j', (sendType, content, lines) =>
  expect(transferLines({ id: '1', msgType: '419430449', sendType, content })).toEqual(lines),
)

it('leaves out what only the chat app can draw', () =>
  expect(
    plainLine('<img src="SystemMessages_HongbaoIcon.png"/>领取了<_wc_custom_link_>红包</_wc_custom_link_>'),
  ).toBe('领取了<span>红包</span>'))

it('names a call after its contact, or after any record', () => {
  const clue = { objectType: 'clue', objectName: '展会线索' }
  const contact = { objectType: 'contacts', objectName: '于少华' }
  const call = { id: '1', msgType: '50' }
  expect(contactOf({ ...call, crmEventVoList: [clue, contact] })).toBe('于少华')
  expect(contactOf({ ...call, crmEventVoList: [{ objectType: 'customer' }, clue] })).toBe('展会线索')
  expect(contactOf(call)).toBe('')
})

it('reads a record that was passed on, with one entry or with several', () => {
  const dataitem = [
    { sourcename: {}, datatype: 2 },
    { sourcename: '何师傅', datatype: '1', datadesc: '收到' },
    { sourcename: '何师傅', datatype: '17', datadesc: '安装要求', recordxml: { recordinfo: {} } },
  ]
  const read = (items: unknown) =>
    readChatRecord(JSON.stringify({ recordinfo: { title: '记录', datalist: { dataitem: items } } }))
  expect(read(dataitem)).toMatchObject({
    title: '记录',
    entries: [
      { name: '', summary: '图片', text: '' },
      { name: '何师傅', summary: '收到', text: '收到' },
      { summary: '安装要求', text: '', record: { recordinfo: {} } },
    ],
  })
  expect(read(dataitem[1]).entries).toHaveLength(1)
  expect(readChatRecord('no JSON')).toEqual({ title: '', entries: [] })
})
