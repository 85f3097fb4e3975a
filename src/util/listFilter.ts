/** What a list is asked for: its view, the scope, the keyword, the conditions and the order. */
import { deepcopy, JSONparse } from './data'
import { kindNamed } from './defineForm/fieldKinds'
import { isOn, type DefineFormVo } from './defineForm/model'
import { filterCondition } from './defineForm/validate'
import { withoutNull } from './json'
import { matchingObj } from './list'

/** One condition on a field that the company has defined. */
export interface FieldCondition {
  defineFormId: string
  formType?: string
  systemField?: string | null
  defineFormContent: unknown
  /** The text may stand anywhere in the value. */
  likeQuery?: boolean
}

/** A list view that the company offers: its scope, its columns and the conditions that it brings along. */
export interface ViewConfig {
  id: string
  name: string
  isDefault: number
  isEnable: number
  sort: number
  dataPermissions?: string | null
  templateId?: string | null
  pageJson?: { id: string }[] | string | null
  queryJson?: { children?: ViewCondition[] }[] | string | null
  /** Conditions that the server applies itself, told by the view's id. */
  tournamentCondition?: unknown[] | null
}

interface ViewCondition {
  /** The field's id, under either name. */
  name?: string
  defineFormId?: string
  defineFormContent?: unknown[]
}

/** A number from the digits at the start; anything else counts as 0. */
const sortNumber = (value: unknown): number => Math.max(parseInt(String(value), 10) || 0, 0)

/** What is set of a view. */
const settingsOf = (view: Partial<ViewConfig> = {}) =>
  Object.fromEntries(Object.entries(view).filter(([, value]) => value !== undefined))

/** The company's views with the user's own settings laid over them, in their order. */
export function mergeViews(views: ViewConfig[], own?: Partial<ViewConfig>[] | null): ViewConfig[] {
  // the user's configuration comes with its `null`s, and has to keep them
  const saved = withoutNull(deepcopy(own ?? []))
  return views
    .map(view => {
      const settings = settingsOf(matchingObj(view.id, saved, 'id'))
      const merged: ViewConfig = { ...view, ...settings, id: view.id }
      return {
        ...merged,
        name: merged.name === '全部' ? '全部分类' : merged.name,
        isDefault: Number(isOn(merged.isDefault)),
        // one of which nothing is told is offered
        isEnable: Number(isOn(merged.isEnable ?? 1)),
        sort: sortNumber(merged.sort),
      }
    })
    .sort((a, b) => a.sort - b.sort)
}

export const startingView = (views: ViewConfig[]): ViewConfig | undefined => {
  const enabled = views.filter(view => view.isEnable)
  return enabled.find(view => view.isDefault) ?? enabled[0]
}

const names = ['name', 'secondName']

/** The fields that the filter panel offers. */
export const filterFields = (fields: DefineFormVo[]): DefineFormVo[] =>
  fields.filter(
    ({ formType, systemField }) => !kindNamed(formType).isBox && !names.includes(systemField ?? ''),
  )

/** The fields in which a keyword can be looked for. */
export const keywordFields = (fields: DefineFormVo[]): DefineFormVo[] =>
  fields.filter(({ formType }) => kindNamed(formType).isSearched)

export interface SortEntry {
  name: string
  /** What the server sorts by: a field's fixed role, or its id. */
  sortField: string
  formType?: string
}

export const fieldSorts = (fields: DefineFormVo[]): SortEntry[] =>
  fields
    .filter(({ formType }) => kindNamed(formType).isSorted)
    .map(({ name, systemField, id, formType }) => ({ name, sortField: systemField || id, formType }))

const isFilled = (values: unknown): values is unknown[] => Array.isArray(values) && values.length > 0

/** The conditions that a view brings along; the one on the keyword's field fills the keyword box instead. */
export function presetsOf(
  view: Pick<ViewConfig, 'queryJson'>,
  fields: DefineFormVo[],
  keywordFieldId: string,
): { conditions: FieldCondition[]; keyword: string } {
  const conditions: FieldCondition[] = fields.map(({ id, formType, systemField }) => ({
    defineFormId: id,
    formType,
    systemField,
    defineFormContent: '',
  }))
  let keyword = ''
  const groups = JSONparse<ViewConfig['queryJson']>(view.queryJson)
  for (const { name, defineFormId, defineFormContent } of Array.isArray(groups)
    ? groups.flatMap(group => group.children ?? [])
    : []) {
    const named = [name, defineFormId].filter(Boolean)
    if (named.includes(keywordFieldId)) keyword = String(defineFormContent?.[0] ?? '')
    else if (isFilled(defineFormContent)) {
      const condition = conditions.find(({ defineFormId: id }) => named.includes(id))
      if (condition) condition.defineFormContent = deepcopy(defineFormContent)
    }
  }
  return { conditions, keyword }
}

/** The chosen scope counts unless it is everything; then the view's own does. */
export const effectiveScope = (view = '', chosen = ''): string =>
  [chosen, view].find(scope => scope && scope !== 'all') ?? 'all'

export interface PermissionScope {
  dataPermission: string
  /** The ids of the chosen employees, joined by commas. */
  dataPermissions: string
}

export interface ListChoices {
  view?: Partial<ViewConfig>
  permission: PermissionScope
  sort: SortEntry & { orderType: 'asc' | 'desc' }
  /** What the filter panel has confirmed. */
  filter: Record<string, unknown> & { templateId?: string }
  conditions: FieldCondition[]
  keyword: string
  keywordField?: DefineFormVo
  ticketTemplateId?: string
}

export interface ListFilterParams {
  permission: { dataPermission: string; typeDataPermission: string; dataPermissions: string }
  [member: string]: unknown
}

/**
 * What a list lays over its request. The keyword travels as a condition on its field among those under
 * `fieldDataKey`; without that key, as the plain text `q`.
 */
export function listFilterParams(choices: ListChoices, fieldDataKey?: string): ListFilterParams {
  const { view = {}, permission, sort, filter, keyword } = choices
  const dataPermission = effectiveScope(view.dataPermissions ?? '', permission.dataPermission)
  const typeDataPermission = view.dataPermissions || 'all'
  const { dataPermissions } = permission
  return {
    ...filter,
    dataPermission,
    typeDataPermission,
    dataPermissions,
    ticketTemplateId: filter.templateId || view.templateId || choices.ticketTemplateId || '',
    permission: {
      dataPermission: dataPermission === 'all' ? '' : dataPermission,
      typeDataPermission,
      dataPermissions,
    },
    sortField: sort.sortField,
    orderType: sort.orderType,
    formType: sort.formType ?? '',
    isForm: Number(Boolean(sort.formType)),
    ...(fieldDataKey ? { [fieldDataKey]: conditionsOf(choices) } : { q: keyword }),
  }
}

function conditionsOf({ conditions, keyword, keywordField }: ListChoices): FieldCondition[] {
  const filled = filterCondition(conditions)
  if (!keyword || !keywordField) return filled
  const { id, formType, systemField } = keywordField
  return [
    ...filled,
    { likeQuery: true, defineFormId: id, formType, systemField, defineFormContent: [keyword] },
  ]
}
