/** Fills a new record from the one that it is made for or made of. */
import { coreApi } from '@/api/core'
import { crmApi } from '@/api/crm'
import { systemApi } from '@/api/system'
import { answerOf, hasWorked } from '@/common/reply'
import { dataOf } from '@/mixins/server/loaded'
import { useSavesNeed, useSavesWaitFor } from '@/mixins/server/unfinished'
import {
  getMappingValue,
  isMaskedNumber,
  sourceValues,
  type FieldMapping,
  type SourceValues,
} from '@/util/defineForm/mapping'
import type { DefineFormContentVo } from '@/util/defineForm/model'
import { getDefineFormContent } from '@/util/defineForm/values'
import { isEmpty, isNothing } from '@/util/data'
import { isCallable } from '@/util/dialling'
import { latestOnly, orNothing } from '@/util/requests'
import { showRefusal } from '@/util/toasts'
import type { DefinedForm, FormEntry } from './definedForm'

const details = {
  customer: crmApi.getCustomerDetail,
  clue: crmApi.getClueDetail,
  agent: crmApi.getAgentDetail,
  deputy: crmApi.getDeputyDetail,
}

export type MappingSource = keyof typeof details

interface Mapping {
  toObjectType: string
  dataJsonArray?: FieldMapping[]
}

/** By the object types that are filled: one, or several joined by commas. */
export async function getObjectMappingFormList(
  objectType: string,
  toObjectType: string,
): Promise<Record<string, FieldMapping[]>> {
  const mappings = dataOf(await systemApi.getObjectMappingForm<Mapping[]>({ objectType, toObjectType })) ?? []
  return Object.fromEntries(mappings.map(mapping => [mapping.toObjectType, mapping.dataJsonArray ?? []]))
}

/** A record that the user may not see fills nothing. */
async function getDetailsMap(type: MappingSource, id: string): Promise<SourceValues> {
  const body = answerOf(await details[type]<Record<string, DefineFormContentVo[]>>({ id }))
  if (!hasWorked(body)) showRefusal(body)
  return sourceValues(body.data?.[`${type}DetailVoList`])
}

/** The source with whole numbers in place of the masked ones that fill something. What nobody knows fills nothing. */
export async function withWholeNumbers(
  source: SourceValues,
  mappings: FieldMapping[],
  { objectType, objectId }: { objectType: MappingSource; objectId: string },
): Promise<SourceValues> {
  async function wholeNumber(systemField: string, phone: string): Promise<string> {
    const query = { phone, objectId, objectType, systemField, channel: '' }
    const number = (await orNothing(coreApi.getPhoneByMasked(query)))?.data ?? ''
    return isCallable(number) ? number : ''
  }
  const isMapped = (name: string) => mappings.some(({ systemField }) => systemField === name)
  const values = [...source].map(async ([name, item]) => {
    if (!isMapped(name) || !isMaskedNumber(item)) return [name, item] as const
    const defineFormContent = await wholeNumber(name, String(item.defineFormContent))
    return [name, { ...item, defineFormContent }] as const
  })
  return new Map(await Promise.all(values))
}

/**
 * Mapped fields take what the source has, or else their default. All others keep what they hold, and so do those
 * that the user has entered.
 */
export function fillMapped(
  form: DefinedForm,
  mappings: FieldMapping[],
  source: SourceValues,
  entries = form.entries.value,
): void {
  const isMapped = ({ systemField }: FormEntry) =>
    mappings.some(({ toSystemField }) => toSystemField === systemField)
  const valueOf = ({ filedData }: FormEntry) => {
    const value = getMappingValue(mappings, filedData, source)
    return isNothing(value) ? getDefineFormContent(undefined, filedData) : value
  }
  form.suggestValues(new Map(entries.filter(isMapped).map(entry => [entry, valueOf(entry)])))
}

/** When another source is chosen before the record of the first has come, the first is dropped. */
export function useMapping(form: DefinedForm, toObjectType: string) {
  const mappings = new Map<MappingSource, Promise<FieldMapping[]>>()
  const newRequest = latestOnly()
  const savesWaitFor = useSavesWaitFor()
  const savesNeed = useSavesNeed('客户资料')

  function mappingsFrom(type: MappingSource): Promise<FieldMapping[]> {
    const known = mappings.get(type)
    if (known) return known
    const asked = askMappings(type)
    mappings.set(type, asked)
    asked.catch(() => mappings.delete(type))
    return asked
  }

  /** A new record can be made without: where they are refused, nothing is filled in, and the next source asks again. */
  async function askMappings(type: MappingSource): Promise<FieldMapping[]> {
    const body = answerOf(await systemApi.getObjectMappingForm<Mapping[]>({ objectType: type, toObjectType }))
    if (!hasWorked(body)) mappings.delete(type)
    return body.data?.find(mapping => mapping.toObjectType === toObjectType)?.dataJsonArray ?? []
  }

  async function fillFrom(type: MappingSource, id: string): Promise<void> {
    const isLatest = newRequest()
    if (!id) return
    const before = new Map(form.entries.value.map(entry => [entry, entry.defineFormContent]))
    const [fields, stored] = await Promise.all([mappingsFrom(type), getDetailsMap(type, id)])
    const source = await withWholeNumbers(stored, fields, { objectType: type, objectId: id })
    if (!isLatest()) return
    // what has been filled in meanwhile stands: the amount of an opportunity, say
    const untouched = form.entries.value.filter(entry => before.get(entry) === entry.defineFormContent)
    fillMapped(form, fields, source, untouched)
  }

  /** For a form that is still to be shown: it fails with this. */
  function fill(type: MappingSource, id = ''): Promise<void> {
    const open = form.entries.value.filter(
      entry => !form.isEntered(entry) || isEmpty(entry.defineFormContent),
    )
    return savesWaitFor(form.expect(open, fillFrom(type, id)))
  }

  return {
    fill,
    /** Another source was chosen: nothing is saved with what the one before has filled in. */
    refill: (type: MappingSource, id?: string): void => savesNeed(() => fill(type, id)),
  }
}
