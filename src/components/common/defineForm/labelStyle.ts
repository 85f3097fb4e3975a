import { attributesOf, type DefineFormVo } from '@/util/defineForm/model'

/** The look that the company has given a field's label. */
export function labelStyle(
  field: DefineFormVo,
): Partial<Record<'fontSize' | 'fontWeight' | 'color', string>> {
  const { fontSize, fontWeight, color } = attributesOf(field)
  return {
    ...(fontSize && { fontSize: `${parseFloat(String(fontSize))}px` }),
    ...(fontWeight && { fontWeight: String(fontWeight) }),
    ...(color && { color }),
  }
}
