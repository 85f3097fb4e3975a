// @vitest-environment node
import { expect, it } from 'vitest'
import { openClient } from '../testClient.ts'

// Uploads one small file by both routes and reads it back, with and without a token, through the
// app itself.
it('keeps a file for those who are signed in, and shows pictures to everybody', async () => {
  const { app, call } = openClient()
  const { data: token } = await call<string>('POST', '/__test/signIn', {})
  const send = async (path: string) => {
    const body = new FormData()
    body.append('file', new File(['plan'], '现场 图.png', { type: 'image/png' }))
    const response = await app.request(`/api${path}`, {
      method: 'POST',
      headers: { Authorization: token },
      body,
    })
    return String((await response.json()).data)
  }
  // Sends no headers, so a token has to travel in the address.
  const read = async (address: string) => (await app.request(`/api/system/files${address}`)).text()

  const id = await send('/system/files/accessory')
  expect(await read(`/preview/accessory/${id}?Authorization=${token}`)).toBe('plan')
  // The refusal is read from the code in the body.
  expect(JSON.parse(await read(`/preview/accessory/${id}`))).toMatchObject({ code: 401 })
  const path = await send('/system/files')
  // Turns upload/7.png into upload/7_thumbnail.png, which must yield the same picture.
  expect(await read(`/preview/img?path=${path.replace('.', '_thumbnail.')}`)).toBe('plan')
})
