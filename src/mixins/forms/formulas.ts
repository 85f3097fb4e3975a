/** Fields that the server calculates from others, worked out anew when those count differently. */
import { systemApi } from '@/api/system'
import { useLastTry, useSaveCheck, useSavesWaitFor } from '@/mixins/server/unfinished'
import { useAsker } from '@/util/asker'
import { isNothing } from '@/util/data'
import { kindNamed } from '@/util/defineForm/fieldKinds'
import { attributesOf, isOn, type DefineFormVo } from '@/util/defineForm/model'
import { getDefineFormContent } from '@/util/defineForm/values'
import { orNothing } from '@/util/requests'
import type { DefinedForm, FormEntry } from './definedForm'

function isCalculated(field: DefineFormVo): boolean {
  const { filledBy } = kindNamed(field.formType)
  return filledBy === 'server' || (filledBy === 'either' && isOn(attributesOf(field).isFormula))
}

const reads = (formula: DefineFormVo, systemField: string): boolean =>
  Boolean(attributesOf(formula).formula?.includes('${form_' + systemField + '}'))

/**
 * The calculated fields that depend on a changed one, directly or through others, in the order found. Those that
 * do not follow lead no further.
 */
export function formulaChain(
  fields: DefineFormVo[],
  changed: DefineFormVo,
  follows: (formula: DefineFormVo) => boolean = () => true,
): string[] {
  const formulas = fields.filter(
    field => isCalculated(field) && field.systemField && field.systemField !== changed.systemField,
  )
  const chain: string[] = []
  const follow = (systemField: string) => {
    for (const formula of formulas) {
      const name = formula.systemField!
      if (name === systemField || chain.includes(name) || !reads(formula, systemField)) continue
      if (!follows(formula)) continue
      chain.push(name)
      follow(name)
    }
  }
  if (changed.systemField) follow(changed.systemField)
  return chain
}

/** Two values count alike if this is the same. */
const countOf = ({
  defineFormContent: value,
  mute,
}: Pick<FormEntry, 'defineFormContent' | 'mute'>): string =>
  mute || isNothing(value) ? '' : JSON.stringify(value)

interface Change {
  entry: FormEntry
  /** When it was noticed: what is typed over a figure stands until something that it reads changes later. */
  moment: number
  /** A figure that has been shown, and is worked out itself. */
  isShown: boolean
  /** Its calculation got no answer, and was asked for once more. */
  isRetried?: boolean
  /** The user knows that it could not be worked out. */
  isTold?: boolean
}

/** Without an answer for so long a calculation has got lost. */
const PATIENCE = 10_000

type Outcome = 'answered' | 'lost' | 'silent'

/** What the work brings, or "silent" when it takes too long. */
function inTime<Answer>(work: Promise<Answer>): Promise<Answer | 'silent'> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(resolve, PATIENCE, 'silent')
    work.finally(() => clearTimeout(timer)).then(resolve, reject)
  })
}

/**
 * Calculates for one form, one thing after the other, each from what stands in the form when its turn comes.
 * Members see no figures before their form is sent: the server works them out for the staff only.
 */
