/** Tasks that the user has acted on: a list that was asked for before still offers to do the same again. */
import { shallowReactive } from 'vue'
import { bySuccess, type Envelope } from '@/common/reply'
import { moment } from '@/mixins/server/moments'

const handledAt = shallowReactive(new Map<string, number>())

/** Notes that it has worked, before anything is read anew. */
export async function noteHandled(taskId: string, answer: Promise<Envelope>): Promise<Envelope> {
  const reply = await answer
  if (bySuccess(reply)) handledAt.set(taskId, moment())
  return reply
}

/** Told of a task as it was when it was asked for. */
export const isHandled = ({ taskId, askedAt }: { taskId: string; askedAt: number }): boolean =>
  (handledAt.get(taskId) ?? 0) > askedAt
