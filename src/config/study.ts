/** The words and colours of courses and exams. */
import type { GlyphName } from './glyphs'
import { vocabulary } from './vocabulary'

interface Result {
  text: string
  colour: string
  glyph: GlyphName
}

const GREEN = '#22CC81'
const RED = '#FF5E5E'
const AMBER = '#FFB80F'

/** Of a paper that was handed in. */
export const examResults = vocabulary<Result>({
  1: { text: '合格', colour: GREEN, glyph: 'smile' },
  2: { text: '不合格', colour: RED, glyph: 'sad' },
  3: { text: '待批改', colour: AMBER, glyph: 'help' },
})

/** Of the answer to one question. */
export const answerResults = vocabulary<Result>({
  1: { text: '答对了', colour: GREEN, glyph: 'trust' },
  2: { text: '答错了', colour: RED, glyph: 'error' },
  3: { text: '未判题', colour: AMBER, glyph: 'help' },
})

/** How far the user is with an exam. */
export const examStates = vocabulary<string>({ 0: '未考试', 1: '已考试', 2: '考试中' })

/** Of the score that an exam is passed with. */
export const PASS_COLOUR = '#39C883'
