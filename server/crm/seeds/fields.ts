/** Short ways to describe the fields of a form. */

export interface FieldSeed {
  formType: string
  systemField: string
  name: string
  attributes: Record<string, unknown>
  /**
   * Labels, not ids; choice fills them in.
   */
  options?: string[]
  /**
   * Set for fields that hold others, such as what group returns.
   */
  children?: FieldSeed[]
  /** Hint inside the input. */
  remark?: string
  /** Of a link to the record that a module belongs to: its template. */
  masterTableId?: string
}

type Attributes = Record<string, unknown>

/**
 * Called twice: first with the type and the attributes its fields share, then for each field. The
 * field's own attributes are spread last and win. The merge is shallow, so a percent with a
 * limitRange of its own replaces the whole limit of 0 to 100, not just one end.
 */
export const field =
  (formType: string, common: Attributes = {}) =>
  (systemField: string, name: string, attributes: Attributes = {}): FieldSeed => ({
    formType,
    systemField,
    name,
    attributes: { ...common, ...attributes },
  })

/**
 * Like field, but with options before the attributes. It shows as a drop-down unless the
 * attributes give another mode, such as tiled.
 */
export const choice =
  (formType: string) =>
  (systemField: string, name: string, options: string[], attributes: Attributes = {}): FieldSeed => ({
    formType,
    systemField,
    name,
    options,
    attributes: { mode: 'dropDown', ...attributes },
  })

export const group = (systemField: string, name: string, children: FieldSeed[]): FieldSeed => ({
  formType: 'group',
  systemField,
  name,
  attributes: {},
  children,
})

export const text = field('text')
export const textarea = field('textarea')
export const phone = field('phone')
export const email = field('email')
export const number = field('number')
export const percent = field('percent', {
  showSign: { isEnable: 1, sign: '%' },
  limitRange: { isEnable: 1, minNumber: 0, maxNumber: 100 },
})
/**
 * Yuan with two decimals is what the form shows; stored values are in thousandths.
 */
export const amount = field('amount', {
  showAmount: { isEnable: 1, amountType: 'CNY' },
  allowDecimals: { isEnable: 1, decimalsLength: 2 },
})
export const date = field('date', { dateFormat: 'Y-m-d' })
export const dateRange = field('date_range', { dateFormat: 'Y-m-d' })
export const radio = choice('radio')
export const checkbox = choice('checkbox')
export const upload = field('upload', { fileMaxCount: 9 })
export const image = field('image', { fileMaxCount: 9 })
export const richText = field('rich_text')
export const user = field('user')
