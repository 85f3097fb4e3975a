/** Which field of one record fills which field of another, as the company has set it up. */
import { isSameId } from '../list'
import { kindNamed } from './fieldKinds'
import { isOn, type DefineFormContentVo, type DefineFormVo } from './model'
import { heldKeys } from './options'
import { getDefineFormContent } from './values'

interface OptionMapping {
  /** The option of the source field… */
  systemField: string
  /** …and the one, or those, of the target. */
  toSystemField: string | string[]
}

export interface FieldMapping {
  systemField: string
  toSystemField: string
  valueJson?: OptionMapping[] | null
}

/** A record's stored values, by the fixed roles of their fields. */
export type SourceValues = Map<string, DefineFormContentVo>

export const sourceValues = (list?: DefineFormContentVo[] | null): SourceValues =>
  new Map((list ?? []).map(item => [item.systemField || item.defineFormVo?.systemField || '', item]))

/** A phone number with stars in it: the whole one is known to the server alone. */
export const isMaskedNumber = ({ formType, defineFormVo, defineFormContent }: DefineFormContentVo): boolean =>
  ['phone', 'mobile'].includes(formType ?? defineFormVo?.formType ?? '') &&
  String(defineFormContent).includes('*')

/** The value to edit in the target field; an empty one when nothing fills it. */
export function getMappingValue(
  mappings: FieldMapping[],
  field: DefineFormVo,
  source: SourceValues,
): unknown {
  const mapping = mappings.find(({ toSystemField }) => toSystemField === field.systemField)
  const stored = (mapping && source.get(mapping.systemField)?.defineFormContent) ?? ''
  if (!kindNamed(field.formType).isChoice) return getDefineFormContent({ defineFormContent: stored }, field)

  const options = new Map(mapping?.valueJson?.map(option => [option.systemField, option.toSystemField]))
  const targets = heldKeys(stored).flatMap(key => options.get(String(key)) ?? [])
  const offered = [...new Set(targets)].filter(target =>
    field.formOptionVoList?.some(
      ({ identification, isDeleted }) => isSameId(identification, target) && !isOn(isDeleted),
    ),
  )
  return field.formType === 'checkbox' ? offered : (offered[0] ?? '')
}
