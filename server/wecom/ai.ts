/** An assistant that knows a few answers, and what customers wait for. */
import { textOf, type Routes, type StaffCall } from '../call.ts'
import type { Company } from '../company.ts'
import { remember } from '../memory.ts'
import { toPage } from '../paging.ts'

/**
 * Answers questions from a short list of topics and keeps each talk by its session id, question
 * and answer in turn. The same talks decide which of the waiting customer questions still count as
 * open.
 */
interface Line {
  type: 1 | 2
  content: string
}

const talksOf = remember((_company: Company) => new Map<string, Line[]>())

/**
 * The first word found in the message wins, so a question about both 价格 and 多久 gets the price.
 */
const topics: [word: string, answer: string][] = [
  ['价格', '标准码垛工作站 28 万元起，含安装调试；按贵司节拍可再细算。'],
  ['多久', '常规交期为合同生效后 45 天，现场安装约 5 天。'],
  ['保修', '整机保修 12 个月，易损件 3 个月，终身提供技术支持。'],
]

const waiting = [
  '你们的码垛机什么价格？',
  '下单后多久能到货？',
  '设备保修多长时间？',
  '能来现场看看吗？',
  '可以先发个方案吗？',
]

function talkOf({ company, fields }: StaffCall): Line[] {
  const talks = talksOf(company)
  const id = textOf(fields.sessionId)
  const talk = talks.get(id) ?? []
  // A new talk has to be put into the Map, or the lines that ask pushes would be lost.
  talks.set(id, talk)
  return talk
}

function ask(call: StaffCall) {
  const message = textOf(call.fields.message)
  const answer =
    topics.find(([word]) => message.includes(word))?.[1] ??
    `关于“${message}”，建议您先确认客户的产品重量和节拍，再推荐方案。`
  // Type 2 is the question and type 1 the answer.
  talkOf(call).push({ type: 2, content: message }, { type: 1, content: answer })
  return { answer }
}

/** A question counts as open until it has been put to the assistant. */
function notAnswered({ company, query }: StaffCall) {
  const asked = talksOf(company).get(query.externalUserId ?? '') ?? []
  return waiting
    .map((content, index) => ({ id: String(index + 1), content: { content } }))
    .filter(({ content }) => !asked.some(line => line.content === content.content))
}

/**
 * The history is reversed on a copy, as reverse would turn round the kept talk itself.
 */
export const aiRoutes: Routes = {
  'POST /app/ai/chat': ask,
  'POST /app/ai/loadHistory': call => toPage([...talkOf(call)].reverse(), call),
  'GET /corp/corpMessageDetail/notReplyList': notAnswered,
}
