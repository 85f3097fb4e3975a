/** Likes of the entries of a journey. */
import { crmApi } from '@/api/crm'
import { orNothing } from '@/util/requests'
import { createMarks } from './serverMarks'

const setMark = createMarks(1000)

/** Stores a like as its entry shows it already; `answered` is called for refusals too. */
export const giveLike = (eventId: string, isLike: boolean, answered: () => void): Promise<boolean> =>
  setMark(eventId, isLike, async () => {
    const reply = await orNothing(crmApi.eventCommentLike({ eventId }))
    if (reply) answered()
    return reply?.success === 0
  })
