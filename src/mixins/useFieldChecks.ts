import { reactive } from 'vue'
import { showMessage } from '@/util/notices'

/** Answers what is wrong with a field, or an empty text. */
export type FieldCheck = () => string

/** Checks a form: a field when the user leaves it, all of them before they are sent. */
export function useFieldChecks<Name extends string>(checks: Record<Name, FieldCheck>) {
  const names = Object.keys(checks) as Name[]
  const errors = reactive(Object.fromEntries(names.map(name => [name, '']))) as Record<Name, string>

  function check(name: Name): boolean {
    errors[name] = checks[name]()
    if (errors[name]) showMessage(errors[name])
    return !errors[name]
  }

  /** Stops at the first fault: a user mends one at a time. */
  const checkAll = (): boolean => names.every(check)

  return { errors, check, checkAll }
}
