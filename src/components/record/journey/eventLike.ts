/** Likes of the entries of a journey. */
import { computed, reactive, shallowRef, watch } from 'vue'
import { crmApi } from '@/api/crm'
import { createMarks } from '@/mixins/records/serverMarks'
import { moment } from '@/mixins/server/moments'
import type { CrmEvent } from '@/util/journey/event'
import { orNothing } from '@/util/requests'

const likes = createMarks(1000)

/** Stores a like as its entry shows it already; `answered` is called for refusals too. */
const giveLike = (eventId: string, isLike: boolean, answered: () => void): Promise<boolean> =>
  likes.set(eventId, isLike, async () => {
    const reply = await orNothing(crmApi.eventCommentLike({ eventId }))
    if (reply) answered()
    return reply?.success === 0
  })

type Likeable = Pick<CrmEvent, 'id' | 'isLike' | 'likeCount' | 'askedAt'>

/** The like of an entry as the user left it, and how many there are. */
export function useLike(entry: () => Likeable | undefined, answered: () => void = () => undefined) {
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
      void giveLike(id, isLiked.value, answered)
    },
  })
}
