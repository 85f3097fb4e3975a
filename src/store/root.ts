/** The signed-in user: who it is, what the rights allow, what waits for an answer. */
import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { coreApi } from '@/api/core'
import type { Branch, UserInfo, UserRow } from '@/api/types'
import { Refused } from '@/common/reply'
import { askedOnce, isSignedIn, keepUser, keptUser, ofThisSignIn } from '@/common/session'
import { t } from '@/config/i18n'
import type { Address } from '@/config/screens'
import { toast } from '@/shell/feedback'
import type { ViewConfig } from '@/util/listFilter'
import { inOrder, orNothing, type LoadState } from '@/util/requests'
import { isStillHere, notePerson, personId, signInOf } from '@/util/signIns'
import { startAnswer } from './startAnswers'
import { repeatWhileSignedIn } from './timers'

export interface TabEntry {
  id?: 'toDeal' | 'news'
  /** A glyph's name; the selected icon is the same glyph in another colour. */
  iconPath: string
  text: string
  pagePath: Address
  /** One right, several of which any one will do, or "all" for everybody. */
  auth: string | string[]
  /** The number on the badge. */
  count?: number
}

export interface PendingData {
  /** Approvals that wait for the user. */
  pendingNum: number
  /** Tasks that the user handles. */
  handleNum: number
  /** Work tasks that the user has not finished. */
  workTasksNum: number
}

const allTabs = (): TabEntry[] => [
  { iconPath: 'kehu-01', text: t('common.crm'), pagePath: '/crm/pages/crmPage/crmPage', auth: 'crm' },
  {
    iconPath: 'gongdan1',
    text: t('common.ticket'),
    pagePath: '/tallwick/pages/tabbar/ticket/ticket',
    auth: 'ticket',
  },
  {
    id: 'toDeal',
    iconPath: 'time-fill',
    text: '待办',
    pagePath: '/pages/toDeal/index',
    auth: ['schedule', 'review/schedule', 'review/workTasks', 'review'],
  },
  {
    id: 'news',
    iconPath: 'yongdan-06',
    text: '消息',
    pagePath: '/tallwick/pages/tabbar/notice/notice',
    auth: 'all',
  },
  {
    iconPath: 'yingyong-dianji',
    text: '应用',
    pagePath: '/qwAssistant/pages/index',
    auth: ['app', 'corp', 'phone', 'knowledge'],
  },
]

/** Counts that were asked for within this time are news to nobody. */
const JUST_NOW = 5000

const noPending = (): PendingData => ({ pendingNum: 0, handleNum: 0, workTasksNum: 0 })

const numberOr = <Other>(value: unknown, other: Other): number | Other => {
  if (value === null || value === undefined || value === '') return 0
  return Number.isFinite(Number(value)) ? Number(value) : other
}

