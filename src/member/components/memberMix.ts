/** The portal's frame: whether a customer is signed in, and the way through its login. */
import { shallowRef } from 'vue'
import { memberApi } from '@/api/member'
import { toPortalLogin } from '@/common/portalLogin'
import { tellSignedInAgain } from '@/common/session'
import type { Envelope } from '@/common/reply'
import { knownAddress, PORTAL_ROUTE, type Address } from '@/config/screens'
import { vocabulary } from '@/config/vocabulary'
import { onReturn } from '@/mixins/server/loaded'
import type { Params } from '@/shell/address'
import { useScreen } from '@/shell/screen'
import { waitOnTop } from '@/shell/stack'
import { storage } from '@/shell/storage'
import type { TabEntry } from '@/store/root'
import { identity } from '@/util/asker'
import * as navigation from '@/util/navigate'
import { orNothing } from '@/util/requests'
import { notePerson, personId, signInOf, takeNewest, tokenOf } from '@/util/signIns'

export interface MemberInfo {
  id: string
  companyId?: string
  name?: string
  phone?: string
  email?: string
  head?: string
}

export const memberTabBarList: TabEntry[] = [
  { iconPath: 'home-fill', text: '首页', pagePath: `/${PORTAL_ROUTE}`, auth: 'all' },
  { iconPath: 'wode-dianji', text: '我的', pagePath: '/member/pages/my/index', auth: 'all' },
]

const state = (title: string, color: string, ground: string) => ({
  title,
  style: `color: ${color}; background: ${ground}`,
})
const inHand = state('处理中', '#FFB71D', 'rgba(255,183,29,0.1)')

/** What a customer reads of a ticket's `reviewStatus`: the desk's own steps are none of theirs. */
export const memberTicketStatusData = vocabulary({
  1: inHand,
  2: state('通过', '#10C6B3', 'rgba(16,198,179,0.1)'),
  3: state('驳回', '#FF3D3A', 'rgba(255,61,58,0.1)'),
  4: state('无需审核', '#999', '#eee'),
  5: inHand,
  6: inHand,
  7: state('已完成', '#10C6B3', 'rgba(16,198,179,0.1)'),
  8: state('已关闭', '#909399', '#f4f4f5'),
})

/** Where the way leads on after the login, if anywhere in particular. */
interface Target {
  path?: string
  options?: Params
}

/**
 * Goes on after a login: to where the way was going, else to the screen below, else home. Told who was here before, if
 * anybody was.
 */
export function useWayBack(): (before?: string) => Promise<void> {
  const { leave } = useScreen()
  const { getMyInfo } = useMemberMix()

  return async before => {
    await getMyInfo()
    const { path, options } = storage.get<Target>('redirectData') ?? {}
    storage.remove('redirectData')
    // another company has no such template, and no such ticket
    const target = path && options?.identity === identity() && knownAddress(path)
    // what lies below is another customer's, for all that is known
    if (before !== undefined && before !== signInOf('member').person)
      navigation.reLaunch(target || `/${PORTAL_ROUTE}`, target ? options : {})
    else if (target) navigation.redirectTo(target, options)
    else leave()
    tellSignedInAgain()
  }
}

/**
 * For a screen that has nothing to show to strangers: what it asks for goes through the function that this
 * answers. Where nobody is signed in the login opens; who comes back from there without a sign-in leaves both.
 */
export function useMembersOnly() {
  const { isOnTop, leave } = useScreen()
  let wasLedAway = false
  // a link leads past the portal's home, which asks who is here: what is typed is theirs
  if (tokenOf('member') && !signInOf('member').person) void useMemberMix().getMyInfo()

  onReturn(() => {
    if (wasLedAway && !tokenOf('member')) leave()
    wasLedAway = false
  })

  return async <Data>(request: Promise<Envelope<Data>>): Promise<Envelope<Data>> => {
    const reply = await request
    if (Number(reply.code) === 401 && isOnTop() && !wasLedAway) {
      wasLedAway = true
      toPortalLogin()
    }
    return reply
  }
}

export function useMemberMix() {
  const { isOnTop } = useScreen()
  /** Nothing until it is known. */
  const isLogin = shallowRef<boolean>()
  const userInfo = shallowRef<Partial<MemberInfo>>({})
  /** The token for which they stand: with another one somebody else may be here. */
  let askedWith: string | undefined

  /** Answers whether somebody is signed in, and nothing when that can't be told. */
  async function getMyInfo(): Promise<boolean | undefined> {
    // with no form above it, the page goes on for whomever the next tab has signed in
    if (isOnTop()) takeNewest('member')
    const token = tokenOf('member')
    if (token !== askedWith) [isLogin.value, userInfo.value] = [undefined, {}]
    askedWith = token
    if (!token) return (isLogin.value = false)
    const reply = await orNothing(memberApi.getUserInfo<MemberInfo>())
    // it tells of who was here before
    if (tokenOf('member') !== token) return getMyInfo()
    if (reply?.success !== 0 || !reply.data) return undefined
    userInfo.value = reply.data
    notePerson('member', personId('member', reply.data))
    // nothing here reads it: the portal's stored state has it
    storage.set('memberId', reply.data.id)
    return (isLogin.value = true)
  }

  /** The login ends a sign-in: it must not open before it is known that there is none. */
  const isSignedIn = async () => isLogin.value || (await waitOnTop('', getMyInfo))?.answer

  /**
   * Opens a screen for those who are signed in, and leads the others there by the login. False when nobody can
   * tell who is, or the user has gone elsewhere meanwhile.
   */
  async function guard(address: Address, query: Params = {}): Promise<boolean> {
    const isKnown = await isSignedIn()
    if (isKnown) navigation.navigateTo(address, query)
    else if (isKnown === false) toPortalLogin(address, query)
    return isKnown !== undefined
  }

  /** For strangers only. */
  async function openLogin(): Promise<void> {
    if ((await isSignedIn()) === false) toPortalLogin()
  }

  return { isLogin, userInfo, getMyInfo, guard, openLogin }
}

export type MemberMix = ReturnType<typeof useMemberMix>
