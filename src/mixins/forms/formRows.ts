/** Several forms of one kind below each other, which the user adds and takes out. `FormRows` draws them. */
import { shallowRef } from 'vue'
import { useObjection, useSavesWaitFor } from '@/mixins/server/unfinished'
import { orNothing } from '@/util/requests'
import { useDefinedForm, type DefinedForm, type FormContents } from './definedForm'

export interface FormRow {
  /** Stays with the row, whatever is added or taken out around it. */
  key: number
  form: DefinedForm
  /** What is asked for above the company's own fields. */
  head?: DefinedForm
}

/** `extend` adds to each row what the screen keeps of it, from what it was added with. */
export function useFormRows<Given, More extends { head?: DefinedForm }>(
  objectType: string,
  extend: (form: DefinedForm, given: Given) => More,
) {
  const rows = shallowRef<(FormRow & More)[]>([])
  const savesWaitFor = useSavesWaitFor()
  const stopSave = useObjection()
  let definitions: FormContents = { defineFormList: [] }
  /** The row that has asked for the newest settings, which are those of all others, too. */
  let asking: { form: DefinedForm; asked: Promise<void> } | undefined
  let lastKey = 0

  /** Tells what every row is a form of; those that stand go. */
  function define(contents: FormContents): void {
    definitions = contents
    asking = undefined
    rows.value = []
  }

  /** The rules of a new row come after it. Where they don't, it does without, and the next row asks again. */
  async function addRules(form: DefinedForm): Promise<void> {
    if (!asking) {
      const asked = form.askSettings(objectType)
      asking = { form, asked }
      asked.catch(() => (asking = undefined))
      return asked
    }
    const { asked, form: first } = asking
    await asked
    form.takeSettings(first.settings.value)
  }

  /** With the values of a stored record, where there is one. */
  function add(given: Given, detailList?: FormContents['detailList']): void {
    const form = useDefinedForm(stopSave)
    form.fill({ ...definitions, detailList }, { noCleanUp: Boolean(detailList) })
    if (!detailList) {
      const rules = orNothing(addRules(form))
      void savesWaitFor(form.expect(form.entries.value, rules))
    }
    rows.value = [...rows.value, { key: ++lastKey, form, ...extend(form, given) }]
  }

  function remove(key: number): void {
    rows.value = rows.value.filter(row => row.key !== key)
  }

  function complaint(): string {
    const complaints = rows.value.flatMap(({ head, form }) => [head?.complaint(), form.complaint()])
    return complaints.find(Boolean) ?? ''
  }

  return { rows, define, add, remove, complaint }
}
