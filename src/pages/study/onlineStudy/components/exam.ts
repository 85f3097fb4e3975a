/** Exams: what is asked, how answers are kept and sent, and what a marker may hand back. */
import type { Envelope } from '@/common/reply'
import { frozen } from '@/config/vocabulary'
import { JSONparse } from '@/util/data'
import { groupSignal, matchingObj } from '@/util/list'
import { writeRichText } from '@/util/richText'

/** In the order in which a paper asks. */
const typeNames = frozen({
  radio: '单选题',
  checkbox: '多选题',
  determine: '判断题',
  shortAnswer: '简答题',
  inBlanks: '填空题',
})

export type QuestionType = keyof typeof typeNames

const types = Object.keys(typeNames) as QuestionType[]

export const typeName = (type: QuestionType): string => typeNames[type]

/** Answered in words, which people judge. */
export const isSubjective = (type: QuestionType): boolean => type === 'shortAnswer' || type === 'inBlanks'

export const RIGHT = 1
export const WRONG = 2
export const UNJUDGED = 3

/** What somebody has answered to a question, and what that was worth. */
export interface AnswerRow {
  questionsId: string
  answer?: string | null
  status: number
  /** What a marker gives is a text, as it is typed. */
  fraction?: number | string | null
}

export interface StoredQuestion {
  id: string
  type: string
  /** Rich text, as the analysis. */
  title: string
  fraction: number
  optionJson?: string | null
  /** An option's id, the JSON text of several, rich text or, as JSON text, what belongs into each blank. */
  answer?: string | null
  analysis?: string | null
}

export interface Question extends StoredQuestion {
  type: QuestionType
  /** Its number in the whole paper. */
  index: number
  userData?: AnswerRow
}

export interface Paper {
  name: string
  studyQuestionsList?: StoredQuestion[] | null
  userQuestionsList?: AnswerRow[] | null
}

/** The questions of a paper type by type, each with what was answered to it. */
export function questionsOf({ studyQuestionsList, userQuestionsList }: Paper): Question[] {
  const isOfType = (type: QuestionType) => (question: StoredQuestion) => question.type === type
  return types
    .flatMap(type =>
      (studyQuestionsList ?? []).filter(isOfType(type)).map(question => ({ ...question, type })),
    )
    .map((question, place) => ({
      ...question,
      index: place + 1,
      userData: matchingObj(question.id, userQuestionsList ?? [], 'questionsId'),
    }))
}

export const byType = (questions: Question[]) => groupSignal(questions, 'type')

/** What a paper under review is narrowed to. */
export interface PaperView {
  showError: boolean
  showSubjective: boolean
}

/** A question without an answer counts as a wrong one. */
export const isInView = ({ type, userData }: Question, { showError, showSubjective }: PaperView): boolean =>
  !(showError && userData && userData.status !== WRONG) && !(showSubjective && !isSubjective(type))

interface Option<Id = string> {
  id: Id
  name: string
}

/** What is answered in words may come with options, too: they are none of its own. */
function storedOptions({ type, optionJson }: Question): Option<string | number>[] {
  const options = !isSubjective(type) && JSONparse(optionJson)
  return Array.isArray(options) ? options : []
}

export const optionsOf = (question: Question): Option[] =>
  storedOptions(question).map(({ id, name }) => ({ id: String(id), name }))

interface Blank {
  id: string
  answer?: string
}

/** The blanks of a question or, of an answer to it, what was written into them. */
export function blanksOf(answer: StoredQuestion['answer']): Blank[] {
  const blanks = JSONparse(answer)
  return Array.isArray(blanks) ? blanks : []
}

/** The ids of the options that an answer names. */
export function chosenIn(type: QuestionType, answer: StoredQuestion['answer']): string[] {
  if (type !== 'checkbox') return answer ? [String(answer)] : []
  const ids = JSONparse(answer)
  return Array.isArray(ids) ? ids.map(String) : []
}

/** An answer that is being given: chosen options, a typed text, or a text for each blank. */
export type Answer = readonly string[]

/** By question. */
export type Answers = Readonly<Record<string, Answer>>

export const isAnswered = (answer: Answer = []): boolean => answer.some(Boolean)

export function chooseOption(type: QuestionType, answer: Answer, id: string): Answer {
  if (type !== 'checkbox') return [id]
  return answer.includes(id) ? answer.filter(chosen => chosen !== id) : [...answer, id]
}

/** An answer as it is sent. Markers read short answers as rich text, and should see what was typed. */
function sentAnswer(question: Question, given: Answer): string | number {
  const { type, answer: blanks } = question
  if (type === 'shortAnswer') return writeRichText(given[0] ?? '')
  if (type === 'inBlanks')
    return JSON.stringify(
      blanksOf(blanks).map(({ id }, index) => ({ id: String(id), answer: given[index] ?? '' })),
    )
  // under the ids that the paper gave them: some are numbers
  const options = storedOptions(question)
  const chosen = given.map(text => options.find(({ id }) => String(id) === text)?.id ?? text)
  return type === 'checkbox' ? JSON.stringify(chosen) : (chosen[0] ?? '')
}

/** Nobody knows whether a paper has arrived: what stands before the server answers in words of its own, or none. */
export const isUnanswered = (reply?: Envelope): boolean => reply?.success === undefined

/** All answers of a paper, given or not. */
export const sentAnswers = (questions: Question[], answers: Answers) =>
  questions.map(question => ({
    questionsId: String(question.id),
    answer: sentAnswer(question, answers[question.id] ?? []),
  }))

/** Thousandths are whole numbers, which add up exactly. */
export const sumScores = (scores: AnswerRow['fraction'][]): number =>
  scores.reduce<number>((sum, score) => sum + Math.round(Number(score ?? 0) * 1000), 0) / 1000

const scoreOf = ({ userData }: Question): number => Number(userData?.fraction ?? 0)

/** What is wrong with the score of a right answer. What the server has given can't be mended here. */
function scoreComplaint(question: Question): string {
  const { index, type, fraction: most, userData } = question
  const score = scoreOf(question)
  const given = `第${index}题的得分“${userData?.fraction}”`
  if (isSubjective(type) && !(score >= 0)) return `${given}格式不正确，请修改后重新提交！`
  if (isSubjective(type) && score > Number(most)) return `${given}超过了${most}分，请修改后重新提交！`
  return !score && Number(most) > 0 ? '答案为正确的题目分数不能为0，请打分后重新提交！' : ''
}

/** Why a marked paper can't be handed back yet; an empty text when it can. */
export function markingBlock(questions: Question[]): string {
  const unjudged = questions.filter(({ userData }) => userData?.status === UNJUDGED).length
  if (unjudged) return `您有${unjudged}道题未批改，无法提交！`
  const right = questions.filter(({ userData }) => userData?.status === RIGHT)
  return right.map(scoreComplaint).find(Boolean) ?? ''
}

/** The marks of all questions that were answered. */
export const sentMarks = (questions: Question[]) =>
  questions.flatMap(question => {
    const { userData } = question
    return userData
      ? { questionsId: userData.questionsId, isCorrect: userData.status, fraction: scoreOf(question) }
      : []
  })
