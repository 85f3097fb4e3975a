/** The record that a detail screen shows, and what can be done to it. `RecordDetailPage` draws it. */
import { computed, shallowRef, watch } from 'vue'
import type { Envelope, Reply } from '@/common/reply'
import type { Exposed } from '@/mixins/screens/backToFun'
import { useLoaded } from '@/mixins/server/loaded'
import { useRecordActions } from '@/mixins/server/recordActions'
import { useTellChange } from '@/mixins/server/recordChanges'
import { useScreen } from '@/shell/screen'
import { useRootStore } from '@/store/root'
import type { DetailEntry } from '@/util/defineForm/detail'
import { layoutOf, type FormStyleItem, type FormStyleVo } from '@/util/defineForm/layout'
import type { FormSetVo } from '@/util/defineForm/rules'
import { useHandOver } from './handOver'
import { useJourney, type Journey, type JourneyRequest } from './journey'
import { useRecordValues } from './recordValues'
import { readStar, updateAttention, type StarRequest } from './starMark'

/** What detail screens read of every record, whatever its kind; its values stand in a list named after it. */
export interface DetailRecord {
  id: string
  /** 1: the user follows the record; 2: somebody else does. */
  attentionStatus?: number | null
  /** 1: shared by the user; other numbers: shared with the user. */
  shareStatus?: number | null
  /** 1: under review; 3: rejected. */
  status?: number
  isDeleted?: number
  /** "create" while the record itself waits for approval. */
  operationType?: string
  /** The owner. */
  userId?: string
  formStyleVo?: FormStyleVo | null
  /** Some kinds have several layouts, which follow each other. */
  formStyleList?: (FormStyleVo | null | undefined)[] | null
  formSetVo?: FormSetVo | null
}

/** Approved and there: only such a record has a business of its own. */
export const isApproved = (record?: DetailRecord): boolean =>
  record?.isDeleted !== 1 &&
  record?.operationType !== 'create' &&
  record?.status !== 1 &&
  record?.status !== 3

/** The company's own fields of a record, with their values and their places. */
export interface RecordFields {
  id: string
  values: DetailEntry[]
  layout: FormStyleItem[]
  formSetVo?: FormSetVo | null
  /** "ticket": choices show all their options. */
  dataType?: string
  /** Fields without a value are left out. */
  collapseToEmpty?: boolean
}

/** Without the fields that the screen shows elsewhere. */
export function recordFields(
  objectType: string,
  record: DetailRecord,
  shownApart: readonly string[] = ['name'],
): RecordFields {
  const { [`${objectType}DetailVoList`]: list } = record as unknown as Record<string, DetailEntry[] | null>
  return {
    id: record.id,
    // a field that has gone may have left its value behind
    values: (list ?? [])
      .filter(({ defineFormVo }) => defineFormVo)
      .map(entry =>
        shownApart.includes(entry.defineFormVo.systemField ?? '') ? { ...entry, pageHide: true } : entry,
      ),
    layout: layoutOf(...(record.formStyleList ?? [record.formStyleVo])),
    formSetVo: record.formSetVo,
  }
}

/** Of values that come without a layout: one below the other. */
export const fieldsInOrder = (id: string, values: DetailEntry[]): RecordFields => ({
  id,
  values,
  layout: values.map(({ defineFormVo }) => ({ identification: String(defineFormVo.identification) })),
})

interface RecordDetailConfig<Row extends DetailRecord> {
  /** Names the record's form and, followed by "DetailVoList", its values. Some screens need none of them. */
  objectType?: string
  request: (query: { id: string }) => Promise<Reply<Row>>
  /** How the endpoint tells that it worked; by code 200 unless told. */
  succeeded?: (body: Envelope) => boolean
  /** Not read anew once it has come: whoever changes it tells. */
  once?: boolean
  /** Fields that stand elsewhere on the screen than among the values. */
  shownApart?: readonly string[]
  /** Without it the record has no star. */
  attention?: StarRequest
  /** Without it the record has none. Most come page by page; `useWholeJourney` makes those that come at once. */
  journey?: { request: JourneyRequest; types?: readonly string[]; reloadsOnLike?: boolean } | Journey
}

export function useRecordDetail<Row extends DetailRecord>(config: RecordDetailConfig<Row>) {
  const { objectType = '', request, attention, shownApart, once, succeeded } = config
  const id = useScreen().query.id ?? ''
  const root = useRootStore()
  const values = useRecordValues(objectType)
  const loaded = useLoaded(() => request({ id }), { once, succeeded })
  const { journey: told } = config
  const journey = told && 'request' in told ? useJourney({ objectId: id, ...told }) : told

  const fields = computed(() => loaded.data && recordFields(objectType, loaded.data, shownApart))

  const tellChange = useTellChange()
  const isFollow = shallowRef(false)
  watch(
    () => loaded.data,
    record => {
      if (!record) return
      const isOn = record.attentionStatus === 1
      isFollow.value = attention ? readStar(id, isOn, loaded.askedAt) : isOn
    },
  )

  async function toggleFollow(): Promise<void> {
    if (!attention) return
    isFollow.value = !isFollow.value
    await updateAttention(attention, id, isFollow.value, getDetails)
    tellChange()
  }

  /** Screens above hand over an id, or none after creating something: this screen only has its own. */
  const getDetails = (): Promise<void> => loaded.load()

  function reload(): void {
    void getDetails()
    void journey?.getEventList()
  }

  const { asking, start, isBusy } = useRecordActions(reload, reload)
  const { picking, handOver } = useHandOver(start)

  return {
    id,
    /** Nothing until it has arrived. */
    get record() {
      return loaded.data
    },
    get state() {
      return loaded.state
    },
    /** The moment at which it was asked for. */
    get askedAt() {
      return loaded.askedAt
    },
    /** As it is now, for whoever changes it. Nothing once it is gone, while its screen is about to close. */
    now: async () => (isBusy.value ? undefined : loaded.now()),
    get refusal() {
      return loaded.refusal
    },
    get name() {
      return values.raw(loaded.data, 'name')
    },
    /** Single values of the record, by their roles. */
    values,
    /** The record is the user's own. */
    get isOwner() {
      return Boolean(loaded.data) && loaded.data?.userId === root.knownUser.id
    },
    /** What the details tab shows. */
    get fields() {
      return fields.value
    },
    get isFollow() {
      return isFollow.value
    },
    /** The action that follows the record, and unfollows it. */
    star: { type: 'attention', text: '关注', icon: 'favorites', run: toggleFollow } as const,
    journey,
    /** The record with its journey. */
    reload,
    /** Does something to the record; true when it has worked. */
    start,
    /** Does it for a colleague, whom the user chooses first. */
    handOver,
    asking,
    picking,
    /** What other screens call on this one. */
    exposed: { getDetails, getEventList: () => journey?.getEventList() } satisfies Exposed,
  }
}

export type RecordDetail<Row extends DetailRecord = DetailRecord> = ReturnType<typeof useRecordDetail<Row>>