export function useFormulas(form: DefinedForm, showType: () => string): () => Promise<void> {
  const asker = useAsker()
  const savesWaitFor = useSavesWaitFor()
  let moment = 0
  let running: Promise<void> = Promise.resolve()
  let isRunning = false
  const changes = new Map<FormEntry, Change>()
  /** Those whose calculation got no answer: asked for again with the next ones, and before the form is sent. */
  const lost: Change[] = []
  /** What a calculation has hidden or shown since the user's last change. It leads to one more, not to a circle. */
  const followed = new Set<FormEntry>()
  /** Figures that the user has typed over, and when. */
  const typedOver = new Map<FormEntry, number>()

  function note(change: Change): void {
    const isShown = change.isShown || Boolean(changes.get(change.entry)?.isShown)
    changes.set(change.entry, { ...change, isShown })
  }

  /** Notes what counts differently than the figures know: by the user, or because of a calculation. */
  function look(cause: 'user' | 'calculation'): void {
    if (cause === 'user') followed.clear()
    moment++
    for (const entry of form.entries.value) {
      const { defineFormContent: value, mute = false } = entry
      const known = form.reckoned.get(entry) ?? { value: '', mute }
      const isFigure = isCalculated(entry.filedData)
      if (isFigure && value !== known.value && form.isEntered(entry)) typedOver.set(entry, moment)
      const isShown = isFigure && known.mute && !mute && !typedOver.has(entry)
      if (isShown || countOf(entry) !== countOf({ defineFormContent: known.value, mute: known.mute })) {
        // what does not come to rest waits for the user
        if (followed.has(entry)) continue
        if (cause === 'calculation') followed.add(entry)
        note({ entry, moment, isShown })
      }
      form.reckoned.set(entry, { value, mute })
    }
  }

  /** The figures that follow from a change. What is hidden is not asked for, and what was typed over it stands. */
  function figuresOf({ entry: changed, moment: since, isShown }: Change): string[] {
    const follows = ({ id }: DefineFormVo) => {
      const figure = form.entryById(id)!
      if ((typedOver.get(figure) ?? since) < since) typedOver.delete(figure)
      return !figure.mute && !typedOver.has(figure)
    }
    const own = isShown && !changed.mute && changed.systemField ? [changed.systemField] : []
    return [...own, ...formulaChain(form.fields.value, changed.filedData, follows)]
  }

  const named = (names: readonly string[]) =>
    form.entries.value.filter(({ systemField }) => names.includes(systemField ?? ''))

  async function calculate({ systemField }: FormEntry, figures: string[]): Promise<Outcome> {
    const type = showType()
    const before = new Map(named(figures).map(entry => [entry, entry.defineFormContent]))
    const values = form.toSend().map(item => [item.systemField, item.defineFormContent ?? ''])
    const question = {
      editObject: type,
      editMasterObject: type,
      editField: systemField,
      formCalculateField: { [type]: figures.map(field => ({ field, order: 0 })) },
      masterDataMap: Object.fromEntries(values),
      detailDataMap: {},
    }
    type Answers = Record<string, Record<string, unknown>>
    const reply = await inTime(orNothing(systemApi.batchCalculate<Answers>(question, { quiet: true })))
    if (reply === 'silent') return reply
    // a gateway that has not reached the server names no `success`
    if (reply?.success === undefined) return 'lost'
    // refused, the figures stay as they are until the next change
    const answers = (reply.success === 0 && reply.data?.[type]) || {}
    for (const [entry, value] of before) {
      const name = entry.systemField ?? ''
      // what was entered meanwhile stands
      if (!(name in answers) || entry.defineFormContent !== value) continue
      entry.defineFormContent = getDefineFormContent({ defineFormContent: answers[name] }, entry.filedData)
      // it was worked out while it was shown: whether it is hidden by now is still to be seen
      form.reckoned.set(entry, { value: entry.defineFormContent, mute: false })
    }
    return 'answered'
  }

  async function run(): Promise<void> {
    isRunning = true
    try {
      while (changes.size) await takeTurn()
    } finally {
      isRunning = false
    }
  }

  async function takeTurn(): Promise<void> {
    const turn = [...changes.values()]
    changes.clear()
    const asked: string[][] = []
    for (const [place, change] of turn.entries()) {
      const figures = figuresOf(change)
      // those that have just been worked out together are not asked for again
      if (!figures.length || asked.some(others => figures.every(name => others.includes(name)))) continue
      asked.push(figures)
      const outcome = await calculate(change.entry, figures)
      if (outcome === 'silent') {
        // those behind it would wait as long
        lost.push(...turn.slice(place), ...changes.values())
        changes.clear()
        return
      }
      if (outcome === 'lost') lost.push(change)
      look('calculation')
    }
  }

  function start(cause: 'user' | 'calculation'): Promise<void> {
    if (asker !== 'staff' || !showType()) return Promise.resolve()
    look(cause)
    const figures = [...changes.values()].flatMap(figuresOf)
    if (figures.length && !isRunning) running = savesWaitFor(run())
    return form.expect(named(figures), running)
  }

  function askAgain(isAsked: (change: Change) => boolean = () => true): void {
    for (const change of lost.splice(0)) {
      if (isAsked(change)) note({ ...change, isRetried: true })
      else lost.push(change)
    }
  }

  useLastTry(hasWaited => {
    askAgain(({ isRetried }) => !hasWaited || !isRetried)
    void start('calculation')
  })

  /** Once: the next save goes out, whether they come or not. */
  useSaveCheck(() => {
    const news = named(lost.filter(({ isTold }) => !isTold).flatMap(figuresOf))
    for (const change of lost) change.isTold = true
    return news[0] ? `[${news[0].filedData.name}]未能计算，请确认后再提交` : ''
  })

  return () => {
    askAgain()
    return start('user')
  }
}
