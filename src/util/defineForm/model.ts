/** Fields that the company defines on the server, and the values that records hold against them. */
import { JSONparse } from '../data'

/** Flags travel as a number or its text. */
export type Flag = 0 | 1 | '0' | '1' | null

export const isOn = (flag: unknown): boolean => Number(flag) === 1

type Bound = number | string | null

export interface FieldAttributes {
  isMust?: Flag
  /** A ticket is filed with it; other fields are filled in while it is worked on. */
  isCreate?: Flag
  /** A phone number that arrives with stars in it. */
  isMasked?: Flag
  defaultValue?: string | number | null
  showAmount?: { isEnable?: Flag; amountType?: string }
  showSign?: { isEnable?: Flag; sign?: string }
  limitWords?: { isEnable?: Flag; minWordsNumber?: Bound; maxWordsNumber?: Bound }
  limitRange?: { isEnable?: Flag; minNumber?: Bound; maxNumber?: Bound }
  allowDecimals?: { isEnable?: Flag; decimalsLength?: Bound }
  /** How options are offered: all in place, or in a list that opens. */
  mode?: 'tiled' | 'dropDown'
  /** "Y-m-d H:i:s", "Y-m-d H:i", or anything else for a day. */
  dateFormat?: string
  /** Told by the app: the years to choose from begin here. */
  firstYear?: number
  /** The server calculates the value. */
  isFormula?: Flag
  formula?: string
  /** What a formula gives: "amount" or "percentage". */
  fieldFormType?: string
  /** 0 switches the search in the company registry off. */
  isTyc?: Flag
  fileMaxCount?: number | string | null
  /** The kind of record that may be linked. */
  moduleType?: string
  fontSize?: number | string
  fontWeight?: number | string
  color?: string
}

export interface FieldOption {
  id?: string | number
  /** What a value stores. */
  identification?: string | number
  /** The label. */
  value: string
  color?: string
  isDeleted?: Flag
}

/** The definition of a field. */
export interface DefineFormVo {
  id: string
  identification?: string
  name: string
  formType: string
  /** The object type that owns the field. */
  type?: string
  /** The field's fixed role, such as "name". */
  systemField?: string | null
  /** The group that the levels of an address share. */
  parentSystemField?: string | null
  isDeleted?: Flag
  /** False when the user may see the field, but not change it. */
  wchecked?: boolean
  /** Shown in place of the usual message when the field is empty. */
  prompt?: string | null
  remark?: string | null
  /** JSON text as it arrives. */
  attributes?: FieldAttributes | string | null
  formOptionVoList?: FieldOption[] | null
  /** An older form of the options; JSON text as it arrives. */
  formOption?: (FieldOption | string)[] | string | null
  /** On the country field, which stands for its whole address: the levels' types, and its own label. */
  formTypes?: string[]
  oldName?: string
}

/** One value of a record. */
export interface DefineFormContentVo {
  id?: string
  defineFormId?: string
  systemField?: string | null
  formType?: string
  defineFormContent?: unknown
  /** The definition, in a record that is shown. */
  defineFormVo?: DefineFormVo
  /** The options that a shown choice names. */
  defineFormContentList?: FieldOption[]
  /** The definition, in a form that is filled in. */
  filedData?: DefineFormVo
  /** Set by the form's rules; absent where none applies. */
  show?: boolean
  required?: boolean
  readonly?: boolean
  /** Counts as empty, whatever stands in it. */
  mute?: boolean
  /** Hidden with its address: the field is not asked for, but its value counts. */
  waived?: boolean
  /** The pictures of a rich text, held beside it. */
  richImgContent?: string[]
  /** The user has typed a new number over a masked one. */
  defineFormContentNew?: unknown
  /** Takes the place of the tests of the field's kind: answers what is wrong with a value that is there. */
  check?: (value: unknown) => string | false | undefined
}

export const attributesOf = (field: DefineFormVo | undefined): FieldAttributes =>
  JSONparse<FieldAttributes | null>(field?.attributes) || {}

/** The name of a customer or agent comes from the business registry, whatever its kind… */
export const isRegistryName = ({ type, systemField }: DefineFormVo): boolean =>
  systemField === 'name' && (type === 'customer' || type === 'agent')

/** …unless the company has switched the search off. */
export const isLookedUp = (field: DefineFormVo): boolean =>
  isRegistryName(field) && String(attributesOf(field).isTyc ?? 1) !== '0'

/** Filled in on a new record even by those who may not change the field later. */
export const isOpenOnNewRecords = (field: DefineFormVo): boolean =>
  isRegistryName(field) || field.formType === 'location' || field.formType === 'signature'

/** The parts of an address, each chosen within the one before. */
export const addressLevels = ['country', 'province', 'city', 'district', 'street'] as const

export type AddressLevel = (typeof addressLevels)[number]

export const isAddressLevel = (formType: string): formType is AddressLevel =>
  addressLevels.some(level => level === formType)

/** Of an address: the levels below the country, and the point on the map, are asked for in others' rows. */
export const hasAddressRow = ({ formType = '' }: { formType?: string }): boolean =>
  formType === 'country' || !(isAddressLevel(formType) || formType === 'location')

/** The fields of an address group, in their order. */
export const findSameParentSystemField = (
  group: string | null | undefined,
  fields: DefineFormVo[],
): DefineFormVo[] =>
  group ? fields.filter(field => field.parentSystemField === group && isAddressLevel(field.formType)) : []

/** Definitions as the app works with them: settings parsed, and each country field the head of its address. */
export function prepareFields(fields: DefineFormVo[]): DefineFormVo[] {
  return fields.map(field => ({
    ...field,
    name: field.name ?? '',
    attributes: attributesOf(field),
    formOption: JSONparse<DefineFormVo['formOption']>(field.formOption),
    ...(field.systemField === 'region' && field.formType === 'radio' && { formType: 'region' }),
    ...(field.formType === 'country' && addressHead(field, fields)),
  }))
}

function addressHead(field: DefineFormVo, fields: DefineFormVo[]): Partial<DefineFormVo> {
  const levels = findSameParentSystemField(field.parentSystemField, fields)
  return {
    oldName: field.oldName || field.name,
    formTypes: levels.map(level => level.formType),
    name: levels.map(level => level.oldName || level.name).join('/') || field.name,
  }
}
