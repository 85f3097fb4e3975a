/** The record that a detail screen shows. `RecordDetailPage` draws it. */
import { computed, shallowRef, watch } from 'vue'
import { useScreen } from '@/shell/screen'
import type { DetailEntry } from '@/util/defineForm/detail'
import { layoutOf, type FormStyleVo } from '@/util/defineForm/layout'
import type { FormSetVo } from '@/util/defineForm/rules'
import { updateAttention, type Followable } from './starMark'
import { useLoaded, type Reply } from './loaded'
import { useRecordValues } from './recordValues'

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
  formSetVo?: FormSetVo | null
}

/** Approved and there: only such a record has a business of its own. */
export const isApproved = (record?: DetailRecord): boolean =>
  record?.isDeleted !== 1 &&
  record?.operationType !== 'create' &&
  record?.status !== 1 &&
  record?.status !== 3

interface RecordDetailConfig<Row extends DetailRecord> {
  /** Names the record's form and, followed by "DetailVoList", its values. */
  objectType: string
  request: (query: { id: string }) => Promise<Reply<Row>>
  /** Fields that stand elsewhere on the screen than among the values. */
  shownApart?: string[]
}

export function useRecordDetail<Row extends DetailRecord>({
  objectType,
  request,
  shownApart = ['name'],
}: RecordDetailConfig<Row>) {
  const id = useScreen().query.id ?? ''
  const fields = useRecordValues(objectType)
  const loaded = useLoaded(() => request({ id }))

  const values = computed(() => {
    const { [`${objectType}DetailVoList`]: list } = (loaded.data ?? {}) as Record<string, DetailEntry[]>
    if (loaded.state === 'failed' || !list) return []
    return list.map(entry =>
      shownApart.includes(entry.defineFormVo.systemField ?? '') ? { ...entry, pageHide: true } : entry,
    )
  })

  const isFollow = shallowRef(false)
  let pendingMarks = 0

  // a record that was asked for before the tap does not take the star back
  watch(
    () => loaded.data,
    record => {
      if (!pendingMarks) isFollow.value = record?.attentionStatus === 1
    },
  )

  async function toggleFollow(): Promise<void> {
    isFollow.value = !isFollow.value
    pendingMarks++
    await updateAttention(objectType as Followable, id, isFollow.value)
    pendingMarks--
  }

  return {
    id,
    objectType,
    fields,
    /** Nothing until it has arrived. */
    get record() {
      return loaded.data
    },
    get state() {
      return loaded.state
    },
    get refusal() {
      return loaded.refusal
    },
    get name() {
      return fields.raw(loaded.data, 'name')
    },
    get isFollow() {
      return isFollow.value
    },
    /** What the details tab shows, in the record's order, and how it is laid out. */
    get values() {
      return values.value
    },
    get layout() {
      return layoutOf(loaded.data?.formStyleVo)
    },
    toggleFollow,
    /** Screens above hand over an id, or none after creating something: this screen only has its own. */
    getDetails: (): Promise<void> => loaded.load(),
  }
}

export type RecordDetail<Row extends DetailRecord = DetailRecord> = ReturnType<typeof useRecordDetail<Row>>
