/**
 * What a form's settings say of its fields: shown, required, read-only, and which options are offered. Pure
 * answers to the values of the moment; whoever asks decides what to do with them.
 */
import { JSONparse } from '../data'
import { equalValue } from './compare'
import { kindNamed } from './fieldKinds'
import { isBox, type FormStyleItem } from './layout'
import type { DefineFormVo, FieldOption } from './model'
import { allOptions, heldKeys } from './options'

/** The settings of a form, as the server keeps them. */
export interface FormSetVo {
  id?: string
  /** JSON text of `FormSettings`. */
  dataJson?: string | null
  [other: string]: unknown
}

interface LayoutCondition {
  /** The field whose value is tested. */
  field: string
  formType: string
  symbol: string
  defineFormContent?: unknown[]
}

interface FormSettings {
  formLayoutRuleVoList?: {
    isEnable?: unknown
    formConfigVo?: {
      jsonDataList?: {
        condition?: LayoutCondition[]
        operation?: {
          childCondition?: LayoutCondition[]
          childOperation?: { operationType: Operation; field?: string | string[] }[]
        }[]
      }[]
    }
  }[]
  formDependVoList?: FormDependVo[]
}

interface FormDependVo {
  /** The field whose options are offered… */
  formId: string
  /** …by what this one holds. */
  parentFormId: string
  formConfigVo?: { jsonData?: Record<string, (string | number)[]> }
}

export type Operation = 'show' | 'required' | 'readonly'

export interface FormRules {
  /** For each operation, the fields that it names, each with the alternatives that make it apply. */
  actions: Partial<Record<Operation, Map<string, LayoutCondition[][]>>>
  dependencies: FormDependVo[]
}

export const noRules: FormRules = { actions: {}, dependencies: [] }

export function readRules(settings: FormSetVo | null | undefined): FormRules {
  const { formLayoutRuleVoList, formDependVoList } =
    JSONparse<FormSettings | null>(settings?.dataJson || null) ?? {}
  const actions: FormRules['actions'] = {}
  const branches = (formLayoutRuleVoList ?? [])
    .filter(rule => rule.isEnable)
    .flatMap(rule => rule.formConfigVo?.jsonDataList ?? [])

  for (const { condition = [], operation = [] } of branches) {
    for (const { childCondition = [], childOperation = [] } of operation) {
      for (const { operationType, field = [] } of childOperation) {
        const named = (actions[operationType] ??= new Map())
        for (const id of [field].flat()) {
          named.set(id, [...(named.get(id) ?? []), [...condition, ...childCondition]])
        }
      }
    }
  }
  return { actions, dependencies: formDependVoList ?? [] }
}

export interface FieldState {
  show: boolean
  required: boolean
  readonly: boolean
  /** The value does not survive what the rules say. */
  clear: boolean
  /** Its address is hidden: the field cannot be asked for, but its value stands. */
  waived: boolean
}

const plainState: FieldState = { show: true, required: false, readonly: false, clear: false, waived: false }

export interface FormOfRules {
  rules: FormRules
  layout: FormStyleItem[]
  fields: DefineFormVo[]
  valueOf: (fieldId: string) => unknown
}

/** What the rules say of each field of the layout, by its id. */
export function evaluate(form: FormOfRules): Map<string, FieldState> {
  const fieldOf = new Map(form.fields.map(field => [field.identification, field]))
  const byId = new Map(form.fields.map(field => [field.id, field]))
  const states = new Map<string, FieldState>()

  const holds = (condition: LayoutCondition) =>
    equalValue(
      form.valueOf(condition.field),
      expectedOf(condition, byId.get(condition.field)),
      condition.symbol,
      condition.formType,
    )

  function answer(operation: Operation, id: string): { applies: boolean; tested: boolean } {
    const alternatives = form.rules.actions[operation]?.get(id)
    if (!alternatives) return { applies: operation === 'show', tested: false }
    return {
      applies: alternatives.some(conditions => conditions.length > 0 && conditions.every(holds)),
      tested: Boolean(alternatives.at(-1)?.length),
    }
  }

  function walk(items: FormStyleItem[], above: FieldState): void {
    for (const item of items) {
      const field = fieldOf.get(item.identification)
      const state = field ? stateOf(field.id, above) : above
      if (field) states.set(field.id, state)
      if (isBox(item)) walk(item.children ?? [], item.id === 'group' ? state : throughAddress(state, above))
    }
  }

  function stateOf(id: string, above: FieldState): FieldState {
    const show = answer('show', id)
    const readonly = answer('readonly', id).applies
    return {
      show: above.show && show.applies,
      required: answer('required', id).applies,
      readonly,
      clear: above.clear || readonly || (!show.applies && show.tested),
      waived: above.waived,
    }
  }

  walk(form.layout, plainState)
  return states
}

/** A hidden group takes its fields along; a hidden address only spares them the question. */
const throughAddress = (address: FieldState, above: FieldState): FieldState => ({
  ...above,
  waived: above.waived || !address.show,
})

const idsOf = ({ identification, id }: FieldOption): string[] =>
  [identification, id].filter(key => key !== undefined && key !== null).map(String)

const keysOf = (option: FieldOption): string[] => [...idsOf(option), option.value]

const optionNamed = (options: FieldOption[], name: unknown): FieldOption | undefined =>
  options.find(option => keysOf(option).includes(String(name)))

/** A condition names options by their key, their id or their label; values hold their key. */
function expectedOf({ formType, defineFormContent = [] }: LayoutCondition, field?: DefineFormVo): unknown[] {
  if (!field || !kindNamed(formType).isChoice) return defineFormContent
  const options = allOptions(field)
  return defineFormContent.map(name => {
    const option = optionNamed(options, name)
    return option?.identification ?? option?.id ?? name
  })
}

/** Whether an option is offered beside what the field above it holds. */
export function isOffered(
  option: FieldOption,
  fieldId: string,
  { dependencies }: FormRules,
  fields: DefineFormVo[],
  valueOf: (fieldId: string) => unknown,
): boolean {
  const dependency = dependencies.find(({ formId }) => formId === fieldId)
  if (!dependency) return true
  const parent = fields.find(({ id }) => id === dependency.parentFormId)
  const map = dependency.formConfigVo?.jsonData ?? {}
  const parentOptions = parent ? allOptions(parent) : []
  const keys = keysOf(option)
  return heldKeys(valueOf(dependency.parentFormId)).some(held =>
    allowedBy(map, optionNamed(parentOptions, held)).some(key => keys.includes(String(key))),
  )
}

function allowedBy(map: Record<string, (string | number)[]>, parent?: FieldOption): (string | number)[] {
  if (!parent) return []
  const ids = idsOf(parent)
  const key = (ids.length ? ids : [parent.value]).find(id => id in map)
  if (key === undefined) return []
  return map[key]!.length ? map[key]! : (map[parent.value] ?? [])
}

/** The fields that hang on another one, directly or through others, in the order in which they are emptied. */
export function dependantsOf(fieldId: string, { dependencies }: FormRules): string[] {
  const found = new Set<string>()
  const collect = (parent: string) => {
    for (const { formId, parentFormId } of dependencies) {
      if (parentFormId !== parent || formId === fieldId || found.has(formId)) continue
      found.add(formId)
      collect(formId)
    }
  }
  collect(fieldId)
  return [...found]
}
