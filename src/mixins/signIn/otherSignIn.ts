/** Another tab of the browser may sign in somebody else, or the same person for another company. */
import type { Envelope } from '@/common/reply'
import { showModal } from '@/shell/feedback'
import { storeSignIn } from '@/store/signIn'
import { isSamePerson } from '@/store/tokenOwner'
import { adoptToken, ownToken, tokenOf, type Asker } from '@/util/asker'
import { orNothing } from '@/util/requests'
import { enterApp } from './enterApp'

/**
 * Whether the sign-in is still that of whoever has opened the screen. If it is not, the user is told, and may go
 * on as the other one.
 */
export async function isOwnSignIn(
  asker: Asker,
  openedWith = ownToken(asker),
  consequence = '',
): Promise<boolean> {
  const token = tokenOf(asker)
  // without a sign-in the client leads to a new one
  if (!token || !openedWith || token === openedWith) return true
  const isSame = await isSamePerson(asker, openedWith)
  // a sign-in of this page's own closes what belongs to others
  if (isSame ?? ownToken(asker) === token) {
    adoptToken(asker)
    return true
  }
  void tell(asker, consequence)
  return false
}

/**
 * For what no form and no action sends: it goes out for whom this page shows its screens, and for nobody else. Nothing
 * comes back where there was no answer, either.
 */
export const sendForOwner = async <Data>(
  send: () => Promise<Envelope<Data>>,
): Promise<Envelope<Data> | undefined> => ((await isOwnSignIn('staff')) ? orNothing(send()) : undefined)

let isTold = false

async function tell(asker: Asker, consequence: string): Promise<void> {
  if (isTold) return
  isTold = true
  const goesOn = await showModal({
    content: `登录账号已切换，此页面属于之前的账号${consequence}。`,
    confirmText: asker === 'staff' ? '进入当前账号' : '我知道了',
    cancelText: asker === 'staff' ? '留在此页' : '',
  })
  isTold = false
  if (!goesOn || asker === 'member') return
  storeSignIn(tokenOf(asker))
  await enterApp()
}
