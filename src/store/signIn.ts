import { forgetExpired, staffToken, tellSignedInAgain } from '@/common/session'
import { dropHeldScreens, forgetTabs, hasHeldScreens, heldFor, showHeldScreens } from '@/shell/stack'
import { storage } from '@/shell/storage'
import { adoptToken } from '@/util/asker'
import { useRootStore } from './root'
import { useSetupStore } from './setup'
import { useSocketStore } from './socket'
import { forgetAnswers } from './startAnswers'
import { isSamePerson } from './tokenOwner'

/**
 * Stores the token of a new sign-in. What was loaded for another person or company must not outlive it:
 * records would be shown with the wrong company's fields and people.
 */
export function storeSignIn(token: string): void {
  storage.set('mobile_token', token)
  adoptToken('staff')
  forgetExpired()
  forgetAnswers()
  dropHeldScreens()
  storage.remove('userInfo')
  const root = useRootStore()
  const setup = useSetupStore()
  root.initState = false
  root.authList = []
  root.authState = 'loading'
  root.setUserInfo()
  root.setPendingNum()
  root.unreadNum = undefined
  root.setUserList()
  root.setBranchList()
  root.setDataPermission('')
  root.layoutData = {}
  setup.formItemData = {}
  setup.setCommonList([])
  setup.setMyConfig()
  setup.setCrmConfig()
  // its connection to the server would bring the other person's calls
  useSocketStore().SERVER_OFF()
  forgetTabs()
}

/**
 * As `storeSignIn`, for a screen that may have cut somebody short: nothing is emptied before it is known that
 * somebody else has signed in now. Who must choose a company first has not said so yet.
 */
export async function storeNextSignIn(token: string): Promise<void> {
  if (!hasHeldScreens()) return storeSignIn(token)
  storage.set('mobile_token', token)
  if ((await isSamePerson('staff', heldFor())) === false) storeSignIn(token)
}

/** True when the same person is back, who finds everything as it was. */
export async function goOnWhereLeft(): Promise<boolean> {
  if (!hasHeldScreens()) return false
  if (await isSamePerson('staff', heldFor())) {
    adoptToken('staff')
    forgetExpired()
    tellSignedInAgain()
    return showHeldScreens()
  }
  storeSignIn(staffToken())
  return false
}
