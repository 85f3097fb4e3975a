/** The star by which a user follows a CRM record. */
import { crmApi } from '@/api/crm'
import { showToast } from '@/shell/feedback'
import { createMarks } from './serverMarks'

export type Followable = 'customer' | 'contacts' | 'opportunity' | 'clue'

const setMark = createMarks(200)

/**
 * Stores the star as its screen shows it already, once the taps have paused. Answers the state that the server
 * holds then: another one when the change was refused.
 */
export const updateAttention = (object: Followable, id: string, isFollow: boolean): Promise<boolean> =>
  setMark(`${object}/${id}`, isFollow, async isOn => {
    // the request client tells the user why it failed
    const reply = await crmApi[`${object}Attention`]({ id }).catch(() => null)
    if (reply?.success !== 0) return false
    showToast(isOn ? '关注成功!' : '取消关注成功！', { icon: 'success' })
    return true
  })
