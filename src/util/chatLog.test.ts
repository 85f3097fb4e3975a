import { expect, it } from 'vitest'
import { getMessageLog, type ArchivedMessage } from './chatLog'

const files = [{ id: '9', fileName: '报价.pdf' }]

it.each<[ArchivedMessage, Partial<ArchivedMessage>]>([
  [
    { msgType: 'chatrecord', content: { item: [{ content: '{"text":"好"}' }, { content: '好' }] } },
    { content: { item: [{ content: { text: '好' } }, { content: '好' }] } },
  ],
  [
    { msgType: 'file', content: { filesize: 2048 }, uploadFileList: files },
    { content: { filesize: '2.00', filename: '报价.pdf' } },
  ],
  [
    {
      msgType: 'mixed',
      content: {
        item: [
          { type: 'text', content: '{"text":"看"}' },
          { type: 'image', content: '{"fileId":"9"}' },
        ],
      },
      uploadFileList: files,
    },
    {
      content: {
        item: [
          { type: 'text', content: { text: '看' } },
          { type: 'image', content: '{"fileId":"9"}', fileData: files[0] },
        ],
      },
    },
  ],
  [
    { msgType: 'location', content: { latitude: 31.2, longitude: 121.4 } },
    { center: { lat: 31.2, lng: 121.4 } },
  ],
  [{ msgType: 'text' }, { msgType: 'text' }],
])('prepares %j', (message, prepared) => {
  expect(getMessageLog(message)).toMatchObject(prepared)
})
