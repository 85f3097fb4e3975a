// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import { openClient } from './testClient.ts'

let client: ReturnType<typeof openClient>

beforeEach(async () => {
  client = openClient()
  await client.become()
})

const ping = () => client.call('GET', '/auth/ping')
const disturb = (disturbance: object) => client.call('POST', '/__test/disturb', disturbance)

it('answers the next requests as it was told, then as ever', async () => {
  await disturb({ path: '/auth/*', times: 2, reply: { code: 403, msg: '没有权限' } })
  expect(await ping()).toMatchObject({ code: 403, success: 1, msg: '没有权限' })
  expect((await ping()).code).toBe(403)
  expect((await ping()).code).toBe(200)
})

it('answers what it holds once that is released', async () => {
  await disturb({ path: '/auth/ping', hold: true })
  const answers: string[] = []
  const held = ping().then(() => answers.push('held'))
  await ping()
  answers.push('free')
  await client.call('POST', '/__test/release')
  await held
  expect(answers).toEqual(['free', 'held'])
})

it('remembers what it was sent, word for word', async () => {
  await client.call('PUT', '/system/userConfig?a=1%202', { homePageJson: { clue: { sort: '0' } } })
  const { data } = await client.call<object[]>('GET', '/__test/requests?path=/system/userConfig')
  expect(data).toMatchObject([
    { method: 'PUT', url: '/api/system/userConfig?a=1%202', body: '{"homePageJson":{"clue":{"sort":"0"}}}' },
  ])
})

it('changes a user, and names a path that it does not know', async () => {
  await client.call('POST', '/__test/user', { rights: ['ticket'], config: { enableSystem: 'crm' } })
  expect((await client.call('GET', '/auth/getAuth')).data).toEqual(['ticket'])
  expect((await client.call('GET', '/system/userConfig/getMyConfig')).data).toMatchObject({
    enableSystem: 'crm',
  })
  const reply = await client.call('GET', '/crm/nothing/page')
  expect(reply).toMatchObject({ code: 404, success: 1 })
  expect(reply.msg).toContain('/crm/nothing/page')
})

it('keeps the worlds of different cookies apart', async () => {
  const rename = (world: string, companyName: string) =>
    client.app.request('/__test/user', {
      method: 'POST',
      headers: { Cookie: `a=b; world=${world}` },
      body: JSON.stringify({ name: companyName }),
    })
  await rename('one', '甲')
  expect((await client.call('GET', '/system/user/getMyInfo')).data).toMatchObject({ name: '林晓彤' })
})
