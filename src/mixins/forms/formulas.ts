/** Fields that the server calculates from others, asked anew when one of those changes. */
import { systemApi } from '@/api/system'
import { useSavesWaitFor } from '@/mixins/server/unfinished'
import { useAsker } from '@/util/asker'
import { attributesOf, isOn, type DefineFormVo } from '@/util/defineForm/model'
import { getDefineFormContent } from '@/util/defineForm/values'
import { orNothing } from '@/util/requests'
import type { DefinedForm, FormEntry } from './definedForm'

const isCalculated = (field: DefineFormVo): boolean =>
  field.formType === 'formula' ||
  (['amount', 'number', 'percent'].includes(field.formType) && isOn(attributesOf(field).isFormula))

const reads = (formula: DefineFormVo, systemField: string): boolean =>
  Boolean(attributesOf(formula).formula?.includes('${form_' + systemField + '}'))

/** The calculated fields that depend on a changed one, directly or through others, in the order found. */
export function formulaChain(fields: DefineFormVo[], changed: DefineFormVo): string[] {
  const formulas = fields.filter(
    field => isCalculated(field) && field.systemField && field.systemField !== changed.systemField,
  )
  const chain: string[] = []
  const follow = (systemField: string) => {
    for (const formula of formulas) {
      const name = formula.systemField!
      if (name === systemField || chain.includes(name) || !reads(formula, systemField)) continue
      chain.push(name)
      follow(name)
    }
  }
  if (changed.systemField) follow(changed.systemField)
  return chain
}

/**
 * Calculates for one form. A late reply leaves alone what a later request has answered, or the user has entered.
 * Members see no figures before their form is sent: the server works them out for the staff only.
 */
export function useFormulas(form: DefinedForm, showType: () => string) {
  const asker = useAsker()
  const savesWaitFor = useSavesWaitFor()
  let requests = 0
  const answered = new Map<string, number>()
  /** The figures as they were calculated last. */
  const calculated = new WeakMap<FormEntry, unknown>()

  async function recalculate(changed: DefineFormVo): Promise<void> {
    const type = asker === 'staff' ? showType() : ''
    const chain = type ? formulaChain(form.fields.value, changed) : []
    if (!chain.length) return
    const request = ++requests
    const before = new Map(form.entries.value.map(entry => [entry, entry.defineFormContent]))
    const isUntouched = (entry: FormEntry) =>
      [before.get(entry), calculated.get(entry)].includes(entry.defineFormContent)

    const values = form.toSend().map(item => [item.systemField, item.defineFormContent ?? ''])
    const reply = await orNothing(
      systemApi.batchCalculate<Record<string, Record<string, unknown>>>({
        editObject: type,
        editMasterObject: type,
        editField: changed.systemField,
        formCalculateField: { [type]: chain.map(field => ({ field, order: 0 })) },
        masterDataMap: Object.fromEntries(values),
        detailDataMap: {},
      }),
    )
    // the figures stay as they are until the next change
    if (reply?.success !== 0) return

    for (const [name, stored] of Object.entries(reply.data?.[type] ?? {})) {
      if ((answered.get(name) ?? 0) > request) continue
      answered.set(name, request)
      for (const entry of form.entries.value) {
        if (entry.systemField !== name || !isUntouched(entry)) continue
        entry.defineFormContent = getDefineFormContent({ defineFormContent: stored }, entry.filedData)
        calculated.set(entry, entry.defineFormContent)
      }
    }
  }

  /** One by one: a figure may depend on several fields, through others too. */
  async function recalculateAll(changed: DefineFormVo[]): Promise<void> {
    for (const field of changed) await recalculate(field)
  }

  return (...changed: DefineFormVo[]): Promise<void> => savesWaitFor(recalculateAll(changed))
}
