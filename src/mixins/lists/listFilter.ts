/** What the user has chosen above a list: view, scope, keyword, order and conditions. */
import { computed, ref, shallowRef } from 'vue'
import type { RecordName } from '@/config/records'
import { getFormItem } from '@/mixins/forms/formDefinitions'
import type { DefineFormVo } from '@/util/defineForm/model'
import {
  fieldSorts,
  filterFields,
  keywordFields,
  listFilterParams,
  presetsOf,
  startingView,
  type FieldCondition,
  type ListFilterParams,
  type PermissionScope,
  type SortEntry,
  type ViewConfig,
} from '@/util/listFilter'
import { latestOnly } from '@/util/requests'
import { getLayout } from './listViews'

export interface ListFilterSettings {
  objectType: RecordName
  systemType?: string
  /** The member of the request that carries the conditions; without it the keyword travels as `q`. */
  fieldDataKey?: string
  /** The list has views to choose from. */
  showSwitch?: boolean
  sortList?: SortEntry[]
  ticketTemplateId?: string
}

export type SortOrder = 'asc' | 'desc'

export function useListFilter(settings: ListFilterSettings, change: (params: ListFilterParams) => void) {
  const {
    objectType,
    systemType,
    fieldDataKey,
    showSwitch = true,
    sortList = [],
    ticketTemplateId,
  } = settings

  const formItemList = shallowRef<DefineFormVo[]>([])
  const areFieldsHere = shallowRef(false)
  const views = shallowRef<ViewConfig[]>([])
  const view = shallowRef<ViewConfig>()
  const keyword = ref('')
  /** The keyword as it was announced last. */
  const searched = shallowRef('')
  const keywordField = shallowRef<DefineFormVo>()
  const conditions = shallowRef<FieldCondition[]>([])
  const filter = shallowRef<Record<string, unknown>>({})
  const narrowed = shallowRef<string[]>([])
  const permission = shallowRef<PermissionScope>({ dataPermission: 'all', dataPermissions: '' })
  const sort = shallowRef<SortEntry & { orderType: SortOrder }>({
    name: '创建时间',
    sortField: 'createTime',
    orderType: 'desc',
  })

  const pageShowFieldList = computed(() => filterFields(formItemList.value))
  const queryDefineform = computed(() => keywordFields(formItemList.value))
  const sorts = computed(() => [...fieldSorts(formItemList.value), ...sortList])
  const offeredViews = computed(() => views.value.filter(({ isEnable }) => isEnable))

  function announce(): void {
    searched.value = keyword.value
    change(
      listFilterParams(
        {
          view: view.value,
          permission: permission.value,
          sort: sort.value,
          filter: filter.value,
          conditions: conditions.value,
          keyword: keyword.value,
          keywordField: keywordField.value,
          ticketTemplateId,
        },
        fieldDataKey,
      ),
    )
  }

  const newRequest = latestOnly()

  /** Those of the object type, or of one ticket template. False when others have been asked for since. */
  async function loadFields(templateId?: string | null): Promise<boolean> {
    const isLatest = newRequest()
    const fields = await getFormItem(objectType, templateId ?? '')
    if (!isLatest()) return false
    formItemList.value = fields.filter(({ formType }) => formType !== 'group')
    areFieldsHere.value = true
    return true
  }

  /** A view replaces the keyword and the conditions; scope and order stay. */
  async function chooseView(chosen: ViewConfig): Promise<void> {
    // chosen once more, it is a new one for the filter panel, too
    if (await loadFields(chosen.templateId)) show({ ...chosen }, '')
  }

  function show(chosen: ViewConfig, typed: string): void {
    view.value = chosen
    keywordField.value = queryDefineform.value[0]
    const presets = presetsOf(chosen, pageShowFieldList.value, keywordField.value?.id ?? '')
    conditions.value = presets.conditions
    keyword.value = typed || presets.keyword
    filter.value = { viewConfigId: chosen.tournamentCondition?.length ? chosen.id : '' }
    narrowed.value = []
    announce()
  }

  /** False without an enabled view: then nothing is announced. */
  async function start(): Promise<boolean> {
    await loadFields(showSwitch ? '' : ticketTemplateId)
    keywordField.value = queryDefineform.value[0]
    if (!showSwitch) announce()
    else {
      views.value = await getLayout(objectType, systemType)
      const first = startingView(views.value)
      if (!first) return false
      // nobody has chosen it: what was typed meanwhile stays
      if (await loadFields(first.templateId)) show(first, keyword.value)
    }
    return true
  }

  function chooseKeywordField(fieldId: string): void {
    keywordField.value = queryDefineform.value.find(({ id }) => id === fieldId)
    if (keyword.value) announce()
  }

  function chooseScope(scope: PermissionScope): void {
    permission.value = { ...scope }
    announce()
  }

  function chooseSort(entry: SortEntry, orderType: SortOrder): void {
    sort.value = { ...entry, orderType }
    announce()
  }

  /** The filter panel has confirmed its record, and the titles of what the user chose there. */
  function applyFilter(
    { detailList, ...chosen }: Record<string, unknown> & { detailList?: FieldCondition[] },
    titles: string[],
  ): void {
    narrowed.value = titles
    if (detailList) conditions.value = detailList
    filter.value = { ...filter.value, ...chosen, currentPage: 1 }
    announce()
  }

  return {
    objectType,
    /** A keyword is looked for in one field, which the user may change. */
    searchesField: Boolean(fieldDataKey),
    areFieldsHere,
    formItemList,
    pageShowFieldList,
    queryDefineform,
    offeredViews,
    view,
    keyword,
    searched,
    keywordField,
    permission,
    sort,
    sorts,
    /** The titles of what the filter panel narrows the list by. */
    narrowed,
    start,
    announce,
    chooseView,
    chooseKeywordField,
    chooseScope,
    chooseSort,
    applyFilter,
  }
}

export type ListFilter = ReturnType<typeof useListFilter>
