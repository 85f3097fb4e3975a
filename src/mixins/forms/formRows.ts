/** Several forms of one kind below each other, which the user adds and takes out. `FormRows` draws them. */
import { shallowRef } from 'vue'
import { useObjection, useSavesNeed } from '@/mixins/server/unfinished'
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
  const savesNeed = useSavesNeed('表单规则')
  const stopSave = useObjection()
  let definitions: FormContents = { defineFormList: [] }
  /** Nobody fills it in: it asks for the newest settings once, for all new rows. */
  const model = useDefinedForm()
  let asked: Promise<void> | undefined
  /** New rows whose rules are still to come. */
  const bare = new Set<DefinedForm>()
  let lastKey = 0

  /** Tells what every row is a form of; those that stand go. */
  function define(contents: FormContents): void {
    definitions = contents
    model.fill(contents)
    asked = undefined
    bare.clear()
    rows.value = []
  }

  async function addRules(form: DefinedForm): Promise<void> {
    if (!asked) {
      asked = model.askSettings(objectType)
      asked.catch(() => (asked = undefined))
    }
    await asked
    if (bare.delete(form)) form.takeSettings(model.settings.value)
  }

  /** With the values of a stored record, where there is one. */
  function add(given: Given, detailList?: FormContents['detailList']): void {
    const form = useDefinedForm(stopSave)
    form.fill({ ...definitions, detailList }, { noCleanUp: Boolean(detailList) })
    if (!detailList) {
      bare.add(form)
      savesNeed(() => Promise.all([...bare].map(form => form.expect(form.entries.value, addRules(form)))))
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
