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
  /** False where WeCom's own script needs another SDK before it. */
  isMac?: boolean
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

const page = globalThis as typeof globalThis & { wx?: Sdk; jWeixin?: Sdk }

const scripts = {
  client: 'https://open.work.weixin.qq.com/wwopen/js/jwxwork-1.0.0.js',
  sdk: 'https://res.wx.qq.com/open/js/jweixin-1.2.0.js',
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

/** Old clients compare the address that was signed with the page's own, and are signed for one without a query. */
function dropQuery(): void {
  const { href, search } = location
  if (search) history.replaceState(history.state, '', href.replace(search, ''))
}

const pageUrl = () => location.href.replace(/#.*/s, '')
const agentSignature = () => signature(coreApi.corpInformJsTicket, pageUrl())
const pageSignature = () => signature(coreApi.corpInformJsSdk, pageUrl())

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

async function configureAgent(data: CorpSignature): Promise<void> {
  const sdk = await readySdk()
  const { corpid, agentid } = data
  return new Promise((success, fail) =>
    sdk.agentConfig({ corpid, agentid, ...signed(data), jsApiList, success, fail }),
  )
}

async function setUp(isMac: boolean): Promise<CorpSignature> {
  dropQuery()
  if (!isMac) {
    page.wx = undefined
    await loadScript(scripts.sdk)
  }
  await loadScript(scripts.client)
  const [agent, config] = await Promise.all([agentSignature(), isOldWecom() && pageSignature()])
  if (config) await configurePage(config)
  await configureAgent(agent)
  return agent
}

/** WeCom is set up for the page, whichever of its screens asked first. */
let ready: Promise<CorpSignature> | undefined

export function wxConfigMinibs({ isMac = true, wxConfigChange }: WxConfigOptions) {
  /** Where it fails, the screen keeps its WeCom controls hidden, and the next one tries again. */
  function addScript(): Promise<void> {
    ready ??= setUp(isMac).catch(error => {
      ready = undefined
      throw error
    })
    return ready.then(wxConfigChange, (error: Error) => console.warn('WeCom JS-SDK:', error.message))
  }

  return {
    addScript,
    /** What screens call when they open. The phone app is no page of the WeCom client: nothing is loaded. */
    initWxConfig: (): void => void (isInWecom() && addScript()),
  }
}
