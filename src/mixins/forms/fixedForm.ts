/**
 * A form whose fields the app itself knows. Its values are a record of the screen's own; the fields tell how each
 * of them is asked for. `EditCustomerForm` draws it like any other.
 */
import { shallowReactive, toValue, type Component, type MaybeRefOrGetter } from 'vue'
import type { Vocabulary } from '@/config/vocabulary'
import type { ListedRecord } from '@/mixins/records/businessRecords'
import type { Loaded } from '@/mixins/server/loaded'
import { isRecord } from '@/util/data'
import type { DefineFormVo, FieldAttributes } from '@/util/defineForm/model'
import { useDefinedForm, type DefinedForm, type FormEntry } from './definedForm'
import type { UploadFileRef } from './uploads'

/** One of a list that the server keeps, with whatever else the screen wants to know of it. */
export interface Row {
  id: string
  name?: string
  /** A second line. */
  remark?: string
  /** Shown, and not to be chosen. */
  disabled?: boolean
}

/** A colleague or a department. Of one who is held by the id alone the company's list tells the name. */
export interface Person {
  id: string
  name?: string
  /** The department in which a colleague was found. */
  branchId?: string
}

export interface PickedProduct {
  id: string
  name: string
  /** In units. */
  price?: number
}

export type PickedRecord = ListedRecord & { name: string }

/** What a field of each kind holds. */
interface Kinds {
  text: string
  textarea: string
  rich_text: string
  phone: string
  email: string
  number: string
  /** In units, as it is typed. */
  amount: string
  percent: string
  /** YYYY-MM-DD, or as exact as the `dateFormat` of its attributes asks for. */
  date: string
  /** The id of an option. */
  radio: string
  checkbox: string[]
  /** The ids of tags. */
  tags: string[]
  row: Row | undefined
  rows: Row[]
  /** Any of the company's records, found by its name. */
  record: PickedRecord | undefined
  product: PickedProduct | undefined
  person: Person | undefined
  people: Person[]
  upload: UploadFileRef[]
}

type KindOf<Value> = {
  [Kind in keyof Kinds]: [Value] extends [Kinds[Kind]] ? Kind : never
}[keyof Kinds]

export interface Option {
  id: string
  name: string
  color?: string
}

/** What the widgets of the app's own fields are told beside their value. */
export interface OwnField {
  /** Stands in place of the widget of the kind. */
  widget?: Component
  /** Those to choose from. */
  rows?: MaybeRefOrGetter<Loaded<readonly Row[]>>
  /** Told in place of the rows while something else has to be chosen before. */
  needs?: () => string | false
  /** What the widget, or the picker that it opens, is set to. */
  settings?: object
  locked?: MaybeRefOrGetter<boolean>
  /** Stands below the field; nothing while it is on its way. */
  note?: () => string | undefined
}

interface Field<Key, Value> extends OwnField {
  key: Key
  label: string
  /** "text" unless told. */
  kind?: KindOf<Value>
  /** Stands in the field while it is empty. */
  hint?: string
  required?: MaybeRefOrGetter<boolean>
  /** Told when it is missing; the hint unless told. */
  missing?: string
  /** Answers what is wrong with a value that is there. */
  check?: (value: Value) => string | false
  options?: readonly Option[] | Vocabulary<string>
  /** How many characters it takes, or files. */
  most?: number
  attributes?: FieldAttributes
  shown?: () => boolean
  /** The user has chosen it: not called for what the screen fills in. */
  chosen?: (value: Value) => void
  /** As `chosen`, but only for another one than stood there: what belongs to the old one goes. */
  changed?: (value: Value) => void
}

export type FixedField<Values> = { [Key in keyof Values]-?: Field<Key, Values[Key]> }[keyof Values]

/** As far as the form itself is concerned, whatever its values are. */
type AnyField = Omit<Field<string, unknown>, 'kind'> & { kind?: keyof Kinds }

function definitionOf({ key, label, kind = 'text', hint, missing = hint, ...field }: AnyField): DefineFormVo {
  const { most, options = [], attributes } = field
  const offered = Array.isArray(options)
    ? options
    : Object.entries(options).map(([id, name]) => ({ id, name }))
  return {
    id: key,
    identification: key,
    systemField: key,
    name: label,
    formType: kind,
    remark: hint,
    prompt: missing,
    attributes: {
      ...(most && {
        limitWords: { isEnable: 1, minWordsNumber: 0, maxWordsNumber: most },
        fileMaxCount: most,
      }),
      ...attributes,
    },
    formOptionVoList: offered.map(({ id, name, color }) => ({ identification: id, value: name, color })),
  }
}

const idOf = (value: unknown): unknown => (isRecord(value) ? value.id : value)

export function useFixedForm<Values extends object>(
  values: Values,
  fields: readonly FixedField<Values>[],
): DefinedForm {
  const known = fields as readonly unknown[] as readonly AnyField[]
  const held = values as Record<string, unknown>
  const form = useDefinedForm()

  form.fill({
    defineFormList: known.map(definitionOf),
    formStyle: { content: known.map(({ key }) => ({ identification: key })) },
  })
  form.entries.value = form.entries.value.map((entry, index) => {
    const field = known[index]!
    return shallowReactive<FormEntry>({
      ...entry,
      own: field,
      check: field.check,
      get defineFormContent() {
        return held[field.key]
      },
      set defineFormContent(value) {
        held[field.key] = value
      },
      get show() {
        return field.shown?.() ?? true
      },
      get required() {
        return toValue(field.required) ?? false
      },
    })
  })

  function setValue(entry: FormEntry, value: unknown): void {
    const field = known.find(({ key }) => key === entry.defineFormId)
    const isOther = idOf(value) !== idOf(entry.defineFormContent)
    form.setValue(entry, value)
    field?.chosen?.(value)
    if (isOther) field?.changed?.(value)
  }

  return { ...form, setValue }
}

/** A record or a person that comes as an id with its name; nothing without an id. */
export const pickOf = (id?: string | null, name?: string | null) =>
  id ? { id, name: name ?? '' } : undefined
