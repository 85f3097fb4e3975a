/** Several forms of one kind below each other, which the user adds and takes out. `FormRows` draws them. */
import { shallowRef } from 'vue'
import type { FormSetVo } from '@/util/defineForm/rules'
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
  let definitions: FormContents = { defineFormList: [] }
  /** The newest settings are asked for once, not for each row: there may be none. */
  let settings: FormSetVo | null | undefined
  let lastKey = 0

  /** Tells what every row is a form of; those that stand go. */
  function define(contents: FormContents): void {
    definitions = contents
    settings = contents.formSetVo?.id ? contents.formSetVo : undefined
    rows.value = []
  }

  /** With the values of a stored record, where there is one. */
  async function add(given: Given, detailList?: FormContents['detailList']): Promise<void> {
    const key = ++lastKey
    const form = useDefinedForm()
    const contents = { ...definitions, detailList, formSetVo: settings }
    const isKnown = settings !== undefined
    await form.fill(contents, detailList ? { noCleanUp: true } : isKnown ? {} : { objectType })
    if (!detailList) settings ??= form.settings.value
    rows.value = [...rows.value, { key, form, ...extend(form, given) }]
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
