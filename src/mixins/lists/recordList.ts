/** The list of one kind of CRM record, told by its settings. `RecordListPage` draws it. */
import { computed, shallowRef, type Ref } from 'vue'
import { isAnswer, type Envelope, type ListQuery, type PageResult } from '@/common/reply'
import { Unanswered } from '@/common/transport'
import type { ScopeOption } from '@/config/dataScopes'
import { records, type RecordName } from '@/config/records'
import { readStar, updateAttention, type StarRequest } from '@/mixins/records/starMark'
import type { Exposed } from '@/mixins/screens/backToFun'
import { moment } from '@/mixins/server/moments'
import { reloadAfterChange } from '@/mixins/server/recordChanges'
import type { Params } from '@/shell/address'
import { useScreen } from '@/shell/screen'
import { deepcopy } from '@/util/data'
import { fieldReader } from '@/util/defineForm/values'
import { conditionNames } from '@/util/filters'
import type { ListFilterParams, SortEntry } from '@/util/listFilter'
import { showRefusal } from '@/util/toasts'
import { useListFilter } from './listFilter'
import { usePagedList, type PageParams, type PageReply } from './pagedList'

/** What every record of a list has, whatever its kind. */
export interface ListRow {
  id: string
  /** 1: the user follows the record; 2: somebody else does. */
  attentionStatus?: number | null
  /** The star as the user left it. */
  isFollow?: boolean
  /** 1: shared by the user; 2: shared with the user. */
  shareStatus?: number | null
}

export interface RecordListConfig<Row extends ListRow> {
  /**
   * What the list holds: its name, form and screen, and whose fields, views and filters they are. Followed by
   * "DetailVoList" it names a row's values.
   */
  kind: RecordName
  /** In place of the kind's name. */
  title?: string
  /** The member of the request that carries the conditions; without it the keyword travels as `q`. */
  fieldDataKey?: string
  request: (query: ListQuery) => Promise<Envelope<PageResult<Row>>>
  succeeded?: (body: Envelope) => boolean
  /** What the screen itself puts into the request. */
  base?: object
  /** What the form and the records are told of the list when they open. */
  place?: () => Params
  /** Of the search box. */
  placeholder?: string
  /** What is typed where the screen has a search box of its own. It travels as `q`. */
  keyword?: Ref<string>
  /** Views and scopes are offered. */
  showSwitch?: boolean
  showRadius?: boolean
  /** Those scopes, in place of the ones that the view and the user's rights allow. */
  scopes?: ScopeOption[]
  /** Whose views they are: of the CRM unless told otherwise. */
  systemType?: string
  /** The one template whose tickets are listed. */
  ticketTemplateId?: string
  isSort?: boolean
  /** The number of records stands above them. */
  showTotal?: boolean
  /** What rows can be sorted by beside their defined fields; their times unless told otherwise. */
  sortList?: SortEntry[]
  /** Rows carry a star. */
  follow?: StarRequest
  /** The request always tells whether only records that wait for a follow-up are wanted. */
  toFollow?: boolean
  /** What the screen itself has to know before the list can ask for its first page. */
  prepare?: () => Promise<void>
  /** A refusal leaves the rows that stand. */
  keeps?: boolean
  /** The server's words for a refusal are not shown. */
  isQuiet?: boolean
  /** Loaded anew each time the user comes back, whether or not something is known to have changed. */
  isFresh?: boolean
}

export const timeSorts: SortEntry[] = [
  { name: '创建时间', sortField: 'createTime' },
  { name: '最后修改时间', sortField: 'updateTime' },
]

/** What the lists of deals ask for beside the user's choices. */
export const plainListBase = { q: '', beginTime: '', endTime: '', status: [] }

const NO_VIEW = '没有可用的分类，点击加载'

export function useRecordList<Row extends ListRow>(config: RecordListConfig<Row>) {
  const { query } = useScreen()
  const scope = query.scope === 'my' ? 'my' : ''
  const toFollow = query.toFollow === '1'
  const filterParams = shallowRef<ListFilterParams>()
  /** What the screen's own box held when something was asked for last. */
  const searched = shallowRef('')
  const { kind, succeeded = ({ success }: Envelope) => success === 0 } = config

  async function load({ current, size }: PageParams): Promise<PageReply<Row>> {
    const askedAt = moment()
    const body = await config.request({
      ...deepcopy(config.base ?? {}),
      ...((config.toFollow || toFollow) && { toFollow }),
      scope,
      permission: { dataPermission: '', dataPermissions: '' },
      ...deepcopy(filterParams.value),
      ...(config.keyword && { q: searched.value }),
      current,
      size,
    })
    if (!succeeded(body)) {
      if (!config.isQuiet) showRefusal(body)
      // what stands before the company's server knows nothing of its rows
      if (!isAnswer(body)) throw new Unanswered()
      return 'refused'
    }
    const records = (body.data?.records ?? []).map(row => {
      const isFollow = row.attentionStatus === 1
      return { ...row, isFollow: config.follow ? readStar(row.id, isFollow, askedAt) : isFollow }
    })
    return { records, total: body.data?.total ?? 0 }
  }

  const list = usePagedList<Row>({ load, keeps: config.keeps })
  let isStarting = false
  const filter = useListFilter(
    {
      objectType: kind,
      systemType: config.systemType,
      fieldDataKey: config.fieldDataKey,
      showSwitch: config.showSwitch,
      ticketTemplateId: config.ticketTemplateId,
      sortList: config.sortList ?? timeSorts,
    },
    params => {
      filterParams.value = params
      searched.value = config.keyword?.value ?? ''
      if (!isStarting) list.searchData()
    },
  )

  const fields = computed(() => fieldReader(kind, filter.formItemList.value))

  function toggleFollow(row: Row): void {
    const isFollow = !row.isFollow
    const stored = config.follow && updateAttention(config.follow, row.id, isFollow, list.refresh)
    list.replaceRow(row.id, old => ({ ...old, isFollow }), stored)
  }

  /** Why the list asks for nothing by itself. */
  const silence = shallowRef('')
  /** What the list is asked for with did not come. */
  const hasFailed = shallowRef(false)

  async function start(): Promise<void> {
    silence.value = ''
    hasFailed.value = false
    isStarting = true
    // a late end of the one would ask for rows without the other
    const [view, prepared] = await Promise.allSettled([filter.start(), config.prepare?.()])
    isStarting = false
    if (view.status === 'rejected' || prepared.status === 'rejected') hasFailed.value = true
    else if (view.value) void list.restart()
    else silence.value = NO_VIEW
  }
  void start()

  /** On demand the list loads without a view. */
  const loadAnyway = () => (silence.value ? list.restart() : start())

  const markOutdated = reloadAfterChange(
    {
      reload: () => (hasFailed.value ? start() : list.state.value !== 'idle' && list.reload()),
      retry: () => (hasFailed.value ? start() : list.retry()),
    },
    config.isFresh,
  )

  return {
    config,
    title: config.title ?? records[kind].name,
    scope,
    list,
    filter,
    fields,
    toggleFollow,
    silence,
    hasFailed,
    loadAnyway,
    narrowed: computed(() => conditionNames(searched.value || filter.searched.value, filter.narrowed.value)),
    /** What the screen above calls when it has changed a record; for a new one it sets the page to 1. */
    exposed: {
      getDataList: markOutdated,
      searchData: markOutdated,
      reSetCurrentPage: markOutdated,
      currentPage: computed({ get: () => list.pageParams.value.current, set: markOutdated }),
    } satisfies Exposed,
  }
}

export type RecordList<Row extends ListRow> = ReturnType<typeof useRecordList<Row>>
