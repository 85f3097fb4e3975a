/** Where the fields of a form stand. */
import { JSONparse } from '../data'

export interface FormStyleItem {
  /** The field shown here. */
  identification: string
  /** "group" for a box of fields, "region_location" for an address; any other place holds one field. */
  id?: string
  children?: FormStyleItem[]
}

export interface FormStyleVo {
  id?: string
  /** JSON text as it arrives. */
  content?: string | FormStyleItem[] | null
}

export const isBox = ({ id }: FormStyleItem): boolean => id === 'group' || id === 'region_location'

/** The places of a layout, or of several in a row. */
export function layoutOf(...styles: (FormStyleVo | null | undefined)[]): FormStyleItem[] {
  return styles.flatMap(style => {
    const items = JSONparse(style?.content)
    return Array.isArray(items) ? (items as FormStyleItem[]) : []
  })
}
