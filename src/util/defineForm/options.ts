/** The options of choice fields, and those that a value names. */
import { JSONparse } from '../data'
import { isOn, type DefineFormVo, type FieldOption } from './model'

/** An option as it is offered for choosing. */
export interface Choice extends FieldOption {
  /** What a value stores. */
  id: string | number
  name: string
  checked: boolean
}

/** What a choice field's value holds: stored as JSON text, edited as a list, or a single option. */
export function heldKeys(value: unknown): (string | number)[] {
  const held = JSONparse(value)
  if (Array.isArray(held)) return held
  return value === '' || value === null || value === undefined ? [] : [value as string | number]
}

export function allOptions({ formOptionVoList, formOption }: DefineFormVo): FieldOption[] {
  if (formOptionVoList?.length) return formOptionVoList
  const options = JSONparse<DefineFormVo['formOption']>(formOption)
  if (!Array.isArray(options)) return []
  return options.map(option => (typeof option === 'string' ? { value: option } : option))
}

/** The options to choose from. A deleted one is offered only where the value still names it. */
export function getOptions(field: DefineFormVo, value: unknown = ''): Choice[] {
  const held = new Set(heldKeys(value).map(String))
  return allOptions(field)
    .map(option => {
      const id = option.identification ?? option.id ?? option.value
      return { ...option, id, name: option.value, checked: held.has(String(id)) }
    })
    .filter(option => option.checked || !isOn(option.isDeleted))
}

/** Each key that the value holds, with the option that it names, if there still is one. */
export function namedOptions(
  field: DefineFormVo,
  value: unknown,
): { key: string | number; option?: FieldOption }[] {
  const options = allOptions(field)
  return heldKeys(value).map(key => ({
    key,
    option: options.find(({ identification, id }) => [identification, id].map(String).includes(String(key))),
  }))
}
