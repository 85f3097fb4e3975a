/** Likes of the entries of a journey. */
import { computed, reactive, shallowRef, watch } from 'vue'
import { crmApi } from '@/api/crm'
import { createMarks } from '@/mixins/records/serverMarks'
import { moment } from '@/mixins/server/moments'
import type { CrmEvent } from '@/util/journey/event'
import { orNothing } from '@/util/requests'

const likes = createMarks(1000)

/** Of a like that was sent: whether it is known to be stored. Where it is not, the entry has to be read anew. */
type Ended = (isStored: boolean) => unknown

/** Stores a like as its entry shows it already. */
function giveLike(eventId: string, isLike: boolean, ended: Ended): Promise<boolean> {
  async function turn(): Promise<boolean> {
    const reply = await orNothing(crmApi.eventCommentLike({ eventId }))
    if (reply?.success !== 0) return false
    ended(true)
    return true
  }
  return likes.set(eventId, isLike, turn, () => ended(false))
}

type Likeable = Pick<CrmEvent, 'id' | 'isLike' | 'likeCount' | 'askedAt'>

/** The like of an entry as the user left it, and how many there are. */
export function useLike(entry: () => Likeable | undefined, ended: Ended) {
  const wasLiked = computed(() => entry()?.isLike === 1)
  const isLiked = shallowRef(false)
  watch(
    entry,
    read => read && (isLiked.value = likes.read(read.id, wasLiked.value, read.askedAt ?? moment())),
    { immediate: true },
  )

  return reactive({
    isLiked,
    count: computed(() => Number(entry()?.likeCount ?? 0) + Number(isLiked.value) - Number(wasLiked.value)),
    toggle(): void {
      const { id } = entry() ?? {}
      if (!id) return
      isLiked.value = !isLiked.value
      void giveLike(id, isLiked.value, ended)
    },
  })
}
