/** Values of records by the fixed roles of their fields, such as "name": the fields' ids differ by company. */
import { computed } from 'vue'
import { areFieldsKnown, getFormItem } from '@/mixins/forms/formDefinitions'
import { loadOnShow, useKept, type Loaded } from '@/mixins/server/loaded'
import { useSetupStore } from '@/store/setup'
import type { DefineFormContentVo } from '@/util/defineForm/model'
import { getFindFormVal } from '@/util/defineForm/values'
import { moneyText, sumText } from '@/util/money'

export function useRecordValues(objectType: string) {
  const setup = useSetupStore()
  const fields = computed(() => setup.formItemData[objectType] ?? [])
  const bySystemField = computed(() => new Map(fields.value.map(field => [field.systemField, field])))

  const { state, load } = useKept(
    () => areFieldsKnown(objectType),
    () => getFormItem(objectType),
  )
  if (objectType) loadOnShow(load)

  const fieldOf = (systemField: string) => bySystemField.value.get(systemField)

  /** A record that is shown whole says itself of which fields its values are: the form's may not have come. */
  function itemOf(record: object | undefined, systemField: string): DefineFormContentVo | undefined {
    const field = fieldOf(systemField)
    const { [`${objectType}DetailVoList`]: list } = (record ?? {}) as Record<string, DefineFormContentVo[]>
    const item = list?.find(({ defineFormId, defineFormVo }) =>
      field ? defineFormId === field.id : defineFormVo?.systemField === systemField,
    )
    return item && { ...item, defineFormVo: field ?? item.defineFormVo }
  }

  /** As it is stored: amounts in thousandths, options by their keys. */
  const raw = (record: object | undefined, systemField: string): string =>
    String(itemOf(record, systemField)?.defineFormContent ?? '')

  return {
    /** Of the form's fields: without them no value of a list's row can be found. */
    get state() {
      return state.value
    },
    fieldOf,
    raw,
    /** The record's amount, in units. */
    money: (record: object | undefined): string =>
      state.value === 'ready' ? moneyText(raw(record, 'money')) : '--',
    /** What an amount of the records comes to, in units. */
    sum: (records: readonly object[], systemField = 'money'): string =>
      sumText(records.map(record => raw(record, systemField))),
    /** As it is shown. */
    text(record: object | undefined, systemField: string): string {
      const item = itemOf(record, systemField)
      return item ? getFindFormVal(item) : ''
    },
  }
}

export type RecordValues = ReturnType<typeof useRecordValues>

/** An amount that follows from such data: nothing while some is on its way, a dash when some did not come. */
export function knownAmount(
  needed: Pick<Loaded<unknown>, 'state'>[],
  text: () => string,
): string | undefined {
  if (needed.some(({ state }) => state === 'failed')) return '--'
  return needed.some(({ state }) => state === 'loading') ? undefined : `${text()}元`
}
