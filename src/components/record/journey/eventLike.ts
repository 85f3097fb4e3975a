/** Likes of the entries of a journey. */
import { computed, reactive, shallowRef, watch } from 'vue'
import { crmApi } from '@/api/crm'
import { createMarks } from '@/mixins/records/serverMarks'
import type { CrmEvent } from '@/util/journey/event'
import { orNothing } from '@/util/requests'

const setMark = createMarks(1000)

/** Stores a like as its entry shows it already; `answered` is called for refusals too. */
const giveLike = (eventId: string, isLike: boolean, answered: () => void): Promise<boolean> =>
  setMark(eventId, isLike, async () => {
    const reply = await orNothing(crmApi.eventCommentLike({ eventId }))
    if (reply) answered()
    return reply?.success === 0
  })

type Likeable = Pick<CrmEvent, 'id' | 'isLike' | 'likeCount'>

/** The like of an entry as the user left it, and how many there are. */
export function useLike(entry: () => Likeable | undefined, answered: () => void = () => undefined) {
  const wasLiked = computed(() => entry()?.isLike === 1)
  const isLiked = shallowRef(wasLiked.value)
  let pending = 0

  // an entry that was asked for before the tap does not take the like back
  watch(entry, () => {
    if (!pending) isLiked.value = wasLiked.value
  })

  return reactive({
    isLiked,
    count: computed(() => Number(entry()?.likeCount ?? 0) + Number(isLiked.value) - Number(wasLiked.value)),
    async toggle(): Promise<void> {
      const { id } = entry() ?? {}
      if (!id) return
      isLiked.value = !isLiked.value
      pending++
      await giveLike(id, isLiked.value, answered)
      pending--
    },
  })
}
