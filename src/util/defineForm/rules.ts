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
  /** Counts as empty for other rules, for figures and for the server, whatever stands in it. */
  mute: boolean
  /** Its address is hidden: the field cannot be asked for, but its value counts. */
  waived: boolean
}

export interface FormOfRules {
  rules: FormRules
  layout: FormStyleItem[]
  fields: DefineFormVo[]
  valueOf: (fieldId: string) => unknown
  /** What a rule locks counts all the same. */
  keepsLocked?: boolean
}

/** What the rules say of each field of the layout, by its id. */
export function evaluate({
  rules,
  layout,
  fields,
  valueOf,
  keepsLocked = false,
}: FormOfRules): Map<string, FieldState> {
  const fieldOf = new Map(fields.map(field => [field.identification, field]))
  const byId = new Map(fields.map(field => [field.id, field]))
  const parentOf = new Map(
    rules.dependencies.map(({ formId, parentFormId }) => [formId, parentFormId] as const).reverse(),
  )
  /** The boxes around each field of the layout, and which of them are groups: these take their fields along. */
  const groupsOf = new Map<string, string[]>()
  const addressesOf = new Map<string, string[]>()
  const boxes = new Set<string>()

  function walk(items: FormStyleItem[], groups: string[], addresses: string[]): void {
    for (const item of items) {
      const id = fieldOf.get(item.identification)?.id
      if (id !== undefined) {
        groupsOf.set(id, groups)
        addressesOf.set(id, addresses)
      }
      if (!isBox(item)) continue
      if (id === undefined) walk(item.children ?? [], groups, addresses)
      else {
        boxes.add(id)
        if (item.id === 'group') walk(item.children ?? [], [...groups, id], addresses)
        else walk(item.children ?? [], groups, [...addresses, id])
      }
    }
  }
  walk(layout, [], [])

  const answers = new Map<string, boolean>()
  /** The fields whose rules are being read. Where rules run in a circle, these are taken as they stand. */
  const open = new Set<string>()

  function applies(operation: Operation, id: string): boolean {
    const alternatives = rules.actions[operation]?.get(id)
    if (!alternatives) return operation === 'show'
    const key = `${operation} ${id}`
    const known = answers.get(key)
    if (known !== undefined) return known
    open.add(id)
    const answer = alternatives.some(conditions => conditions.length > 0 && conditions.every(holds))
    open.delete(id)
    answers.set(key, answer)
    return answer
  }

  const holds = (condition: LayoutCondition): boolean =>
    equalValue(
      isMute(condition.field) ? '' : valueOf(condition.field),
      expectedOf(condition, byId.get(condition.field)),
      condition.symbol,
      condition.formType,
    )

  const isHidden = (id: string): boolean =>
    [id, ...(groupsOf.get(id) ?? [])].some(place => !open.has(place) && !applies('show', place))

  const isLocked = (id: string): boolean => !boxes.has(id) && !open.has(id) && applies('readonly', id)

  /** A choice goes with the one on which its options hang. */
  function isMute(id: string, below: readonly string[] = []): boolean {
    if (open.has(id)) return false
    if (groupsOf.has(id) && (isHidden(id) || (!keepsLocked && isLocked(id)))) return true
    const parent = parentOf.get(id)
    return parent !== undefined && byId.has(parent) && !below.includes(id) && isMute(parent, [...below, id])
  }

  return new Map(
    [...groupsOf.keys()].map(id => [
      id,
      {
        show: !isHidden(id),
        required: !boxes.has(id) && applies('required', id),
        readonly: isLocked(id),
        mute: isMute(id),
        waived: addressesOf.get(id)!.some(address => !applies('show', address)),
      },
    ]),
  )
}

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

/**
 * What the choices below some fields hold of the options that are offered, where that is less than stands there: by
 * their ids. What hangs on a choice that stays, stays too.
 */
export function offeredBelow(
  parents: string[],
  rules: FormRules,
  fields: DefineFormVo[],
  valueOf: (fieldId: string) => unknown,
): Map<string, unknown> {
  const changed = new Map<string, unknown>()
  const standing = (id: string) => (changed.has(id) ? changed.get(id) : valueOf(id))

  function look(parent: string, first = parent): void {
    for (const { formId: id, parentFormId } of rules.dependencies) {
      const field = parentFormId === parent && fields.find(field => field.id === id)
      // what leads back to where it began does not take that out
      if (!field || id === first) continue
      const value = standing(id)
      const held = heldKeys(value)
      const offered = held.filter(key => {
        const option = optionNamed(allOptions(field), key)
        return option && isOffered(option, id, rules, fields, standing)
      })
      if (offered.length === held.length) continue
      changed.set(id, Array.isArray(value) ? offered : (offered[0] ?? ''))
      look(id, first)
    }
  }
  parents.forEach(parent => look(parent))
  return changed
}