export const useRootStore = defineStore('root', () => {
  const authList = ref<string[] | 'all'>([])
  /** Until the rights are known, nobody can say what a tab may show. */
  const authState = ref<LoadState>('loading')
  const vAuth = computed<Record<string, true>>(() =>
    Object.fromEntries(authList.value === 'all' ? [] : authList.value.map(right => [right, true])),
  )

  const userInfo = ref<Partial<UserInfo>>({})
  /** Until the server has told, as it was at the last start. */
  const knownUser = computed(() =>
    userInfo.value.id ? userInfo.value : (keptUser<Partial<UserInfo>>() ?? {}),
  )
  const userAllList = shallowRef<UserRow[]>([])
  const branchAllList = shallowRef<Branch[]>([])
  /** The user's own scope; empty until it is known. */
  const myDataPermission = ref('')
  /** Nothing until it is known. */
  const unreadNum = ref<number>()
  const pendingData = ref(noPending())
  /** Once the first round is over, answered or not. Until then the numbers are still to come. */
  const isPendingCounted = ref(false)
  const pendingNum = computed(() => {
    const { pendingNum, handleNum, workTasksNum } = pendingData.value
    return pendingNum + handleNum + workTasksNum || 0
  })
  /** Object type to the user's list layouts of that type. */
  const layoutData = shallowRef<Record<string, ViewConfig[]>>({})
  /** True once the server has confirmed the sign-in, and its first screen stands. */
  const initState = ref(false)
  /** True once the watermark lies over the app. */
  const showCanvasApp = ref(false)

  const holds = (right: string) => right === 'all' || right in vAuth.value
  const admits = (auth: string | string[]) => [auth].flat().some(holds)

  const badges = computed(() => ({
    news: unreadNum.value,
    toDeal: admits(['review/pending', 'review/task']) ? pendingNum.value : 0,
  }))
  const tabBarList = computed(() =>
    (authList.value.length ? allTabs() : [])
      .filter(({ auth }) => admits(auth))
      .map(tab => (tab.id ? { ...tab, count: badges.value[tab.id] } : tab)),
  )

  function setAuth(rights: unknown): void {
    authList.value = Array.isArray(rights) ? [...rights] : []
    authState.value = 'ready'
    if (!authList.value.length) toast('无权限访问')
  }

  function setUserInfo(user?: Partial<UserInfo>): void {
    userInfo.value = user?.name ? user : {}
  }

  function setUserList(users?: UserRow[]): void {
    userAllList.value = users ?? []
  }

  function setBranchList(branches?: Branch[]): void {
    branchAllList.value = branches ?? []
  }

  function setDataPermission(scope: unknown): void {
    myDataPermission.value = String(scope || '')
  }

  function setUnreadNum(count: unknown): void {
    unreadNum.value = numberOr(count, unreadNum.value)
  }

  function setPendingNum(data = noPending()): void {
    pendingData.value = data
  }

  /** Until they come, what stands of them goes on to count. */
  async function readAuth(): Promise<void> {
    try {
      const { code, data } = await startAnswer('getAuth', coreApi.getJurisdiction())
      // a server in trouble, or a company still to be chosen, says nothing of the rights
      if (Number(code) !== 200) return
      setAuth(data)
    } finally {
      if (authState.value === 'loading') authState.value = 'failed'
    }
    void getPendingNum()
    void getUnreadNum()
  }

  async function getAuth(): Promise<void> {
    if (authState.value === 'failed') authState.value = 'loading'
    await readAuth()
  }

  const getPersonal = askedOnce(async (): Promise<void> => {
    const { code, data } = await startAnswer('getPersonal', coreApi.getpersonal())
    if (code !== 200 || !data) return
    notePerson('staff', personId('staff', data))
    keepUser(data)
    setUserInfo(data)
  })

  const getAllUserList = askedOnce(async (): Promise<void> => {
    const users = coreApi.getUserList().then(reply => reply.data)
    const { code, data, msg } = await startAnswer('getAllUserList', users)
    // a refusal must not take away the names of those who are known
    if (code !== 200) throw new Refused(msg)
    setUserList(data)
  })

  /** For whoever shows names: asks for the staff unless they are known. */
  async function needUsers(): Promise<void> {
    if (!userAllList.value.length) await getAllUserList()
  }

  async function getAllBranchList(): Promise<void> {
    const { code, data, msg } = (await ofThisSignIn(coreApi.getBranchList())).data
    if (code !== 200) throw new Refused(msg)
    setBranchList(data)
  }

  async function getMyDataPermission(): Promise<void> {
    const { success, data } = await startAnswer('getMyDataPermission', coreApi.getMyDataPermission())
    if (success === 0) setDataPermission(data)
  }

  const newUnread = inOrder()
  /** For whoever asks for the number of unread messages: takes it, unless a later one has come. */
  function awaitUnread(): (count: unknown) => void {
    const own = signInOf('staff')
    const isNews = newUnread()
    return count => void (isNews() && isStillHere('staff', own) && setUnreadNum(count))
  }

  /** After a change, of which an answer that is under way may not know. */
  async function countUnread(): Promise<void> {
    if (!isSignedIn()) return
    const take = awaitUnread()
    // nobody waits for it: without a reply the count stays
    const reply = await orNothing(ofThisSignIn(coreApi.getUnReadCount()))
    if (reply?.code === 200) take(reply.data)
  }
  const getUnreadNum = askedOnce(countUnread)

  /** What each count asks, and the right without which it stays as it is. */
  const counts: Record<
    keyof PendingData,
    {
      right: string
      ask: () => Promise<Partial<{ code: number; data: unknown }>>
      newCount: ReturnType<typeof inOrder>
    }
  > = {
    pendingNum: {
      right: 'review/pending',
      ask: async () => (await coreApi.getReviewHomeCount({ taskCategory: 1 })).data,
      newCount: inOrder(),
    },
    handleNum: {
      right: 'review/task',
      ask: async () => (await coreApi.getReviewHomeCount({ taskCategory: 2 })).data,
      newCount: inOrder(),
    },
    workTasksNum: {
      right: 'review/workTasks',
      ask: () => coreApi.getWorkTasksMyUnFinishCount(),
      newCount: inOrder(),
    },
  }

  async function countPending(name: keyof PendingData): Promise<void> {
    const { ask, newCount } = counts[name]
    const isNews = newCount()
    const reply = await ofThisSignIn(ask())
    if (reply.code !== 200 || !isNews()) return
    setPendingNum({ ...pendingData.value, [name]: numberOr(reply.data, pendingData.value[name]) })
  }

  let pendingAskedAt = -Infinity
  const getPendingNum = repeatWhileSignedIn(async (selector?: keyof PendingData) => {
    pendingAskedAt = performance.now()
    const own = signInOf('staff')
    const isRound = !selector && authState.value === 'ready'
    const names = selector ? [selector] : (Object.keys(counts) as (keyof PendingData)[])
    // a lost answer is no news here: the next round asks again
    await Promise.allSettled(names.filter(name => holds(counts[name].right)).map(countPending))
    if (isRound && isStillHere('staff', own)) isPendingCounted.value = true
  })

  /** For a list that has just told how many wait: no answer that was asked for before counts any more. */
  function notePending(name: keyof PendingData, count: number): void {
    counts[name].newCount()()
    setPendingNum({ ...pendingData.value, [name]: count })
  }

  /** For whoever has changed nothing, and only shows the counts. */
  async function lookAtPending(): Promise<void> {
    if (performance.now() - pendingAskedAt > JUST_NOW) await getPendingNum()
  }

  const createPing = repeatWhileSignedIn(() => coreApi.getPing())

  return {
    authList,
    authState,
    vAuth,
    tabBarList,
    userInfo,
    knownUser,
    userAllList,
    branchAllList,
    myDataPermission,
    unreadNum,
    pendingData,
    isPendingCounted,
    layoutData,
    initState,
    showCanvasApp,
    setAuth,
    setUserInfo,
    setUserList,
    setBranchList,
    setDataPermission,
    setUnreadNum,
    setPendingNum,
    readAuth,
    getAuth,
    getPersonal,
    getAllUserList,
    needUsers,
    getAllBranchList,
    getMyDataPermission,
    awaitUnread,
    countUnread,
    getUnreadNum,
    getPendingNum,
    notePending,
    lookAtPending,
    createPing,
  }
})
