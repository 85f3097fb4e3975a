/**
 * A form whose fields the company defines on the server, while it is filled in: its values, what the rules say
 * of each field, and what is sent. `EditCustomerForm` draws it.
 *
 * Values are replaced, never changed in place, so that a change redraws its own field alone.
 */
import { computed, markRaw, shallowReactive, shallowRef, watch } from 'vue'
import { apiFor } from '@/api/asker'
import { answerOf } from '@/common/reply'
import { useObjection } from '@/mixins/server/unfinished'
import { useAsker } from '@/util/asker'
import { deepcopy, isEmpty } from '@/util/data'
import { kindOf } from '@/util/defineForm/fieldKinds'
import { layoutOf, type FormStyleVo } from '@/util/defineForm/layout'
import {
  isAddressLevel,
  isLookedUp,
  prepareFields,
  type DefineFormContentVo,
  type DefineFormVo,
  type FieldOption,
} from '@/util/defineForm/model'
import {
  evaluate,
  isOffered,
  noRules,
  offeredBelow,
  readRules,
  type FieldState,
  type FormSetVo,
} from '@/util/defineForm/rules'
import { getDefineFormContent, getFindFormVal, setFormContent } from '@/util/defineForm/values'
import type { OwnField } from './fixedForm'
import { useFormFaults } from './formFaults'
import { noFiguresYet } from './formulas'
import { useUnsavedChanges } from './unsavedChanges'

