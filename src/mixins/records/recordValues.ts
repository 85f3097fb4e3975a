/** Values of records by the fixed roles of their fields, such as "name": the fields' ids differ by company. */
import { computed } from 'vue'
import { getFormItem } from '@/mixins/forms/formDefinitions'
import { loadOnShow } from '@/mixins/server/loaded'
import { useSetupStore } from '@/store/setup'
import type { DefineFormContentVo } from '@/util/defineForm/model'
import { getFindFormVal } from '@/util/defineForm/values'
import { orNothing } from '@/util/requests'

export function useRecordValues(objectType: string) {
  const setup = useSetupStore()
  const fields = computed(() => setup.formItemData[objectType] ?? [])
  const bySystemField = computed(() => new Map(fields.value.map(field => [field.systemField, field])))

  // kept by the store: only what could not be loaded is asked for again
  if (objectType) loadOnShow(() => orNothing(getFormItem(objectType)))

  const fieldOf = (systemField: string) => bySystemField.value.get(systemField)

  function itemOf(record: object | undefined, systemField: string): DefineFormContentVo | undefined {
    const field = fieldOf(systemField)
    const { [`${objectType}DetailVoList`]: list } = (record ?? {}) as Record<string, DefineFormContentVo[]>
    const item = field && list?.find(({ defineFormId }) => defineFormId === field.id)
    return item && { ...item, defineFormVo: field }
  }

  return {
    /** All of the form. */
    get all() {
      return fields.value
    },
    fieldOf,
    /** As it is stored: amounts in thousandths, options by their keys. */
    raw: (record: object | undefined, systemField: string): string =>
      String(itemOf(record, systemField)?.defineFormContent ?? ''),
    /** As it is shown. */
    text(record: object | undefined, systemField: string): string {
      const item = itemOf(record, systemField)
      return item ? getFindFormVal(item) : ''
    },
  }
}

export type RecordValues = ReturnType<typeof useRecordValues>
