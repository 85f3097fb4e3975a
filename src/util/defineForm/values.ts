/** A value's way from the record to the editor, back to the server, and onto the page. */
import { isNothing } from '../data'
import { kindNamed, kindOf } from './fieldKinds'
import { attributesOf, isOn, type DefineFormContentVo, type DefineFormVo } from './model'
import { namedOptions } from './options'

/** The definition that a value brings along, or as much of it as its own members tell. */
const fieldOf = ({ filedData, defineFormVo, defineFormId, formType, systemField }: DefineFormContentVo) =>
  filedData ?? defineFormVo ?? { id: defineFormId ?? '', name: '', formType: formType ?? '', systemField }

/** The value to edit: the stored one or, for a record that holds none, the field's default. */
export function getDefineFormContent(
  item: DefineFormContentVo | null | undefined,
  field: DefineFormVo | undefined = item ? fieldOf(item) : undefined,
  useDefault = true,
): unknown {
  if (!field) return ''
  if (item) return kindOf(field).decode(item.defineFormContent)
  const given = useDefault ? defaultOf(field) : undefined
  return isNothing(given) ? kindOf(field).empty() : given
}

function defaultOf(field: DefineFormVo): unknown {
  const { defaultValue } = attributesOf(field)
  if (!kindNamed(field.formType).isChoice) return defaultValue
  const offered = field.formOptionVoList?.some(
    ({ identification, isDeleted }) => identification === defaultValue && !isOn(isDeleted),
  )
  if (!offered) return undefined
  return field.formType === 'checkbox' ? [defaultValue] : defaultValue
}

/** Puts a new value into a form's list. */
export function setFormFieldList(
  list: DefineFormContentVo[],
  index: number,
  members: DefineFormContentVo,
  field: DefineFormVo,
): void {
  list[index] = {
    defineFormId: field.id,
    systemField: field.systemField ?? '',
    formType: field.formType ?? '',
    ...members,
  }
}

/** Turns an edited value into the one to send. Once only: take a copy of what is still on the screen. */
export function setFormContent(item: DefineFormContentVo): void {
  const isList = Array.isArray(item.defineFormContent)
  if (item.show === false || item.mute) item.defineFormContent = isList ? [] : ''
  item.defineFormContent = isList
    ? JSON.stringify(item.defineFormContent)
    : kindOf(fieldOf(item)).encode(item.defineFormContent)
}

/** The values as some records want them: with a 0 where an amount was left empty. */
export const zeroAmounts = <Item extends DefineFormContentVo>(list: Item[]): Item[] =>
  list.map(item =>
    kindNamed(item.formType ?? '').isMoney && item.defineFormContent === ''
      ? { ...item, defineFormContent: 0 }
      : item,
  )

/**
 * The item with its stored value as text, and with the options that it names. What has a unit gets it on a page
 * only.
 */
export function handleDefineFormContent<Item extends DefineFormContentVo>(
  item: Item,
  mode: 'form' | 'page' = 'form',
): Item {
  const field = fieldOf(item)
  const { defineFormContent: stored } = item
  if (mode === 'form' && kindOf(field).unit) return item
  return {
    ...item,
    defineFormContent: kindOf(field).show(stored, field),
    defineFormContentList: namedOptions(field, stored).flatMap(({ option }) => option ?? []),
  }
}

/** The text that shows a value on a page. */
export function getFindFormVal(item: DefineFormContentVo): string {
  const field = fieldOf(item)
  return kindOf(field).show(item.defineFormContent, field)
}

/** A record in a list, which holds its values by field or as a list named after its type. */
export type RecordWithValues = { detailMap?: Record<string, unknown> | null } & Record<string, unknown>

/** The text that shows a record's value in a field. */
export function getFindFormValById(listName: string, record: object, field: DefineFormVo): string {
  const { detailMap, [listName]: list } = record as RecordWithValues
  const stored = detailMap
    ? detailMap[field.id]
    : (list as DefineFormContentVo[] | undefined)?.find(item => item.defineFormId === field.id)
        ?.defineFormContent
  return getFindFormVal({ defineFormContent: stored, defineFormVo: field })
}

/** Reads listed records by the fixed roles of their fields, such as "name". */
export interface FieldReader {
  text: (record: object, systemField: string) => string
  label: (systemField: string) => string | undefined
}

export function fieldReader(objectType: string, fields: DefineFormVo[]): FieldReader {
  const bySystemField = new Map(fields.map(field => [field.systemField, field]))
  return {
    text(record, systemField) {
      const field = bySystemField.get(systemField)
      return field ? getFindFormValById(`${objectType}DetailVoList`, record, field) : ''
    },
    label: systemField => bySystemField.get(systemField)?.name,
  }
}
