/**
 * A list that can be searched and narrowed, of rows without fields of the company's own. Told by its settings;
 * `SearchListPage` draws it.
 */
import { computed, ref, shallowRef, toRef, toValue, type MaybeRef, type MaybeRefOrGetter } from 'vue'
import { bodyOf, type Envelope, type PageResult, type Reply } from '@/common/reply'
import { reloadAfterChange } from '@/mixins/server/recordChanges'
import { useRootStore } from '@/store/root'
import { conditionNames, type Chip, type FilterSection } from '@/util/filters'
import type { PermissionScope } from '@/util/listFilter'
import { useFilterChoices } from './filterChoices'
import { usePagedList, type PageParams } from './pagedList'

export interface SearchListQuery {
  page: PageParams
  /** The keyword that was searched for last. */
  q: string
  /** The id of the tab. */
  tab: string
  /** Empty until an order is chosen. */
  sortField: string
  permission: PermissionScope
  /** What the filter sheet was confirmed with; nothing before. */
  filter: Record<string, unknown>
}

export interface ListTab extends Chip {
  /** Stands on the tab's badge. */
  count?: number
}

export interface SearchListConfig<Row> {
  /** Without it the list stands below a bar of its host's. */
  title?: string
  request: (query: SearchListQuery) => Promise<Reply<PageResult<Row>>>
  /** Of the search box; there is none without it. */
  placeholder?: string
  size?: number
  /** In place of the usual words for an empty list. */
  emptyText?: MaybeRefOrGetter<string>
  tabs?: MaybeRefOrGetter<readonly ListTab[]>
  /** The tab that is shown first, or whichever is shown. */
  tab?: MaybeRef<string>
  /** Another tab begins with the filter as it was at first. */
  refilters?: boolean
  /** Data scopes are offered, under this title until one is chosen. */
  scopeTitle?: string
  /** The user's own scope is sent until another one is chosen. */
  sendsOwnScope?: boolean
  /** The list holds only what the user is in charge of: the scope is told, and not offered. */
  isOwn?: boolean
  sorts?: readonly Chip[]
  /** The order in force until one is chosen. */
  firstSort?: string
  sections?: MaybeRefOrGetter<readonly FilterSection[]>
  /** The filter can be taken back with one tap. */
  resettable?: boolean
  /** Loaded anew each time the user comes back, whether or not something is known to have changed. */
  isFresh?: boolean
  /** The newest row stands at the end, where it opens. */
  isChat?: boolean
  /** Asks for nothing by itself: its host tells when it is shown. */
  isPane?: boolean
}

const isDone = ({ code, success }: Envelope): boolean => (success ?? Number(code !== 200)) === 0

export function useSearchList<Row extends { id: string }>(config: SearchListConfig<Row>) {
  const root = useRootStore()
  const keyword = ref('')
  const tabs = computed(() => toValue(config.tabs) ?? [])
  const tab = toRef(config.tab ?? tabs.value[0]?.id ?? '')
  const sortField = shallowRef('')
  const permission = shallowRef<PermissionScope>({ dataPermission: '', dataPermissions: '' })
  const filter = useFilterChoices(config.sections ?? [], () => {
    if (list.state.value !== 'idle') list.searchData()
  })
  /** What was typed counts once it is searched for, or something else is chosen beside it. */
  const searched = shallowRef('')

  const list = usePagedList<Row>({
    size: config.size,
    keeps: true,
    async load(page) {
      const own = config.sendsOwnScope ? root.myDataPermission : ''
      const reply = await config.request({
        page,
        q: searched.value,
        tab: tab.value,
        sortField: sortField.value,
        permission: { ...permission.value, dataPermission: permission.value.dataPermission || own },
        filter: filter.record.value,
      })
      const body = bodyOf(reply)
      if (!isDone(body)) return 'refused'
      const { records = [], total = 0, countId } = body.data ?? {}
      return { records, total, goesOn: Boolean(countId) }
    },
  })

  /** Asks anew, for what the box says by now. */
  function search(): void {
    searched.value = keyword.value
    list.searchData()
  }

  function chooseTab(id: string): void {
    tab.value = id
    searched.value = keyword.value
    if (config.refilters) filter.reset()
    void list.startOver()
  }

  function chooseSort(id: string): void {
    sortField.value = id
    search()
  }

  function chooseScope(scope: PermissionScope): void {
    permission.value = scope
    search()
  }

  function applyFilter(): void {
    filter.confirm()
    search()
  }

  if (!config.isPane) void list.restart()
  if (!config.isPane && !config.isChat) reloadAfterChange(list, config.isFresh)

  return {
    config,
    list,
    keyword,
    search,
    tabs,
    tab,
    chooseTab,
    sortField,
    chooseSort,
    permission,
    chooseScope,
    filter,
    applyFilter,
    narrowed: computed(() => conditionNames(searched.value, filter.narrowed.value)),
  }
}

export type SearchList<Row extends { id: string }> = ReturnType<typeof useSearchList<Row>>
