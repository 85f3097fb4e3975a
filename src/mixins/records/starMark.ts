/** The star by which a user follows a record. */
import { toast } from '@/shell/feedback'
import type { Envelope } from '@/common/reply'
import { orNothing } from '@/util/requests'
import { createMarks } from './serverMarks'

/** Follows a record, and unfollows it the next time. */
export type StarRequest = (record: { id: string }) => Promise<Envelope>

const stars = createMarks(200)

/** The star of a record that came with an answer, as the user has left it. */
export const readStar = stars.read

/**
 * Stores the star as its screen shows it already, once the taps have paused. Answers the state that the server
 * holds then: another one when the change was refused. `readAnew` is called where that, or a lost answer, leaves the
 * screen in the wrong.
 */
export function updateAttention(
  request: StarRequest,
  id: string,
  isFollow: boolean,
  readAnew?: () => unknown,
): Promise<boolean> {
  async function turn(isOn: boolean): Promise<boolean> {
    // the request client tells the user why it failed
    const reply = await orNothing(request({ id }))
    if (reply?.success !== 0) return false
    toast(isOn ? '关注成功!' : '取消关注成功！', { icon: 'success' })
    return true
  }
  return stars.set(id, isFollow, turn, readAnew)
}
