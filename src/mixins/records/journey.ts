/** The journey of a record: what happened to it. `JourneyPanel` draws it. */
import { computed, shallowRef, watch } from 'vue'
import { crmApi } from '@/api/crm'
import type { HttpReply, PageResult, Reply } from '@/common/reply'
import { journeyType, secondLevel } from '@/config/statuses'
import { usePagedList, type ListState, type Page, type PageParams } from '@/mixins/lists/pagedList'
import { loadOnShow, useLoaded } from '@/mixins/server/loaded'
import { moment } from '@/mixins/server/moments'
import { readEvent, type CrmEvent } from '@/util/journey/event'
import { orNothing } from '@/util/requests'

/** What a journey can be narrowed to. */
export interface JourneyKind {
  id: string
  name: string
}

export interface Journey {
  kinds: readonly JourneyKind[]
  readonly recordType: string
  /** The group that is shown of the contacts with the customer. */
  readonly secondLevelType: string
  readonly eventList: CrmEvent[]
  readonly state: ListState
  readonly hasMore: boolean
  /** Names of the kinds of follow-ups, by id. */
  readonly followTypes: ReadonlyMap<string, string>
  choose: (kind: string) => void
  chooseGroup: (group: (typeof secondLevel)[number]) => void
  /** Anew, with the filter in force. */
  getEventList: () => Promise<void>
  more: () => void
  /** Tries again what did not come. */
  retry: () => void
  /** An entry was liked, or no longer; the server may not have stored it. */
  liked: (isStored: boolean) => void
}

interface JourneyQuery extends PageParams {
  objectId: string
  /** Codes of the events that are wanted; none for all. */
  type?: readonly string[]
}

export type JourneyRequest = (query: JourneyQuery) => Promise<HttpReply<PageResult<CrmEvent>>>

interface JourneyConfig {
  objectId: string
  request: JourneyRequest
  /** Sent until a filter is chosen; most journeys are asked for without any then. */
  types?: readonly string[]
  /** A like loads it anew. */
  reloadsOnLike?: boolean
}

interface FollowType {
  id: string
  name: string
}

/** Names the kinds of follow-ups. A failed load is tried again with the next one. */
function useFollowTypes() {
  const names = shallowRef<ReadonlyMap<string, string>>(new Map())
  async function load(): Promise<void> {
    if (names.value.size) return
    const { data: body } = await crmApi.getFollowType<FollowType[]>({ type: 'follow' })
    if (body.code === 200) names.value = new Map(body.data?.map(({ id, name }) => [id, name]))
  }
  return { names, load: () => void orNothing(load()) }
}

const crmKinds = [
  { id: 'all', name: '全部', types: [] },
  { id: 'follow', name: '联系记录', types: journeyType.follow },
  { id: 'event', name: '操作记录', types: journeyType.event },
  { id: 'modify', name: '修改记录', types: journeyType.modify },
]

/** Comes page by page, narrowed by the server. */
export function useJourney({ objectId, request, types, reloadsOnLike }: JourneyConfig): Journey {
  const filter = shallowRef<{ recordType: string; secondLevelType: string; types?: readonly string[] }>({
    recordType: 'all',
    secondLevelType: '0',
    types,
  })
  const followTypes = useFollowTypes()

  async function load({ current, size }: PageParams): Promise<Page<CrmEvent>> {
    const askedAt = moment()
    const { data: body } = await request({ objectId, current, type: filter.value.types, size })
    if (body.code !== 200) throw new Error(body.msg)
    const { records, pages = 0 } = body.data ?? {}
    return { records: (records ?? []).map(event => ({ ...readEvent(event), askedAt })), total: pages * size }
  }
  const list = usePagedList<CrmEvent>({ load })

  function getEventList(): Promise<void> {
    followTypes.load()
    return list.reload()
  }
  loadOnShow(getEventList)

  function show(choice: typeof filter.value): void {
    filter.value = choice
    followTypes.load()
    void list.startOver()
  }

  return {
    kinds: crmKinds,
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
    choose: kind =>
      show({ ...filter.value, recordType: kind, types: crmKinds.find(({ id }) => id === kind)?.types }),
    chooseGroup: ({ id, value }) => show({ recordType: 'follow', secondLevelType: id, types: value }),
    getEventList,
    more: () => void list.loadMore(),
    retry: () => void list.getDataList(),
    // an answer that is under way may not know of it
    liked: isStored =>
      void ((!isStored || reloadsOnLike || list.state.value === 'loading') && getEventList()),
  }
}

interface WholeKind extends JourneyKind {
  /** All entries unless told. */
  holds?: (event: CrmEvent) => boolean
}

interface WholeJourney<Event> extends Journey {
  /** As they came, whatever it is narrowed to. */
  readonly all: readonly Event[]
}

/** Comes at once, and is narrowed here. */
export function useWholeJourney<Event extends CrmEvent>(
  request: () => Promise<Reply<Event[]>>,
  kinds: WholeKind[],
): WholeJourney<Event> {
  const recordType = shallowRef(kinds[0]?.id ?? '')
  const followTypes = useFollowTypes()
  const loaded = useLoaded(request)

  const events = computed(() =>
    (loaded.data ?? []).map(event => ({ ...readEvent(event), askedAt: loaded.askedAt })),
  )
  watch(events, now => now.some(({ type }) => type.includes('follow')) && followTypes.load())
  const eventList = computed(() => {
    const holds = kinds.find(({ id }) => id === recordType.value)?.holds
    return holds ? events.value.filter(holds) : events.value
  })

  return {
    kinds,
    get recordType() {
      return recordType.value
    },
    secondLevelType: '',
    get all() {
      return loaded.data ?? []
    },
    get eventList() {
      return eventList.value
    },
    get state() {
      return loaded.state
    },
    hasMore: false,
    get followTypes() {
      return followTypes.names.value
    },
    choose: kind => (recordType.value = kind),
    chooseGroup: () => undefined,
    getEventList: loaded.load,
    more: () => undefined,
    retry: () => void loaded.load(),
    liked: isStored => void (isStored || loaded.load()),
  }
}
