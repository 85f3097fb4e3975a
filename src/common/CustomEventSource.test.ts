import { TextDecoderStream } from 'node:stream/web'
import { expect, it, vi } from 'vitest'
import { CustomEventSource } from './CustomEventSource'

it.each([
  [['data:a\ndata:b\n\n'], ['a', 'b']],
  [['data: x\nevent:end\n'], [' x', 'event:end']],
  [['data:one li', 'ne\n'], ['one line']],
  [['  \n'], []],
  [[], []],
])('a stream of %j holds the lines %j', async (chunks, lines) => {
  const fetch = vi.fn().mockResolvedValue(new Response(new Blob(chunks).stream()))
  vi.stubGlobal('fetch', fetch)
  vi.stubGlobal('TextDecoderStream', TextDecoderStream)
  const source = new CustomEventSource('/ai', { a: 'b' }, { message: '你好' })
  const received = await new Promise(resolve => (source.onmessage = resolve))
  expect(received).toEqual(lines)
  expect(fetch).toHaveBeenCalledWith('/ai', {
    method: 'POST',
    headers: { a: 'b' },
    body: '{"message":"你好"}',
  })
})
