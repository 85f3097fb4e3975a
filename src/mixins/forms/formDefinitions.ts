/** The definitions of the company's forms, loaded once, and values looked up by their role. */
import { coreApi } from '@/api/core'
import { Refused } from '@/common/reply'
import { staffToken } from '@/common/session'
import { useSetupStore } from '@/store/setup'
import { prepareFields, type DefineFormContentVo, type DefineFormVo } from '@/util/defineForm/model'
import { getFindFormVal } from '@/util/defineForm/values'
import { isStillHere, signInOf } from '@/util/signIns'

const loading = new Map<string, Promise<DefineFormVo[]>>()

/** The fields of an object type's form, or of a template's. What has failed is tried again the next time. */
export async function getFormItem(objectType = '', tableId = ''): Promise<DefineFormVo[]> {
  const key = tableId || objectType
  const known = useSetupStore().formItemData[key]
  if (known?.length) return known
  // tickets have templates only
  if (key === 'ticket') return []

  const request = `${staffToken()}/${key}`
  const running = loading.get(request) ?? load(key, objectType, tableId)
  loading.set(request, running)
  return running.finally(() => loading.delete(request))
}

export const areFieldsKnown = (objectType: string): boolean =>
  objectType === 'ticket' || objectType in useSetupStore().formItemData

async function load(key: string, type: string, tableId: string): Promise<DefineFormVo[]> {
  const own = signInOf('staff')
  const { success, data, msg } = await coreApi.getDefineFormList({ type, tableId })
  // without them a record has neither a name nor a price
  if (success !== 0) throw new Refused(msg)
  const fields = prepareFields(data ?? [])
  const setup = useSetupStore()
  // a reply that comes after a change of company belongs to the old one
  if (isStillHere('staff', own)) setup.formItemData = { ...setup.formItemData, [key]: fields }
  return fields
}

/** The text of a record's value with a fixed role, such as "mobile", and the label of its field. */
export function findFormListVal(
  list: DefineFormContentVo[] | null | undefined,
  systemField: string,
  fields: DefineFormVo[],
): { value: string; name: string } {
  for (const item of list ?? []) {
    const field = item.defineFormVo ?? fields.find(({ id }) => id === item.defineFormId)
    if ((item.systemField || field?.systemField) !== systemField) continue
    return { value: getFindFormVal({ ...item, defineFormVo: field }), name: field?.name ?? '' }
  }
  return { value: '', name: '' }
}

/** As `findFormListVal`, with the fields of an object type's form. */
export async function getFindFormListVal(
  list: DefineFormContentVo[] | null | undefined,
  systemField: string,
  objectType: string,
): Promise<{ value: string; name: string }> {
  return findFormListVal(list, systemField, list?.length ? await getFormItem(objectType) : [])
}
