/**
 * A form whose fields the company defines on the server, while it is filled in: its values, what the rules say
 * of each field, what stands in the way of sending it, and what is sent. `EditCustomerForm` draws it.
 *
 * Values are replaced, never changed in place, so that a change redraws its own field alone.
 */
import { computed, markRaw, shallowReactive, shallowRef, watch } from 'vue'
import { apiFor } from '@/api/asker'
import { useAsker } from '@/util/asker'
import { deepcopy, isEmpty } from '@/util/data'
import { layoutOf, type FormStyleVo } from '@/util/defineForm/layout'
import {
  isLookedUp,
  prepareFields,
  type DefineFormContentVo,
  type DefineFormVo,
  type FieldOption,
} from '@/util/defineForm/model'
import {
  dependantsOf,
  evaluate,
  isOffered,
  noRules,
  readRules,
  type FieldState,
  type FormSetVo,
} from '@/util/defineForm/rules'
import { complaintOf } from '@/util/defineForm/validate'
import { getDefineFormContent, setFormContent } from '@/util/defineForm/values'
import type { OwnField } from './fixedForm'
import { useUnsavedChanges } from './unsavedChanges'

export interface FormEntry extends DefineFormContentVo {
  defineFormId: string
  filedData: DefineFormVo
  /** The value as it was stored: an option that has been deleted since is still offered. */
  readonly stored?: unknown
  /** Its row says what is wrong with it, for as long as anything is. */
  marked?: boolean
  /** What the app knows of a field of its own. */
  own?: OwnField
}

export interface FormContents {
  defineFormList: DefineFormVo[]
  /** One layout, or several in a row. */
  formStyle?: FormStyleVo | null | (FormStyleVo | null)[]
  /** The values of a stored record. */
  detailList?: DefineFormContentVo[] | null
  formSetVo?: FormSetVo | null
}

export interface FormOptions {
  /** The form whose newest settings a new record takes. */
  objectType?: string
  templateId?: string
  /** A stored record: what rules hide or lock keeps its value on the screen. */
  noCleanUp?: boolean
  /** Layout rules apply. Without them every field is shown, and none is locked. */
  isCheckRule?: boolean
  /** Fields start without their defaults: what nobody has touched holds nothing. */
  startsEmpty?: boolean
}

/** Where a company's name comes from. */
export interface RegistryEntry {
  /** "tyc": from the business registry; "enter": typed. */
  entryMode: 'tyc' | 'enter'
  creditCode: string
  /** The name may be sent: it was found, or confirmed as typed, or is not looked up at all. */
  isTyc: boolean
  /** What the registry tells of the company. */
  businessMsg: object | null
}

/** What the registry entry of a name is that somebody typed. */
export const typedName = { entryMode: 'enter', creditCode: '', businessMsg: null } as const

export type DefinedForm = ReturnType<typeof useDefinedForm>

/** What is left of a value that a rule empties; records stay. */
function emptied(value: unknown): unknown {
  if (Array.isArray(value)) return value.length ? [] : value
  if (typeof value === 'number') return Math.min(value, 0)
  return typeof value === 'string' ? '' : value
}

