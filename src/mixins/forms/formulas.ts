/** Fields that the server calculates from others, worked out anew when those count differently. */
import { shallowRef, watch } from 'vue'
import { systemApi } from '@/api/system'
import { moment } from '@/mixins/server/moments'
import { useLastTry, useSaveCheck } from '@/mixins/server/unfinished'
import { useAsker } from '@/util/asker'
import { isNothing } from '@/util/data'
import { kindNamed } from '@/util/defineForm/fieldKinds'
import { attributesOf, isOn, type DefineFormVo } from '@/util/defineForm/model'
import { getDefineFormContent } from '@/util/defineForm/values'
import { orNothing } from '@/util/requests'
import { PATIENCE } from '@/util/timing'
import { useCalculations, type Change } from './calculations'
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

/** What stands in a field, as far as its figures are concerned. */
interface Standing {
  value: unknown
  /** It counts as empty. */
  mute: boolean
}

const standingOf = ({ defineFormContent: value, mute = false }: FormEntry): Standing => ({ value, mute })

const countOf = ({ value, mute }: Standing): string => (mute || isNothing(value) ? '' : JSON.stringify(value))

const countsOtherwise = (before: Standing, now: Standing): boolean => countOf(before) !== countOf(now)

/** What the figures of a form know of it. The form keeps it, since it may be drawn more than once. */
export const noFiguresYet = () => ({
  /** What they have been worked out from. */
  known: new WeakMap<FormEntry, Standing>(),
  /** How often the screen itself has filled something in: they are worked out anew. */
  fillings: shallowRef(0),
})

/** What the work brings, or "silent" when it takes too long. */
function inTime<Answer>(work: Promise<Answer>): Promise<Answer | 'silent'> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(resolve, PATIENCE, 'silent')
    work.finally(() => clearTimeout(timer)).then(resolve, reject)
  })
}

/**
 * Calculates for one form, each thing from what stands in the form when its turn comes. Members see no figures
 * before their form is sent: the server works them out for the staff only.
 */
export function useFormulas(form: DefinedForm, showType: () => string): () => Promise<void> {
  const asker = useAsker()
  const { known, fillings } = form.figures
  /** Figures that the user has typed over, and when. */
  const typedOver = new Map<FormEntry, number>()
  /** What a calculation has hidden or shown since the user's last change. It leads to one more, not to a circle. */
  const followed = new Set<FormEntry>()
  const calculations = useCalculations({ figuresOf, calculate })

  // figures that come with a record stand until something changes; a new one has none
  watch(
    form.entries,
    entries => {
      for (const entry of entries) {
        const { value, mute } = standingOf(entry)
        if (!known.has(entry)) known.set(entry, { value: form.isStored.value ? value : '', mute })
      }
    },
    { immediate: true, flush: 'sync' },
  )

  /** Notes what counts differently than the figures know: by the user, or because of a calculation. */
  function look(cause: 'user' | 'calculation'): void {
    if (cause === 'user') followed.clear()
    const at = moment()
    for (const entry of form.entries.value) {
      const now = standingOf(entry)
      const before = known.get(entry) ?? now
      const isFigure = isCalculated(entry.filedData)
      if (isFigure && now.value !== before.value && form.isEntered(entry)) typedOver.set(entry, at)
      const isShown = isFigure && before.mute && !now.mute && !typedOver.has(entry)
      if (isShown || countsOtherwise(before, now)) {
        // what does not come to rest waits for the user
        if (followed.has(entry)) continue
        if (cause === 'calculation') followed.add(entry)
        calculations.add({ entry, at, isShown })
      }
      known.set(entry, now)
    }
  }

  /** What was typed over a figure stands until something that it reads changes later. */
  function isFree(figure: FormEntry, at: number): boolean {
    if ((typedOver.get(figure) ?? at) < at) typedOver.delete(figure)
    return !typedOver.has(figure)
  }

  /** What is hidden is not asked for. */
  function figuresOf({ entry: changed, at, isShown }: Change): string[] {
    const follows = ({ id }: DefineFormVo) => {
      const figure = form.entryById(id)!
      return isFree(figure, at) && !figure.mute
    }
    const own = isShown && !changed.mute && changed.systemField ? [changed.systemField] : []
    return [...own, ...formulaChain(form.fields.value, changed.filedData, follows)]
  }

  const named = (names: readonly string[]) =>
    form.entries.value.filter(({ systemField }) => names.includes(systemField ?? ''))

  async function calculate({ entry: changed }: Change, figures: string[]) {
    const before = new Map(named(figures).map(entry => [entry, entry.defineFormContent]))
    const reply = await inTime(orNothing(ask(changed, figures)))
    if (reply === 'silent') return reply
    if (reply?.success === 0) take(reply.data?.[showType()] ?? {}, before)
    look('calculation')
    // a refusal is an answer; a gateway that has not reached the server names no `success`
    return reply?.success === undefined ? 'lost' : 'answered'
  }

  function ask({ systemField }: FormEntry, figures: string[]) {
    const type = showType()
    const values = form.toSend().map(item => [item.systemField, item.defineFormContent ?? ''])
    return systemApi.batchCalculate<Record<string, Record<string, unknown>>>(
      {
        editObject: type,
        editMasterObject: type,
        editField: systemField,
        formCalculateField: { [type]: figures.map(field => ({ field, order: 0 })) },
        masterDataMap: Object.fromEntries(values),
        detailDataMap: {},
      },
      { quiet: true },
    )
  }

  /** What was entered since the question stands. */
  function take(answers: Record<string, unknown>, before: Map<FormEntry, unknown>): void {
    for (const [entry, value] of before) {
      const name = entry.systemField ?? ''
      if (!(name in answers) || entry.defineFormContent !== value) continue
      entry.defineFormContent = getDefineFormContent({ defineFormContent: answers[name] }, entry.filedData)
      // it was worked out while it was shown: whether it is hidden by now is still to be seen
      known.set(entry, { value: entry.defineFormContent, mute: false })
    }
  }

  function start(cause: 'user' | 'calculation'): Promise<void> {
    if (asker !== 'staff' || !showType()) return Promise.resolve()
    look(cause)
    const { figures, end } = calculations.start()
    return form.expect(named(figures), end)
  }

  useLastTry(hasWaited => {
    calculations.retry(hasWaited)
    void start('calculation')
  })

  useSaveCheck(() => {
    const [missing] = named(calculations.missing())
    return missing ? `[${missing.filedData.name}]未能计算，请确认后再提交` : ''
  }, calculations.noteTold)

  function recalculate(): Promise<void> {
    calculations.retry()
    return start('user')
  }
  // at once: a save that waits for what was filled in waits for its figures too
  watch(fillings, times => times && void recalculate(), { immediate: true, flush: 'sync' })

  return recalculate
}
