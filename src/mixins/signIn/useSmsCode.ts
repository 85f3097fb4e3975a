import { computed, ref } from 'vue'
import type { Envelope } from '@/common/reply'
import { t } from '@/config/i18n'
import { useCountdown } from '@/mixins/screens/countdown'
import { withMask } from '@/shell/feedback'
import { orNothing } from '@/util/requests'
import { showMessage } from '@/util/toasts'

/** Has a code sent to the user's phone, and makes the next one wait until the countdown has ended. */
export function useSmsCode(seconds = 60) {
  const { left, start } = useCountdown()
  const wasSent = ref(false)
  const canGetCode = computed(() => left.value === 0)
  /** The text of the button that asks for a code. */
  const label = computed(() => {
    if (!canGetCode.value) return `${left.value}s`
    return wasSent.value ? '重新获取' : '获取验证码'
  })

  /** True when a code may be asked for now; otherwise the user is told to wait. */
  function mayGetCode(): boolean {
    if (!canGetCode.value) showMessage(t('login.timeoutEndSed'))
    return canGetCode.value
  }

  /** Sends the request, and tells the user how it ended. True when the code is on its way. */
  async function getCode(send: () => Promise<Envelope>): Promise<boolean> {
    if (!mayGetCode()) return false
    // a request that got no reply has been reported by its client
    const reply = await orNothing(withMask(t('login.getCode'), send))
    if (reply?.code === 200) {
      showMessage(t('login.codeSend'))
      wasSent.value = true
      start(seconds)
      return true
    }
    if (reply) showMessage(reply.msg || '请稍后再试!')
    return false
  }

  return { label, canGetCode, mayGetCode, getCode }
}
