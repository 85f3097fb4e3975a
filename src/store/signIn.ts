import { storage } from '@/shell/storage'
import { forgetTabs } from '@/shell/stack'
import { useRootStore } from './root'
import { useSetupStore } from './setup'
import { useSocketStore } from './socket'

/**
 * Stores the token of a new sign-in. What was loaded for another person or company must not outlive it:
 * records would be shown with the wrong company's fields and people.
 */
export function storeSignIn(token: string): void {
  storage.set('mobile_token', token)
  const root = useRootStore()
  const setup = useSetupStore()
  root.authList = []
  root.authState = 'loading'
  root.setUserInfo()
  root.setPendingNum()
  root.setUnreadNum(0)
  root.setUserList()
  root.setBranchList()
  root.setDataPermission('')
  root.layoutData = {}
  setup.formItemData = {}
  setup.setCommonList([])
  setup.setMyConfig()
  setup.setCrmConfig()
  // its line to the server would bring the other person's calls
  useSocketStore().SERVER_OFF()
  forgetTabs()
}
