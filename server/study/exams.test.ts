// @vitest-environment node
import { expect, it } from 'vitest'
import { openClient } from '../testClient.ts'

interface Row {
  id: string
  examPaperId: string
  name: string
  userName: string
  allNumber: number
}

it('gives nobody the own paper to mark', async () => {
  const client = openClient()
  await client.become()
  const page = async (path: string, body = {}) =>
    (await client.call<{ records: Row[] }>('POST', `/study/examPaper/${path}`, body)).data.records
  const [before] = await page('examHistory/countGrading')
  const { examPaperId } = before!
  const answers = { examPaperId, signPath: 'sign.png', startTime: '2026-01-01 09:00:00' }
  expect((await client.call('POST', '/study/examPaper/submitExam', answers)).success).toBe(0)

  const own = (await page('examPageHistory')).find(({ userName }) => userName === '林晓彤')
  expect((await client.call('POST', '/study/examPaper/correct', { examUserId: own!.id })).code).toBe(500)
  const toMark = await page('examPageHistory', { examPaperId })
  expect(toMark.map(({ userName }) => userName)).not.toContain('林晓彤')
  expect(await page('examHistory/countGrading')).toContainEqual(before)
  expect(toMark).toHaveLength(before!.allNumber)
})
