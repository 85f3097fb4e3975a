/**
 * The WeCom JS-SDK, for screens that run as web pages inside the WeCom client. There it reads whom the user is
 * talking to and sends into the open chat.
 */
import { coreApi } from '@/api/core'
import type { CorpSignature } from '@/api/types'
import type { Envelope } from '@/common/reply'
import { isInWecom, isOldWecom } from '@/util/host'
import { loadScript } from '@/util/loadScript'

export interface WxConfigOptions {
  /** Runs once the SDK is ready; told which agent of which company it serves. */
  wxConfigChange: (agent: CorpSignature) => void
  jsApiList?: string[]
  /** False where WeCom's own script needs another SDK before it. */
  isMac?: boolean
  /** Takes the SDK's second generation, which registers in place of configuring. */
  isRegister?: boolean
}

/** Takes `success` and `fail` among its options. */
type SdkCall = (options: Record<string, unknown>) => void

interface Sdk {
  config: SdkCall
  agentConfig: SdkCall
  invoke: (name: string, options: object, answer: (answer: object) => void) => void
  openEnterpriseChat: SdkCall
  getLocation: SdkCall
}

interface RegisterSdk {
  register(options: object): void
  initOpenData(): Promise<void>
}

const page = globalThis as typeof globalThis & { wx?: Sdk; jWeixin?: Sdk; ww?: RegisterSdk }

const scripts = {
  client: 'https://open.work.weixin.qq.com/wwopen/js/jwxwork-1.0.0.js',
  sdk: 'https://res.wx.qq.com/open/js/jweixin-1.2.0.js',
  registerSdk: 'https://wwcdn.weixin.qq.com/node/open/js/wecom-jssdk-2.0.2.js',
}

export const jsApiList = [
  'getLocation',
  'openLocation',
  'getCurExternalContact',
  'getContext',
  'getCurExternalChat',
  'sendChatMessage',
  'openEnterpriseChat',
]

/** Once it has been set up. */
export const sdkOf = (): Sdk => (page.wx?.invoke ? page.wx : page.jWeixin)!

async function signature(
  ask: (query: { pageUrl: string }) => Promise<Envelope<CorpSignature>>,
  pageUrl: string,
) {
  const { code, data } = await ask({ pageUrl })
  if (code !== 200 || !data) throw new Error('The server gave no signature')
  return data
}

const addressUntil = (mark: RegExp) => location.href.replace(mark, '')
const agentSignature = () => signature(coreApi.corpInformJsTicket, addressUntil(/#.*/s))
const pageSignature = () => signature(coreApi.corpInformJsSdk, addressUntil(/[?#].*/s))

const LOOK_AGAIN = 200

/** The client's script may make the SDK some time after it has loaded. */
async function readySdk(): Promise<Sdk> {
  while (!page.wx?.config) await new Promise(resolve => setTimeout(resolve, LOOK_AGAIN))
  return page.wx
}

/** What both calls are signed with. */
const signed = ({ signature, noncestr, timestamp }: CorpSignature) => ({
  signature,
  nonceStr: noncestr,
  timestamp,
})

async function configurePage(data: CorpSignature): Promise<void> {
  const sdk = await readySdk()
  return new Promise((success, fail) =>
    sdk.config({
      beta: true,
      debug: false,
      appId: data.corpid,
      ...signed(data),
      jsApiList: [''],
      success,
      fail,
    }),
  )
}

async function configureAgent(data: CorpSignature, names: string[]): Promise<void> {
  const sdk = await readySdk()
  const { corpid, agentid } = data
  return new Promise((success, fail) =>
    sdk.agentConfig({ corpid, agentid, ...signed(data), jsApiList: names, success, fail }),
  )
}

async function register(data: CorpSignature, names: string[]): Promise<void> {
  page.ww!.register({
    corpId: data.corpid,
    agentId: data.agentid,
    jsApiList: names,
    getAgentConfigSignature: () => signed(data),
  })
  await page.ww!.initOpenData()
}

async function loadScripts({ isMac = true, isRegister }: WxConfigOptions): Promise<void> {
  if (!isMac) {
    page.wx = undefined
    await loadScript(isRegister ? scripts.registerSdk : scripts.sdk)
  }
  await loadScript(scripts.client)
}

async function setUp(options: WxConfigOptions): Promise<void> {
  const { jsApiList: names = jsApiList, isMac = true, isRegister, wxConfigChange } = options
  await loadScripts(options)
  const registers = isRegister && !isMac
  const [agent, config] = await Promise.all([agentSignature(), isOldWecom() && !registers && pageSignature()])
  if (config) await configurePage(config)
  await (registers ? register : configureAgent)(agent, names)
  wxConfigChange(agent)
}

export function wxConfigMinibs(options: WxConfigOptions) {
  /** Loads the SDK and sets it up. Where that fails, the screen keeps its WeCom controls hidden. */
  const addScript = (): Promise<void> =>
    setUp(options).catch((error: Error) => console.warn('WeCom JS-SDK:', error.message))

  return {
    addScript,
    /** What screens call when they open. The phone app is no page of the WeCom client: nothing is loaded. */
    initWxConfig: (): void => void (isInWecom() && addScript()),
  }
}