export function useDefinedForm() {
  const asker = useAsker()
  const { noteChange } = useUnsavedChanges()
  const fields = shallowRef<DefineFormVo[]>([])
  const layout = shallowRef(layoutOf())
  const entries = shallowRef<FormEntry[]>([])
  const settings = shallowRef<FormSetVo | null>(null)
  const formStyleId = shallowRef('')
  const options = shallowRef<FormOptions>({})
  const isStored = shallowRef(false)
  const registry = shallowReactive<RegistryEntry>({ ...typedName, isTyc: false })

  const byId = computed(() => new Map(entries.value.map(entry => [entry.defineFormId, entry])))
  const rules = computed(() => {
    const { actions, dependencies } = readRules(settings.value)
    return options.value.isCheckRule === false ? { ...noRules, dependencies } : { actions, dependencies }
  })
  const hasRules = computed(() => Object.keys(rules.value.actions).length > 0)

  const valueOf = (fieldId: string): unknown => byId.value.get(fieldId)?.defineFormContent

  /** Takes over what the server answered for a new or a stored record. */
  async function fill(contents: FormContents, given: FormOptions = {}): Promise<void> {
    options.value = given
    isStored.value = Boolean(contents.detailList)
    fields.value = markRaw(prepareFields(contents.defineFormList))
    entries.value = fields.value.map(field => entryOf(field, contents.detailList))
    Object.assign(registry, { ...typedName, isTyc: isStored.value || !fields.value.some(isLookedUp) })
    const styles = [contents.formStyle].flat()
    formStyleId.value = styles[0]?.id ?? ''
    layout.value = layoutOf(...styles)
    settings.value = contents.formSetVo ?? null
    if (!settings.value?.id && given.objectType) await loadSettings(given)
  }

  function entryOf(field: DefineFormVo, detailList: FormContents['detailList']): FormEntry {
    const stored = detailList?.find(({ defineFormId }) => defineFormId === field.id)
    const value = !stored && options.value.startsEmpty ? '' : getDefineFormContent(stored, field)
    return shallowReactive({
      defineFormId: field.id,
      systemField: field.systemField ?? '',
      formType: field.formType,
      defineFormContent: value,
      id: stored?.id ?? '',
      richImgContent: [],
      filedData: field,
      stored: stored && value,
    })
  }

  async function loadSettings(given: FormOptions): Promise<void> {
    const { objectType, templateId = '' } = given
    const { success, data } = await apiFor(asker).getFormSetFindNew<FormSetVo>({
      templateId,
      objectType,
    })
    // the form may have been filled with another one's fields meanwhile
    if (success === 0 && given === options.value) settings.value = data ?? null
  }

  const states = computed(() =>
    hasRules.value
      ? evaluate({ rules: rules.value, layout: layout.value, fields: fields.value, valueOf })
      : new Map<string, FieldState>(),
  )

  let applying = false

  /** Emptying a field may change what the rules say of others: goes on until they agree. */
  function applyRules(): void {
    if (applying) return
    applying = true
    let applied: Map<string, FieldState>
    do {
      applied = states.value
      for (const [id, { clear, ...state }] of applied) {
        const entry = byId.value.get(id)
        if (!entry) continue
        Object.assign(entry, state)
        if (clear && !options.value.noCleanUp) entry.defineFormContent = emptied(entry.defineFormContent)
      }
    } while (applied !== states.value)
    applying = false
  }
  watch(states, applyRules, { flush: 'sync' })

  /** Empties the fields whose options hang on this one. */
  function clearFormIdValue(fieldId: string): void {
    for (const id of dependantsOf(fieldId, rules.value)) {
      const entry = byId.value.get(id)
      if (entry) entry.defineFormContent = emptied(entry.defineFormContent)
    }
  }

  const fotmOptionShow = (option: FieldOption, fieldId: string): boolean =>
    isOffered(option, fieldId, rules.value, fields.value, valueOf)

  const findBySystemField = (systemField: string) =>
    entries.value.find(entry => entry.systemField === systemField)

  /** The fields that the user has filled in. */
  const entered = new WeakSet<FormEntry>()

  function setValue(entry: FormEntry, value: unknown): void {
    if (noteChange()) entered.add(entry)
    entry.defineFormContent = value
  }

  /** The fields that the screen itself has filled in: `EditCustomerForm` has their figures worked out anew. */
  const filledIn = shallowRef<readonly DefineFormVo[]>([])

  function fillIn(values: Map<FormEntry, unknown>): void {
    for (const [entry, value] of values) entry.defineFormContent = value
    filledIn.value = [...filledIn.value, ...[...values.keys()].map(entry => entry.filedData)]
  }

  /** Fills fields in for the user, but never over what the user has entered. */
  function suggestValues(values: Map<FormEntry, unknown>): void {
    const isFree = (entry: FormEntry) => !entered.has(entry) || isEmpty(entry.defineFormContent)
    fillIn(
      new Map([...values].filter(([entry, value]) => isFree(entry) && value !== entry.defineFormContent)),
    )
  }

  /** A masked number cannot be mended, only typed anew. */
  function retype(entry: FormEntry): void {
    entry.defineFormContent = ''
    entry.defineFormContentNew = true
  }

  function setFieldValue(systemField: string, value: unknown): void {
    const entry = findBySystemField(systemField)
    if (entry) fillIn(new Map([[entry, value || '']]))
  }

  /** How often the form was refused: each time its first marked row is shown. */
  const refusals = shallowRef(0)

  /** What stands in the way of sending the form, marked on its rows; an empty text when nothing does. */
  function complaint(): string {
    const complaints = entries.value.map(complaintOf)
    entries.value.forEach((entry, index) => (entry.marked = Boolean(complaints[index])))
    const first = complaints.find(Boolean) ?? ''
    if (first) refusals.value++
    return first
  }

  /** The user has left a field: what the form itself wants of it is told at once. */
  function left(entry: FormEntry): void {
    if (entry.check) entry.marked = true
  }

  /** The values as they are sent, each with the members that the screen adds. The form itself stays as it is. */
  const toSend = (members: object = {}): DefineFormContentVo[] =>
    entries.value.map(entry => {
      const {
        filedData,
        richImgContent = [],
        stored: _stored,
        waived: _waived,
        marked: _marked,
        ...item
      } = entry
      const copy = { ...item, filedData, defineFormContent: deepcopy(item.defineFormContent) }
      setFormContent(copy)
      if (copy.show !== false && richImgContent.length) {
        copy.defineFormContent = [copy.defineFormContent, ...richImgContent].join('')
      }
      const { filedData: _field, ...sent } = copy
      return { ...sent, ...members }
    })

  return {
    fields,
    layout,
    entries,
    settings,
    formStyleId,
    isStored,
    registry,
    fill,
    valueOf,
    entryById: (fieldId: string) => byId.value.get(fieldId),
    findBySystemField,
    setValue,
    suggestValues,
    retype,
    setFieldValue,
    filledIn,
    clearFormIdValue,
    fotmOptionShow,
    refusals,
    complaint,
    left,
    toSend,
  }
}
