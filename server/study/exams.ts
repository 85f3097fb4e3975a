/** Exams: taken by the staff, judged as far as a machine can, and marked by colleagues. */
import dayjs from 'dayjs'
import { textOf, type Fields, type Routes, type StaffCall } from '../call.ts'
import type { Company, User } from '../company.ts'
import { remember } from '../memory.ts'
import { toPage, wantedValues } from '../paging.ts'
import { Refusal, Said } from '../reply.ts'
import { usersInScope } from '../staff/index.ts'
import { exams, writtenAnswers, type ExamSeed } from './seeds/exams.ts'

const FORMAT = 'YYYY-MM-DD HH:mm:ss'

const RIGHT = 1
const WRONG = 2
const UNJUDGED = 3

const jsonOf = (value: unknown) => JSON.stringify(value)

function createPaper(newId: () => string, seed: ExamSeed) {
  const { name, days, examDuration, passFraction } = seed
  const questions = seed.questions.map(({ options = [], answer, ...question }) => {
    const blanks = question.type === 'inBlanks' && Array.isArray(answer)
    return {
      ...question,
      id: newId(),
      optionJson: jsonOf(
        options.map((text, index) => {
          const id = 'ABCDEF'[index]!
          return { id, name: `${id}. ${text}` }
        }),
      ),
      answer: blanks
        ? jsonOf(answer.map(text => ({ id: newId(), answer: text })))
        : Array.isArray(answer)
          ? jsonOf(answer)
          : answer,
    }
  })
  return {
    id: newId(),
    name,
    startTime: dayjs().startOf('day').add(days[0], 'day').add(9, 'hour').format(FORMAT),
    endTime: dayjs().startOf('day').add(days[1], 'day').add(18, 'hour').format(FORMAT),
    examDuration,
    passFraction,
    fraction: sum(questions.map(({ fraction }) => fraction)),
    questions,
  }
}

type Paper = ReturnType<typeof createPaper>
type Question = Paper['questions'][number]

interface AnswerRow {
  questionsId: string
  answer: string
  status: number
  fraction: number
}

interface Sitting {
  id: string
  paper: Paper
  user: User
  startTime: string
  endTime: string
  signPath: string
  rows: AnswerRow[]
  marker: string
}

const sum = (scores: number[]) => Math.round(scores.reduce((all, score) => all + score, 0) * 1000) / 1000

const sorted = (ids: unknown) => (Array.isArray(ids) ? ids.map(String).sort().join() : '')

/** What is written in words waits for a marker. */
function judge({ id, type, answer, fraction }: Question, given: string): AnswerRow {
  const row = { questionsId: id, answer: given }
  if (type === 'shortAnswer' || type === 'inBlanks') return { ...row, status: UNJUDGED, fraction: 0 }
  const isRight =
    type === 'checkbox' ? sorted(JSON.parse(given || '[]')) === sorted(JSON.parse(answer)) : given === answer
  return { ...row, status: isRight ? RIGHT : WRONG, fraction: isRight ? fraction : 0 }
}

/** What a colleague has answered, well or poorly. */
function sampleAnswer({ type, title, answer }: Question, isGood: boolean): string {
  if (type === 'shortAnswer') return writtenAnswers[title]![isGood ? 0 : 1]
  if (isGood) return answer
  if (type === 'checkbox') return '["A"]'
  if (type !== 'inBlanks') return answer === 'A' ? 'B' : 'A'
  const blanks = JSON.parse(answer) as { id: string }[]
  return jsonOf(blanks.map(({ id }, index) => ({ id, answer: index ? '不知道' : '' })))
}

function takeSample(company: Company, paper: Paper, user: User, index: number, isMarked: boolean): Sitting {
  const startTime = dayjs(paper.startTime).add(index * 37 + 12, 'minute')
  const rows = paper.questions.map((question, place) => {
    const isGood = (index + place * 2) % 5 !== 0
    const row = judge(question, sampleAnswer(question, isGood))
    if (row.status !== UNJUDGED || !isMarked) return row
    return { ...row, status: isGood ? RIGHT : WRONG, fraction: isGood ? question.fraction : 0 }
  })
  return {
    id: company.newId(),
    paper,
    user,
    startTime: startTime.format(FORMAT),
    endTime: startTime.add(Math.round(paper.examDuration * 0.6) + (index % 4), 'minute').format(FORMAT),
    signPath: '',
    rows,
    marker: isMarked ? company.users[0]!.name : '',
  }
}

