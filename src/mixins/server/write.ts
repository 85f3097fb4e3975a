/** Whatever changes something on the server for the user: saving a form, an action on a record. */
import type { Envelope } from '@/common/reply'
import { Unanswered } from '@/common/transport'
import { t } from '@/config/i18n'
import { isOwnSignIn } from '@/mixins/signIn/otherSignIn'
import { hideToast, showModal, withMask } from '@/shell/feedback'
import { ownToken, tokenOf, useAsker } from '@/util/asker'
import { isRecord } from '@/util/data'
import { bodyOf, type Reply } from './loaded'

const tell = (content: string) => showModal({ content, confirmText: '我知道了', cancelText: '' })

/**
 * Sends for the person, and the company, for whom the screen was opened. Answers with the body of the reply, or
 * with nothing when there is none: the user has been told why.
 */
export function useWrite() {
  const asker = useAsker()
  const openedWith = ownToken(asker)

  return <Data>(
    send: () => Promise<Reply<Data>>,
    text = t('common.loading'),
  ): Promise<Envelope<Data> | null> =>
    withMask(text, async () => {
      const isKnown = tokenOf(asker) === openedWith
      if (!isKnown && !(await isOwnSignIn(asker, openedWith, '，内容未提交'))) return null
      try {
        const body = bodyOf(await send())
        // what stands between the phone and the server has words of its own, and does not know either
        if (isRecord(body) || !tokenOf(asker)) return body
      } catch (error) {
        if (!(error instanceof Unanswered)) return null
      }
      // says more than the client, and stays until it is read
      hideToast()
      void tell('未收到服务器的答复，内容可能已经提交。请先查看结果，再决定是否重试。')
      return null
    })
}
