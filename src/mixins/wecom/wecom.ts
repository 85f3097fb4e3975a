/**
 * The WeCom client in whose side panel a screen runs: whom the user is talking to there, and what is sent into
 * that chat. Elsewhere there is none; with the sample server a stand-in takes its place.
 */
import { shallowRef } from 'vue'
import type { CorpSignature } from '@/api/types'
import type { Position } from '@/shell/phone'
import { loadOnShow } from '@/mixins/server/loaded'
import { useSetupStore } from '@/store/setup'
import { isInWecom } from '@/util/host'
import { orNothing } from '@/util/requests'
import { sdkOf, wxConfigMinibs } from './wxConfigMinibs'

export interface WecomChat {
  /** With one contact, or in a group. */
  kind: 'single' | 'group'
  /** The contact's or the group's, as WeCom knows it. */
  id: string
}

type Media = 'video' | 'image' | 'file'

export type WecomMessage =
  | { msgtype: 'text'; text: { content: string } }
  | { [Type in Media]: { msgtype: Type } & Record<Type, { mediaid: string }> }[Media]
  | { msgtype: 'news'; news: { link: string; title: string; desc: string; imgUrl: string } }
  | { msgtype: 'miniprogram'; miniprogram: { appid: string; title: string; imgUrl: string; page: string } }

export interface WecomClient {
  /** The company's agent, in whose name links are made. */
  agent: Pick<CorpSignature, 'corpid' | 'agentid'>
  /** The chat that is open beside the app, if there is one. */
  chat: () => Promise<WecomChat | undefined>
  /** False when the message did not reach the chat. */
  send: (message: WecomMessage) => Promise<boolean>
  /** Rejects with the client's own words. */
  openChat: (chat: WecomChat) => Promise<void>
  /** In GCJ-02. Rejects like `openChat`. */
  position: () => Promise<Position>
}

interface Answer {
  err_msg?: string
  entry?: string
  userId?: string
  chatId?: string
}

const invoke = (name: string, options: object): Promise<Answer> =>
  new Promise(resolve => sdkOf().invoke(name, options, resolve))

const isOk = ({ err_msg }: Answer, name: string) => err_msg === `${name}:ok`

const entries: Partial<Record<string, [kind: WecomChat['kind'], ask: string, id: 'userId' | 'chatId']>> = {
  single_chat_tools: ['single', 'getCurExternalContact', 'userId'],
  group_chat_tools: ['group', 'getCurExternalChat', 'chatId'],
}

const realClient: Omit<WecomClient, 'agent'> = {
  async chat() {
    const context = await invoke('getContext', {})
    const [kind, ask, member] = (isOk(context, 'getContext') && entries[context.entry ?? '']) || []
    if (!kind || !ask || !member) return undefined
    const answer = await invoke(ask, {})
    const id = answer[member]
    return isOk(answer, ask) && id ? { kind, id } : undefined
  },
  send: async message =>
    isOk(await invoke('sendChatMessage', { enterChat: true, ...message }), 'sendChatMessage'),
  openChat: ({ kind, id }) =>
    new Promise((resolve, reject) =>
      sdkOf().openEnterpriseChat({
        userIds: '',
        groupName: '',
        externalUserIds: kind === 'single' ? id : '',
        chatId: kind === 'group' ? id : '',
        success: () => resolve(),
        fail: ({ errMsg = '' }: { errMsg?: string }) => reject(new Error(errMsg)),
      }),
    ),
  position: () =>
    new Promise((resolve, reject) =>
      sdkOf().getLocation({
        type: 'gcj02',
        success: ({ longitude, latitude }: Record<keyof Position, number | string>) =>
          resolve({ longitude: Number(longitude), latitude: Number(latitude) }),
        fail: ({ errMsg = '' }: { errMsg?: string }) => reject(new Error(errMsg)),
      }),
    ),
}

const hasStandIn = (): boolean => import.meta.env.DEV && Boolean(useSetupStore().adminSetting.isSample)

/** A client is there, though it may still have to be set up. */
export const hasWecom = (): boolean => isInWecom() || hasStandIn()

/** Sets the client up when the screen opens, and tells the screen once it can be used. */
export function useWecom(onReady?: (client: WecomClient) => unknown) {
  const client = shallowRef<WecomClient>()

  function take(ready: WecomClient): void {
    if (client.value) return
    client.value = ready
    void onReady?.(ready)
  }

  async function start(): Promise<void> {
    if (import.meta.env.DEV) {
      // the first screen may open before it has come
      await orNothing(useSetupStore().fetchAdminSetting())
      if (hasStandIn()) return take((await import('./wecomStandIn')).standIn)
    }
    wxConfigMinibs({
      isMac: /Mac OS X/.test(navigator.userAgent),
      wxConfigChange: agent => take({ ...realClient, agent }),
    }).initWxConfig()
  }
  // the server has to sign for it, and may have refused
  loadOnShow(() => client.value || start())

  return client
}
