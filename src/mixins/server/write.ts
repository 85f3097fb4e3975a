/**
 * Whatever changes something on the server for the user: saving a form, an action on a record. It goes this way, and
 * whatever stops it is told to the user:
 *
 * 1. The field in hand is left, so that its figures are asked for; what got lost is asked for again (`useLastTry`).
 * 2. The parts of the screen (`useSaveCheck`), then its forms say what is missing. Where nothing is, the screen says
 *    what it has just changed by itself (`useObjection`).
 * 3. Under the mask it waits for all that is on its way (`useSavesWaitFor`), and for what follows from that.
 * 4. What has come by then nobody has seen: the second step once more.
 * 5. It goes out, unless somebody else has signed in here meanwhile, and once: until its end nothing else is sent here.
 *    Only what `isBeside` goes without the mask, and others of its kind beside it.
 * 6. The user hears how it went, and whoever shows the record, or lists it, that it has changed.
 *
 * Then `submit` closes its form, and `recordActions` reads the record anew.
 */
import { shallowRef } from 'vue'
import { toPortalLogin } from '@/common/portalLogin'
import { bodyOf, errorText, hasWorked, type Envelope, type Reply } from '@/common/reply'
import { personOf } from '@/common/ownSignIn'
import { Unanswered } from '@/common/transport'
import { t } from '@/config/i18n'
import { useUnsavedChanges } from '@/mixins/forms/unsavedChanges'
import { hideToast, showModal, withMask } from '@/shell/feedback'
import { useRootStore } from '@/store/root'
import { useAsker } from '@/util/asker'
import { isRecord } from '@/util/data'
import { reportMistake } from '@/util/requests'
import { isStillHere, signInOf, tokenOf } from '@/util/signIns'
import { showMessage, showRefusal } from '@/util/toasts'
import { noteWriting } from './moments'
import { useTellChange } from './recordChanges'
import { useUnfinished } from './unfinished'

export interface Writing<Data = unknown> {
  /** Nothing is sent while one of these complains; all of them mark what is wrong. */
  forms?: readonly { complaint: () => string }[]
  send: () => Promise<Reply<Data>>
  /** How the endpoint tells that it worked, where it has a way of its own. */
  succeeded?: (reply: Envelope<Data>) => boolean
  /** Told when it has worked: a text, or what of the reply is. */
  done?: string | ((reply: Envelope<Data>) => string | undefined)
  /** Stands on the mask while it is on its way. */
  progress?: string
  /** The user goes on meanwhile, and may send the next one. */
  isBeside?: boolean
}

export type Outcome<Data = unknown> =
  | { state: 'done'; reply: Envelope<Data> }
  /** `lost`: it went out, and no answer came. It may have been stored all the same. */
  | { state: 'refused' | 'lost' | 'unsent' }

/** The words that are told when it has worked. */
export const wordsOf = <Data>(
  { done }: Pick<Writing<Data>, 'done'>,
  reply: Envelope<Data>,
): string | undefined => (typeof done === 'function' ? done(reply) : done)

const tell = (content: string) => showModal({ content, confirmText: '我知道了', cancelText: '' })

/** By its code, where it has no words. */
const tellRefusal = (reply: Envelope) =>
  showRefusal({ ...reply, msg: reply.msg || reply.message || errorText(reply) })

/** Some phones leave the field that was typed in last as it is: its figures would never be asked for. */
function leaveField() {
  const field = document.activeElement
  if (field instanceof HTMLElement && field.matches('input, textarea, [contenteditable]')) field.blur()
}

/** Sends for the person, and the company, for whom the screen was opened, one thing at a time. */
export function useWrite() {
  const asker = useAsker()
  const opener = signInOf(asker)
  const tellChange = useTellChange()
  const unfinished = useUnfinished()
  const { noteUnanswered } = useUnsavedChanges()
  const root = useRootStore()
  const isBusy = shallowRef(false)

  /** Tells what keeps it from being sent, if anything does. */
  function isStopped(forms: Writing['forms'] = []): boolean {
    const complaints = forms.map(form => form.complaint())
    // a file that is on its way is not missing
    const complaint = unfinished.complaint() || complaints.find(Boolean) || unfinished.objection()
    if (complaint) showMessage(complaint)
    return Boolean(complaint)
  }

  async function exchange<Data>({
    forms,
    send,
    succeeded = hasWorked,
  }: Writing<Data>): Promise<Outcome<Data>> {
    const coming = unfinished.wait()
    if (coming) {
      await coming
      if (isStopped(forms)) return { state: 'unsent' }
    }
    // while it waited, a link may have signed in somebody else here
    const token = tokenOf(asker)
    const isNew = token && opener.person && !isStillHere(asker, opener)
    if (isNew && (await personOf(asker, token)) !== opener.person) {
      showMessage('登录账号已切换，内容未提交')
      return { state: 'unsent' }
    }
    try {
      const reply = bodyOf(await send())
      // what stands between the phone and the server has words of its own, and does not know either
      if (isRecord(reply) || !tokenOf(asker)) {
        if (succeeded(reply)) return { state: 'done', reply }
        // the staff's clients lead to a login by themselves; what was typed waits below
        if (asker === 'member' && Number(reply.code) === 401) toPortalLogin()
        tellRefusal(reply)
        return { state: 'refused' }
      }
    } catch (error) {
      reportMistake(error)
      // the client has told
      if (!(error instanceof Unanswered)) return { state: 'unsent' }
    }
    // says more than the client, and stays until it is read
    hideToast()
    void tell('未收到服务器的答复，内容可能已经提交。请先查看结果，再决定是否重试。')
    return { state: 'lost' }
  }

  async function exchangeAlone<Data>(writing: Writing<Data>): Promise<Outcome<Data>> {
    isBusy.value = true
    const outcome = await withMask(writing.progress ?? t('common.loading'), () => exchange(writing))
    isBusy.value = false
    return outcome
  }

  async function write<Data>(writing: Writing<Data>): Promise<Outcome<Data>> {
    if (isBusy.value) return { state: 'unsent' }
    leaveField()
    unfinished.begin()
    if (isStopped(writing.forms)) return { state: 'unsent' }
    const outcome = await (writing.isBeside ? exchange(writing) : exchangeAlone(writing))
    // a refusal, too, tells that the screen is out of date
    if (outcome.state !== 'unsent') {
      noteWriting()
      tellChange()
    }
    if (outcome.state === 'lost') noteUnanswered()
    // a task may have ended with it, or begun
    if (asker === 'staff' && (outcome.state === 'done' || outcome.state === 'lost')) void root.getPendingNum()
    return outcome
  }

  return { write, isBusy }
}
