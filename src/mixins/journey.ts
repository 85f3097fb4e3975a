/** The journey of a record: what happened to it, page by page. `JourneyPanel` draws it. */
import { shallowRef } from 'vue'
import { crmApi } from '@/api/crm'
import type { HttpReply, PageResult } from '@/common/reply'
import { journeyType, secondLevel } from '@/config/statuses'
import { onReachBottom } from '@/shell/screen'
import { readEvent, type CrmEvent } from '@/util/journey/event'
import { loadOnShow } from './loaded'
import { usePagedList, type Page, type PageParams } from './pagedList'

export type RecordType = 'all' | keyof typeof journeyType

interface JourneyQuery extends PageParams {
  objectId: string
  /** Codes of the events that are wanted; none for all. */
  type?: readonly string[]
}

interface JourneyConfig {
  objectId: string
  /** Sent until a filter is chosen; most journeys are asked for without any then. */
  types?: readonly string[]
  request: (query: JourneyQuery) => Promise<HttpReply<PageResult<CrmEvent>>>
}

interface FollowType {
  id: string
  name: string
}

const typesOf = (recordType: RecordType): readonly string[] =>
  recordType === 'all' ? [] : journeyType[recordType]

/** Names the kinds of follow-ups. A failed load is tried again with the next one. */
function useFollowTypes() {
  const names = shallowRef<ReadonlyMap<string, string>>(new Map())
  async function load(): Promise<void> {
    if (names.value.size) return
    const { data: body } = await crmApi.getFollowType<FollowType[]>({ type: 'follow' })
    if (body.code === 200) names.value = new Map(body.data?.map(({ id, name }) => [id, name]))
  }
  return { names, load: () => void load().catch(() => undefined) }
}

export function useJourney({ objectId, request, types }: JourneyConfig) {
  const filter = shallowRef({ recordType: 'all' as RecordType, secondLevelType: '0', types })
  const followTypes = useFollowTypes()

  async function load({ current, size }: PageParams): Promise<Page<CrmEvent>> {
    const { data: body } = await request({ objectId, current, type: filter.value.types, size })
    if (body.code !== 200) throw new Error(body.msg)
    const { records, pages = 0 } = body.data ?? {}
    return { records: (records ?? []).map(readEvent), total: pages * size }
  }
  const list = usePagedList<CrmEvent>({ load, unique: true })

  function getEventList(): Promise<void> {
    followTypes.load()
    return list.restart()
  }
  loadOnShow(getEventList)

  function show(choice: typeof filter.value): void {
    filter.value = choice
    // what stands belongs to the choice before
    list.pages.value = []
    void getEventList()
  }

  onReachBottom(() => void (list.state.value === 'failed' ? list.getDataList() : list.loadMore()))

  return {
    get recordType() {
      return filter.value.recordType
    },
    get secondLevelType() {
      return filter.value.secondLevelType
    },
    get eventList() {
      return list.rows.value
    },
    get state() {
      return list.state.value
    },
    get hasMore() {
      return list.hasMore.value
    },
    get followTypes() {
      return followTypes.names.value
    },
    /** Shows all entries, or those of one kind. */
    choose: (recordType: RecordType) => show({ ...filter.value, recordType, types: typesOf(recordType) }),
    /** Shows one group of the contacts with the customer. */
    chooseGroup: ({ id, value }: (typeof secondLevel)[number]) =>
      show({ recordType: 'follow', secondLevelType: id, types: value }),
    /** From the first page, with the filter in force. */
    getEventList,
    /** Tries the page again that did not come. */
    retry: (): void => void list.getDataList(),
  }
}

export type Journey = ReturnType<typeof useJourney>
