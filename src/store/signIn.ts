import { personOf } from '@/common/ownSignIn'
import { ofThisSignIn, staffToken, tellSignedInAgain } from '@/common/session'
import { clearFeedback } from '@/shell/feedback'
import { dropHeldScreens, forgetTabs, hasHeldScreens, heldFor, showHeldScreens } from '@/shell/stack'
import { storage } from '@/shell/storage'
import { orNothing, patiently } from '@/util/requests'
import { notePerson, signIn, signInOf } from '@/util/signIns'
import { useRootStore } from './root'
import { useSetupStore } from './setup'
import { useSocketStore } from './socket'
import { forgetAnswers } from './startAnswers'

function keepToken(token: string): void {
  signIn('staff', token)
  // it names whoever was here before
  storage.remove('userInfo')
}

/**
 * Stores the token of a new sign-in. What was loaded for another person or company must not outlive it:
 * records would be shown with the wrong company's fields and people.
 */
export function storeSignIn(token: string): void {
  keepToken(token)
  forgetAnswers()
  dropHeldScreens()
  const root = useRootStore()
  const setup = useSetupStore()
  root.initState = false
  root.authList = []
  root.authState = 'loading'
  root.setUserInfo()
  root.setPendingNum()
  root.isPendingCounted = false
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

/** As `storeSignIn`, for a screen that may have cut somebody short: `goOn` finds out whose screens wait. */
export const storeNextSignIn = (token: string): void => (hasHeldScreens() ? keepToken : storeSignIn)(token)

/** Whose screens are open here, or held. Who has signed out has left none. */
export function ownerHere(): string {
  const { token, person = token } = signInOf('staff')
  return heldFor() || (token && person)
}

/** Whose screens wait hangs on the answer: a server that has just come back is asked a few times. */
export const patientPersonOf = (token: string): Promise<string> =>
  patiently(async () => {
    const person = await personOf('staff', token)
    if (!person) throw new Error('Nobody can tell whose the token is')
    return person
  })

/**
 * Goes on with a sign-in where somebody's screens are open, or held. True when it is the same person's, who keeps them.
 * Nobody else finds what belongs to them.
 */
export function goOn(token: string, person?: string): boolean {
  if (![token, person].includes(ownerHere())) {
    // nobody may answer a question that was asked to somebody else, nor wait for their requests
    clearFeedback()
    storeSignIn(token)
    return false
  }
  if (token !== staffToken()) keepToken(token)
  notePerson('staff', person)
  tellSignedInAgain()
  return true
}

/** True when the same person is back, who finds everything as it was. */
export const goOnWhereLeft = async (): Promise<boolean> =>
  hasHeldScreens() &&
  // whom a link has signed in here meanwhile stays
  goOn(staffToken(), await ofThisSignIn(orNothing(patientPersonOf(staffToken())))) &&
  showHeldScreens()
