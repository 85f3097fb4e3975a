import type { DetailEntry } from '@/util/defineForm/detail'
import type { DefineFormContentVo, DefineFormVo } from '@/util/defineForm/model'
import type { RecordWithValues } from '@/util/defineForm/values'

/** A value of a record that may be called. */
export type PhoneEntry = DefineFormContentVo & { defineFormId: string; defineFormVo: DefineFormVo }

const isPhone = ({ systemField, formType }: DefineFormVo): boolean =>
  systemField === 'phone' || systemField === 'mobile' || formType === 'phone'

/** The phone fields that a list row carries, with or without a number, in the row's order. */
export const getPhoneList = (record: object, fields: DefineFormVo[]): PhoneEntry[] =>
  Object.entries((record as RecordWithValues).detailMap ?? {}).flatMap(([id, value]) => {
    const field = fields.find(item => item.id === id)
    if (!field || !isPhone(field)) return []
    return [
      { defineFormId: id, defineFormVo: field, systemField: field.systemField, defineFormContent: value },
    ]
  })

/** The mobile and the phone of a listed record, also where it has none. */
export const mainNumbers = (record: object, fields: DefineFormVo[]): PhoneEntry[] =>
  Object.entries({ mobile: '手机', phone: '电话' }).map(([id, name]) => {
    const held = getPhoneList(record, fields).find(({ systemField }) => systemField === id)
    const field = held?.defineFormVo ?? { id, formType: 'phone' }
    return { defineFormId: field.id, ...held, defineFormVo: { ...field, name } }
  })

/** The phone fields among the values of a record that is shown. */
export const phonesOf = (values: DetailEntry[] = []): PhoneEntry[] =>
  values
    .filter(({ defineFormVo }) => isPhone(defineFormVo))
    .map(entry => ({ ...entry, defineFormId: entry.defineFormVo.id }))
