import { reactive } from 'vue'
import { showMessage } from '@/util/toasts'

/** Answers what is wrong with a field, or an empty text. */
export type FieldCheck = () => string

/** Checks a form: a field when the user leaves it, all of them before they are sent. */
export function useFieldChecks<Name extends string>(checks: Record<Name, FieldCheck>) {
  const names = Object.keys(checks) as Name[]
  const errors = reactive(Object.fromEntries(names.map(name => [name, '']))) as Record<Name, string>

  /** Marks every fault, and tells of the first. */
  function check(...checked: Name[]): boolean {
    for (const name of checked) errors[name] = checks[name]()
    const wrong = checked.find(name => errors[name])
    if (wrong) showMessage(errors[wrong])
    return !wrong
  }

  return { errors, check, checkAll: () => check(...names) }
}
