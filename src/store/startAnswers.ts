/** What the server has told since the sign-in of all that a user needs from the start on. */
import { isAnswer, type Envelope } from '@/common/reply'
import { ofThisSignIn } from '@/common/session'

/** Named like the functions of the stores that ask. */
export type StartQuestion =
  'getAuth' | 'getPersonal' | 'getMyDataPermission' | 'getAllUserList' | 'getMyConfig' | 'getCrmConfig'

interface Standing {
  isUnderWay: boolean
  isAnswered: boolean
}

const standings = new Map<StartQuestion, Standing>()

/** As `ofThisSignIn`, and notes whether the server has told. */
export async function startAnswer<Data>(
  question: StartQuestion,
  request: Promise<Envelope<Data>>,
): Promise<Envelope<Data>> {
  const standing = { isUnderWay: true, isAnswered: isAnswered(question) }
  standings.set(question, standing)
  try {
    const reply = await ofThisSignIn(request)
    standing.isAnswered ||= isAnswer(reply)
    return reply
  } finally {
    standing.isUnderWay = false
  }
}

export const isAnswered = (question: StartQuestion): boolean => Boolean(standings.get(question)?.isAnswered)

/** It was asked, and no answer is on its way any more. */
export const isLost = (question: StartQuestion): boolean => {
  const standing = standings.get(question)
  return Boolean(standing && !standing.isAnswered && !standing.isUnderWay)
}

/** The next person has been told nothing. */
export const forgetAnswers = (): void => standings.clear()