export interface FormEntry extends DefineFormContentVo {
  defineFormId: string
  filedData: DefineFormVo
  /** The value as it was stored: an option that has been deleted since is still offered. */
  readonly stored?: unknown
  /** What the record called it: of a region only the code is edited. */
  readonly storedName?: string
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
  /** A stored record: what rules lock keeps its value. */
  noCleanUp?: boolean
  /** Layout rules apply. Without them every field is shown, and none is locked. */
  isCheckRule?: boolean
  /** Fields start without their defaults: what nobody has touched holds nothing. */
  startsEmpty?: boolean
  /** Some fields of a larger form: where the one above is not among them, all options are offered. */
  isExcerpt?: boolean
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

/** A row that is added outside of any set-up is handed the objection of the form that it belongs to. */
export function useDefinedForm(stopSave = useObjection()) {
  const asker = useAsker()
  const { noteChange } = useUnsavedChanges()
  const fields = shallowRef<DefineFormVo[]>([])
  const layout = shallowRef(layoutOf())
  const entries = shallowRef<FormEntry[]>([])
  const settings = shallowRef<FormSetVo | null>(null)
  const formStyleId = shallowRef('')
  const options = shallowRef<FormOptions>({})
  const isStored = shallowRef(false)
  const figures = noFiguresYet()
  const registry = shallowReactive<RegistryEntry>({ ...typedName, isTyc: false })

  const byId = computed(() => new Map(entries.value.map(entry => [entry.defineFormId, entry])))
  const rules = computed(() => {
    const { actions, dependencies } = readRules(settings.value)
    return options.value.isCheckRule === false ? { ...noRules, dependencies } : { actions, dependencies }
  })
  const hasRules = computed(() => Object.keys(rules.value.actions).length > 0)

  const entryByKey = computed(
    () => new Map(fields.value.map(({ identification, id }) => [identification, byId.value.get(id)])),
  )

  const valueOf = (fieldId: string): unknown => byId.value.get(fieldId)?.defineFormContent

  /** Takes over what the server answered for a new or a stored record. */
  function fill(contents: FormContents, given: FormOptions = {}): void {
    options.value = given
    isStored.value = Boolean(contents.detailList)
    fields.value = markRaw(prepareFields(contents.defineFormList))
    entries.value = fields.value.map(field => entryOf(field, contents.detailList))
    Object.assign(registry, { ...typedName, isTyc: isStored.value || !fields.value.some(isLookedUp) })
    const styles = [contents.formStyle].flat()
    formStyleId.value = styles[0]?.id ?? ''
    layout.value = layoutOf(...styles)
    takeSettings(contents.formSetVo)
  }

  /** Asks for the newest settings of a kind of form, unless some came with it. Refused, it does without. */
  async function askSettings(objectType: string, templateId = ''): Promise<void> {
    if (settings.value?.id) return
    const asked = fields.value
    const query = { templateId, objectType }
    const { success, data } = answerOf(await apiFor(asker).getFormSetFindNew<FormSetVo>(query))
    // the form may have been filled with another one's fields meanwhile
    if (success === 0 && asked === fields.value) takeSettings(data)
  }

  function takeSettings(given: FormSetVo | null = null): void {
    settings.value = given
    keepOffered()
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
      storedName:
        stored && isAddressLevel(field.formType)
          ? getFindFormVal({ ...stored, defineFormVo: field })
          : undefined,
    })
  }

  const states = computed(() =>
    hasRules.value
      ? evaluate({
          rules: rules.value,
          layout: layout.value,
          fields: fields.value,
          valueOf,
          keepsLocked: options.value.noCleanUp,
        })
      : new Map<string, FieldState>(),
  )

  watch(
    states,
    () => {
      for (const [id, state] of states.value) Object.assign(byId.value.get(id) ?? {}, state)
    },
    { flush: 'sync' },
  )

  const emptyValue = ({ filedData }: FormEntry): unknown => kindOf(filedData).empty()

  /** What the field counts as: for rules, for figures, and for the server. */
  const countedValue = (entry: FormEntry): unknown =>
    entry.mute ? emptyValue(entry) : entry.defineFormContent

  const countedById = (fieldId: string): unknown => {
    const entry = byId.value.get(fieldId)
    return entry && countedValue(entry)
  }

  const offers = computed(() =>
    options.value.isExcerpt
      ? {
          ...rules.value,
          dependencies: rules.value.dependencies.filter(({ parentFormId }) => byId.value.has(parentFormId)),
        }
      : rules.value,
  )

  const fotmOptionShow = (option: FieldOption, fieldId: string): boolean =>
    isOffered(option, fieldId, offers.value, fields.value, countedById)

  /**
   * Takes out the choices that those above them do not offer. What stands there decides: hidden or locked, it
   * empties nothing. A stored record stands as it was stored until the user changes a field.
   */
  function keepOffered(changed?: FormEntry): void {
    if (isStored.value && !changed) return
    const parents = changed
      ? [changed.defineFormId]
      : offers.value.dependencies.map(({ parentFormId }) => parentFormId)
    for (const [id, value] of offeredBelow(parents, offers.value, fields.value, valueOf)) {
      const entry = byId.value.get(id)!
      if (!changed && isEntered(entry)) stopSave(`${entry.filedData.name}已更新，请确认后再提交`)
      entry.defineFormContent = value
    }
  }

  const findBySystemField = (systemField: string) =>
    entries.value.find(entry => entry.systemField === systemField)

  /** What the user has entered last, field by field. */
  const entered = new WeakMap<FormEntry, unknown>()

  function setValue(entry: FormEntry, value: unknown): void {
    if (noteChange()) entered.set(entry, value)
    entry.defineFormContent = value
    keepOffered(entry)
  }

  /** What stands there is the user's own. */
  const isEntered = (entry: FormEntry): boolean =>
    entered.has(entry) && entered.get(entry) === entry.defineFormContent

  function fillIn(values: Map<FormEntry, unknown>): void {
    for (const [entry, value] of values) {
      const { defineFormContent: before, filedData } = entry
      if (kindOf(filedData).isMoney && !isEmpty(before) && Number(before) !== Number(value))
        stopSave('金额已更新，请确认后再提交')
      entry.defineFormContent = value
    }
    keepOffered()
    figures.fillings.value++
  }

  /** Those whose options hang on what a choice holds. */
  const choicesBelow = ({ defineFormId }: FormEntry): FormEntry[] =>
    offers.value.dependencies.flatMap(({ formId, parentFormId }) =>
      parentFormId === defineFormId ? (byId.value.get(formId) ?? []) : [],
    )

  /**
   * Fills fields in for the user, but never over what the user has entered. The choices below those that change
   * start from their defaults again.
   */
  function suggestValues(values: Map<FormEntry, unknown>): void {
    const isFree = (entry: FormEntry) => !entered.has(entry) || isEmpty(entry.defineFormContent)
    const changes = new Map(
      [...values].filter(([entry, value]) => isFree(entry) && value !== entry.defineFormContent),
    )
    for (const [changed] of changes)
      for (const choice of choicesBelow(changed))
        if (!values.has(choice) && !changes.has(choice) && !entered.has(choice))
          changes.set(choice, getDefineFormContent(undefined, choice.filedData))
    fillIn(changes)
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

  const faults = useFormFaults({ layout, isStored, entryByKey, fotmOptionShow })

  /** The values as they are sent, each with the members that the screen adds. The form itself stays as it is. */
  const toSend = (members: object = {}): DefineFormContentVo[] =>
    entries.value.map(entry => {
      const {
        filedData,
        richImgContent = [],
        stored: _stored,
        storedName: _storedName,
        waived: _waived,
        marked: _marked,
        ...item
      } = entry
      const copy = { ...item, filedData, defineFormContent: deepcopy(item.defineFormContent) }
      setFormContent(copy)
      if (!copy.mute && richImgContent.length) {
        copy.defineFormContent = [copy.defineFormContent, ...richImgContent].join('')
      }
      const { filedData: _field, mute: _mute, ...sent } = copy
      return { ...sent, ...members }
    })

  return {
    fields,
    layout,
    entries,
    settings,
    takeSettings,
    formStyleId,
    isStored,
    registry,
    fill,
    askSettings,
    valueOf,
    countedValue,
    entryById: (fieldId: string) => byId.value.get(fieldId),
    findBySystemField,
    setValue,
    isEntered,
    suggestValues,
    retype,
    setFieldValue,
    figures,
    fotmOptionShow,
    ...faults,
    toSend,
  }
}