const officeOf = remember((company: Company) => {
  const papers = exams.map(seed => createPaper(company.newId, seed))
  // those who sign in have their exams before them
  const colleagues = company.users.slice(2)
  const sittings = exams.flatMap(({ taken, unmarked }, index) =>
    colleagues
      .slice(0, taken)
      .map((user, place) => takeSample(company, papers[index]!, user, place, place < taken - unmarked)),
  )
  return { papers, sittings, /** Paper and user, while an exam is under way. */ begun: new Set<string>() }
})

const scoreOf = ({ rows }: Sitting) => sum(rows.map(({ fraction }) => fraction))

function resultOf(sitting: Sitting): number {
  if (sitting.rows.some(({ status }) => status === UNJUDGED)) return UNJUDGED
  return scoreOf(sitting) >= sitting.paper.passFraction ? RIGHT : WRONG
}

const toldSitting = (sitting: Sitting) => {
  const { id, paper, user, startTime, endTime, marker } = sitting
  return {
    id,
    examPaperId: paper.id,
    name: paper.name,
    userName: user.name,
    startTime,
    endTime,
    userExamDuration: `${dayjs(endTime).diff(startTime, 'minute')}分钟`,
    examDuration: `${paper.examDuration}分钟`,
    status: resultOf(sitting),
    userFraction: scoreOf(sitting),
    fraction: paper.fraction,
    passFraction: paper.passFraction,
    correctUseName: marker,
  }
}

const isOf = (user: User, paper: Paper) => (sitting: Sitting) =>
  sitting.user === user && sitting.paper === paper

/** 1: not begun, 2: open, 3: over. */
function phaseOf({ startTime, endTime }: Paper): number {
  const now = dayjs().format(FORMAT)
  return startTime > now ? 1 : endTime < now ? 3 : 2
}

const headOf = ({ questions, ...head }: Paper) => ({ ...head, questionsNumber: questions.length })

function examPage(call: StaffCall) {
  const { company, me, fields } = call
  const { papers, sittings, begun } = officeOf(company)
  const [status] = wantedValues(fields.status)
  const rows = papers
    .filter(paper => paper.name.includes(textOf(fields.q)))
    .filter(paper => !status || phaseOf(paper) === Number(status))
    .map(paper => ({
      ...headOf(paper),
      examStatus: sittings.some(isOf(me, paper)) ? 1 : begun.has(`${paper.id}/${me.id}`) ? 2 : 0,
    }))
  return toPage(rows, call)
}

function paperIn({ company }: StaffCall, id: unknown): Paper {
  const paper = officeOf(company).papers.find(paper => paper.id === id)
  if (!paper) throw new Refusal(500, '试卷不存在')
  return paper
}

function sittingIn({ company }: StaffCall, id: unknown): Sitting {
  const sitting = officeOf(company).sittings.find(sitting => sitting.id === id)
  if (!sitting) throw new Refusal(500, '考试记录不存在')
  return sitting
}

/** Nobody is told the answers before the exam: of the blanks only how many they are. */
const asked = ({ analysis: _analysis, answer, ...question }: Question) => ({
  ...question,
  answer:
    question.type === 'inBlanks'
      ? jsonOf((JSON.parse(answer) as { id: string }[]).map(({ id }) => ({ id, answer: '' })))
      : '',
})

function beginExam(call: StaffCall) {
  const { company, me, path } = call
  const paper = paperIn(call, path.id)
  const { sittings, begun } = officeOf(company)
  if (phaseOf(paper) !== 2) throw new Refusal(500, '不在考试时间内')
  if (sittings.some(isOf(me, paper))) throw new Refusal(500, '您已参加过本场考试')
  begun.add(`${paper.id}/${me.id}`)
  return { ...headOf(paper), studyQuestionsList: paper.questions.map(asked) }
}

