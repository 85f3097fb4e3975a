/** What stands in the way of sending a form, told on the rows that ask for it. */
import { computed, shallowRef, toValue, type ComputedRef, type ShallowRef } from 'vue'
import { useAsker } from '@/util/asker'
import { kindOf } from '@/util/defineForm/fieldKinds'
import { isBox, type FormStyleItem } from '@/util/defineForm/layout'
import { isAddressLevel, isOpenOnNewRecords, type FieldOption } from '@/util/defineForm/model'
import { getOptions } from '@/util/defineForm/options'
import { complaintOf } from '@/util/defineForm/validate'
import type { FormEntry } from './definedForm'

interface FormToCheck {
  layout: ShallowRef<FormStyleItem[]>
  isStored: ShallowRef<boolean>
  /** By the names that the layout has for the fields. */
  entryByKey: ComputedRef<Map<string | undefined, FormEntry | undefined>>
  /** Whether an option is offered. */
  fotmOptionShow: (option: FieldOption, fieldId: string) => boolean
}

/** An address asks for its levels in one row, and for the point on the map beside its text. */
function rowInAddress(
  entry: FormEntry,
  placeOf: (formType: string) => FormEntry | undefined,
): FormEntry | undefined {
  if (isAddressLevel(entry.filedData.formType)) return placeOf('country')
  return entry.formType === 'location' ? placeOf('text') : entry
}

export function useFormFaults({ layout, isStored, entryByKey, fotmOptionShow }: FormToCheck) {
  const asker = useAsker()

  /** The row that asks for each field, in the order of the screen. */
  const rowOf = computed(() => {
    const rows = new Map<FormEntry, FormEntry | undefined>()

    function walk(items: FormStyleItem[], isAddress: boolean): void {
      const places = items.map(({ identification }) => entryByKey.value.get(identification))
      const placeOf = (type: string) => places.find(place => place?.formType === type)
      items.forEach((item, index) => {
        const entry = places[index]
        if (isBox(item)) walk(item.children ?? [], item.id !== 'group')
        else if (entry) rows.set(entry, isAddress ? rowInAddress(entry, placeOf) : entry)
      })
    }
    walk(layout.value, false)
    return rows
  })

  /** The fields that a row asks for. */
  const fieldsOfRow = computed(() => {
    const groups = new Map<FormEntry, FormEntry[]>()
    for (const [entry, row] of rowOf.value) if (row) groups.set(row, [...(groups.get(row) ?? []), entry])
    return groups
  })

  /** The user cannot change what stands there. */
  const isLocked = ({ readonly, own, filedData: field }: FormEntry): boolean =>
    Boolean(readonly || toValue(own?.locked)) ||
    (field.wchecked === false && (isStored.value || !isOpenOnNewRecords(field))) ||
    // customers find neither colleagues nor records
    (asker === 'member' && !own && kindOf(field).isLinked)

  /** Nobody is asked for what cannot be entered here: the server has the last word. */
  function canFill(entry: FormEntry, row: FormEntry): boolean {
    const { filedData: field, own, stored } = entry
    if (own) return true
    const { filledBy, isChoice } = kindOf(field)
    if (row.show === false || isLocked(row) || isLocked(entry) || filledBy === 'server') return false
    return !isChoice || getOptions(field, stored).some(option => fotmOptionShow(option, field.id))
  }

  const faultIn = (row: FormEntry, members: FormEntry[]): string =>
    members
      .filter(entry => canFill(entry, row))
      .map(complaintOf)
      .find(Boolean) ?? ''

  /** What is wrong with what a row asks for, once that is to be told. */
  const faultOf = (row: FormEntry): string =>
    row.marked ? faultIn(row, fieldsOfRow.value.get(row) ?? [row]) : ''

  /** What is on its way is not missing. */
  const expected = new Map<Promise<unknown>, readonly FormEntry[]>()

  function expect<Value>(values: readonly FormEntry[], work: Promise<Value>): Promise<Value> {
    const end = () => expected.delete(work)
    expected.set(work, [...(expected.get(work) ?? []), ...values])
    work.then(end, end)
    return work
  }

  /** How often the form was refused: each time its first marked row is shown. */
  const refusals = shallowRef(0)

  /** What stands in the way of sending the form, marked on its rows; an empty text when nothing does. */
  function complaint(): string {
    const coming = new Set([...expected.values()].flat())
    let first = ''
    for (const [row, members] of fieldsOfRow.value) {
      const fault = faultIn(
        row,
        members.filter(entry => !coming.has(entry)),
      )
      row.marked = Boolean(fault)
      first ||= fault
    }
    if (first) refusals.value++
    return first
  }

  /** The user has left a field: what the form itself wants of it is told at once. */
  function left(entry: FormEntry): void {
    if (entry.check) entry.marked = true
  }

  return { isLocked, faultOf, expect, refusals, complaint, left }
}
