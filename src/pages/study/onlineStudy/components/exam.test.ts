import { describe, expect, it } from 'vitest'
import { delHtmlTag } from '@/util/richText'
import {
  byType,
  chooseOption,
  isAnswered,
  isInView,
  markingBlock,
  optionsOf,
  questionsOf,
  sentAnswers,
  sentMarks,
  sumScores,
  type AnswerRow,
  type StoredQuestion,
} from './exam'

const stored = (id: string, type: string, more: Partial<StoredQuestion> = {}): StoredQuestion => ({
  id,
  type,
  title: '',
  fraction: 10,
  ...more,
})
const row = (questionsId: string, status: number, fraction?: number | string): AnswerRow => ({
  questionsId,
  status,
  fraction,
})

const blanks = JSON.stringify([{ id: 7, answer: 'x' }, { id: 8 }])
const studyQuestionsList = [
  stored('5', 'inBlanks', { answer: blanks }),
  stored('3', 'checkbox'),
  stored('1', 'radio'),
  stored('9', 'essay'),
  stored('4', 'shortAnswer'),
  stored('2', 'radio'),
]
const paperOf = (userQuestionsList?: AnswerRow[]) =>
  questionsOf({ name: '', studyQuestionsList, userQuestionsList })

it('asks type by type, numbers through the whole paper, and leaves out what it does not know', () => {
  const questions = paperOf([row('3', 2)])
  expect(questions.map(({ id, index }) => [id, index])).toEqual([
    ['1', 1],
    ['2', 2],
    ['3', 3],
    ['4', 4],
    ['5', 5],
  ])
  expect(byType(questions).map(({ type, list }) => [type, list.length])).toEqual([
    ['radio', 2],
    ['checkbox', 1],
    ['shortAnswer', 1],
    ['inBlanks', 1],
  ])
  expect(questions.map(({ userData }) => userData?.status)).toEqual([
    undefined,
    undefined,
    2,
    undefined,
    undefined,
  ])
})

describe('answers', () => {
  it('keep one option, or several that are taken back by a second tap', () => {
    expect(chooseOption('radio', ['A'], 'B')).toEqual(['B'])
    expect(chooseOption('determine', ['A'], 'A')).toEqual(['A'])
    expect(chooseOption('checkbox', chooseOption('checkbox', ['B'], 'A'), 'B')).toEqual(['A'])
  })

  it.each([
    [undefined, false],
    [[], false],
    [['', ''], false],
    [['', '八五'], true],
  ])('%j count as given: %s', (answer, expected) => expect(isAnswered(answer)).toBe(expected))

  it('are all sent, given or not', () => {
    const sent = (answers: Record<string, string[]>) =>
      Object.fromEntries(
        sentAnswers(paperOf(), answers).map(({ questionsId, answer }) => [questionsId, answer]),
      )
    expect(sent({})).toEqual({
      1: '',
      2: '',
      3: '[]',
      4: '',
      5: '[{"id":"7","answer":""},{"id":"8","answer":""}]',
    })
    const typed = '若 a<b && b>c\n则 &lt; 不变'
    const answers = sent({ 1: ['A'], 3: ['C', 'A'], 4: [typed], 5: ['', '<b>'] })
    expect(answers).toMatchObject({
      1: 'A',
      3: '["C","A"]',
      5: '[{"id":"7","answer":""},{"id":"8","answer":"<b>"}]',
    })
    // what the marker reads
    expect(delHtmlTag(answers['4'])).toBe(typed)
  })
})

it.each([
  ['radio', ['2'], 2],
  ['checkbox', ['2', 'B'], '[2,"B"]'],
])('names the chosen options of a %s as the paper does', (type, given, answer) => {
  const optionJson = '[{"id":2,"name":"是"},{"id":"B","name":"否"}]'
  const questions = questionsOf({ name: '', studyQuestionsList: [stored('1', type, { optionJson })] })
  expect(sentAnswers(questions, { 1: given })).toEqual([{ questionsId: '1', answer }])
})

it('offers options only where one of them is the answer', () => {
  const optionJson = '[{"id":1,"name":"是"}]'
  const questions = paperOf().map(question => ({ ...question, optionJson }))
  expect(questions.filter(question => optionsOf(question).length).map(({ type }) => type)).toEqual([
    'radio',
    'radio',
    'checkbox',
  ])
})

it('narrows a paper to wrong answers, to those in words, or to both', () => {
  const questions = paperOf([row('1', 1), row('2', 2), row('3', 3), row('4', 1)])
  const seen = (showError: boolean, showSubjective: boolean) =>
    questions.filter(question => isInView(question, { showError, showSubjective })).map(({ id }) => id)
  expect(seen(false, false)).toEqual(['1', '2', '3', '4', '5'])
  // the last one was never answered
  expect(seen(true, false)).toEqual(['2', '5'])
  expect(seen(false, true)).toEqual(['4', '5'])
  expect(seen(true, true)).toEqual(['5'])
})

it.each([
  [[0.1, 0.2], 0.3],
  [[1.005, '2.5', undefined, null, ''], 3.505],
  [[], 0],
])('adds up %j to %d', (scores, sum) => expect(sumScores(scores)).toBe(sum))

describe('marks', () => {
  it.each([
    ['two are not judged', [row('4', 3), row('5', 3), row('1', 1, 0)], '您有2道题未批改，无法提交！'],
    [
      'a right one has no score',
      [row('4', 1, ''), row('5', 2, 0)],
      '答案为正确的题目分数不能为0，请打分后重新提交！',
    ],
    ['all are judged', [row('4', 1, 0.5), row('5', 2, 0)], ''],
    ['none was answered', [], ''],
    ['more than all', [row('4', 1, '150')], '第4题的得分“150”超过了10分，请修改后重新提交！'],
    ['no number', [row('5', 1, '8..5')], '第5题的得分“8..5”格式不正确，请修改后重新提交！'],
    ['less than nothing', [row('5', 1, '-1')], '第5题的得分“-1”格式不正确，请修改后重新提交！'],
    ['more than all, from the server', [row('1', 1, 12)], ''],
  ])('are held back or not: %s', (_case, rows, block) => expect(markingBlock(paperOf(rows))).toBe(block))

  it('may give nothing for a right answer that is worth nothing', () => {
    const questions = questionsOf({
      name: '',
      studyQuestionsList: [stored('1', 'radio', { fraction: 0 })],
      userQuestionsList: [row('1', 1, 0)],
    })
    expect(markingBlock(questions)).toBe('')
  })

  it('are sent for what was answered', () => {
    expect(sentMarks(paperOf([row('5', 1, '8.5'), row('1', 2, 0)]))).toEqual([
      { questionsId: '1', isCorrect: 2, fraction: 0 },
      { questionsId: '5', isCorrect: 1, fraction: 8.5 },
    ])
  })
})
