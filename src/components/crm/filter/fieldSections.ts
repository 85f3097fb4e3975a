/** The company's own fields as sections of the filter panel, and what is chosen there as conditions. */
import { kindNamed, type FieldKind } from '@/util/defineForm/fieldKinds'
import { findSameParentSystemField, type DefineFormVo } from '@/util/defineForm/model'
import { getOptions } from '@/util/defineForm/options'
import type { Chosen, FilterSection, FilterWidget } from '@/util/filters'
import { presetsOf, type FieldCondition, type ViewConfig } from '@/util/listFilter'
import { getMoney, setMoney, type Amount } from '@/util/money'

/** "all", or a map whose keys are the ids of the fields that are offered. */
export type QueryMap = 'all' | Record<string, unknown> | null

export const offeredFields = (fields: DefineFormVo[], queryMap?: QueryMap): DefineFormVo[] =>
  queryMap === 'all' ? fields : fields.filter(({ id }) => Object.hasOwn(queryMap ?? {}, id))

type Ask = (field: DefineFormVo, fields: DefineFormVo[], isTicket: boolean) => FilterWidget | undefined

const asks: Record<FieldKind['filter'], Ask> = {
  options: field => ({
    kind: 'several',
    chips: getOptions(field).map(({ id, name }) => ({ id: String(id), name })),
  }),
  days: () => ({ kind: 'days' }),
  text: () => ({ kind: 'inputs' }),
  address: ({ parentSystemField }, fields) => ({
    kind: 'address',
    levels: findSameParentSystemField(parentSystemField, fields),
  }),
  detail: (_field, _fields, isTicket) => (isTicket ? { kind: 'inputs' } : undefined),
  none: () => undefined,
}

const widgetOf: Ask = (field, ...place) =>
  field.systemField === 'region'
    ? { kind: 'region' }
    : asks[kindNamed(field.formType).filter](field, ...place)

export const fieldSections = (fields: DefineFormVo[], isTicket: boolean): FilterSection[] =>
  fields.flatMap(field => {
    const widget = widgetOf(field, fields, isTicket)
    return widget ? [{ ...widget, key: field.id, title: field.name }] : []
  })

/** Amounts are typed in units and sent in thousandths, but for a range of them, which nobody types. */
const inOther = (convert: (amount: Amount) => unknown, formType = '', values: unknown[]) =>
  kindNamed(formType).isMoney && values.length === 1 ? [convert(values[0] as Amount)] : values

/** What the fields hold before anything is chosen: the conditions that the view brings along. */
export const presetChoices = (view: ViewConfig | undefined, fields: DefineFormVo[]): Chosen =>
  Object.fromEntries(
    presetsOf(view ?? {}, fields, '').conditions.map(({ defineFormId, formType, defineFormContent }) => [
      defineFormId,
      inOther(getMoney, formType, [defineFormContent || []].flat()).map(String),
    ]),
  )

/** A field that nobody can see here still keeps the view's condition. */
export const conditionsOf = (fields: DefineFormVo[], chosen: Chosen): FieldCondition[] =>
  fields.map(({ id, formType, systemField }) => ({
    likeQuery: true,
    defineFormId: id,
    formType,
    systemField,
    defineFormContent: inOther(setMoney, formType, (chosen[id] ?? []).filter(Boolean)),
  }))