function submitExam(call: StaffCall) {
  const { company, me, fields } = call
  const paper = paperIn(call, fields.examPaperId)
  const { sittings, begun } = officeOf(company)
  if (sittings.some(isOf(me, paper))) throw new Refusal(500, '试卷已提交，请勿重复交卷')
  if (!textOf(fields.signPath)) throw new Refusal(500, '请先签名')
  const given = (fields.userQuestionsList ?? []) as Fields[]
  const answerOf = ({ id }: Question) => textOf(given.find(({ questionsId }) => questionsId === id)?.answer)
  sittings.push({
    id: company.newId(),
    paper,
    user: me,
    startTime: textOf(fields.startTime),
    endTime: dayjs().format(FORMAT),
    signPath: textOf(fields.signPath),
    rows: paper.questions.map(question => judge(question, answerOf(question))),
    marker: '',
  })
  begun.delete(`${paper.id}/${me.id}`)
  return new Said('提交成功')
}

/** The papers of one exam for its markers, or those of the colleagues whose records the user may see. */
function historyPage(call: StaffCall) {
  const { company, me, fields } = call
  const users = usersInScope(call)
  const [status] = wantedValues(fields.status)
  const [examPaperId] = wantedValues(fields.examPaperId)
  const rows = officeOf(company)
    .sittings.filter(({ paper, user }) =>
      examPaperId ? paper.id === examPaperId && user !== me : users.has(user.id),
    )
    .map(toldSitting)
    .filter(row => !status || row.status === Number(status))
    .filter(row => (row.name + row.userName).includes(textOf(fields.q)))
    .sort((a, b) => b.endTime.localeCompare(a.endTime))
  return toPage(rows, call)
}

function gradingPage(call: StaffCall) {
  const { papers, sittings } = officeOf(call.company)
  // nobody marks the own papers
  const others = sittings.filter(({ user }) => user !== call.me)
  const rows = papers
    .filter(({ name }) => name.includes(textOf(call.fields.q)))
    .map(paper => {
      const results = others.filter(sitting => sitting.paper === paper).map(resultOf)
      const count = (wanted: number) => results.filter(result => result === wanted).length
      return {
        examPaperId: paper.id,
        name: paper.name,
        startTime: paper.startTime,
        endTime: paper.endTime,
        allNumber: results.length,
        correctNumber: count(UNJUDGED),
        passNumber: count(RIGHT),
        noPassNumber: count(WRONG),
      }
    })
    .filter(({ allNumber }) => allNumber)
  return toPage(rows, call)
}

function mark(call: StaffCall) {
  const { fields, me } = call
  const sitting = sittingIn(call, fields.examUserId)
  if (sitting.user === me) throw new Refusal(500, '不能批阅自己的试卷')
  if (resultOf(sitting) !== UNJUDGED) throw new Refusal(500, '试卷已批阅')
  for (const { questionsId, isCorrect, fraction } of (fields.userQuestionsList ?? []) as Fields[]) {
    const row = sitting.rows.find(row => row.questionsId === questionsId)
    if (row) Object.assign(row, { status: Number(isCorrect), fraction: Number(fraction) || 0 })
  }
  sitting.marker = me.name
  return new Said('提交成功')
}

export const examRoutes: Routes = {
  'POST /study/examPaper/examPage': examPage,
  'GET /study/examPaper/exam/:id': beginExam,
  'POST /study/examPaper/submitExam': submitExam,
  'POST /study/examPaper/examPageHistory': historyPage,
  'POST /study/examPaper/examHistory/countGrading': gradingPage,
  'GET /study/examPaper/examHistory/:id': call => {
    const sitting = sittingIn(call, call.path.id)
    return {
      ...toldSitting(sitting),
      studyQuestionsList: sitting.paper.questions,
      userQuestionsList: sitting.rows,
    }
  },
  'POST /study/examPaper/correct': mark,
}
