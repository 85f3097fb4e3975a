/*
 * Drives the SDK setup on a simulated page: script loading, both signature requests and the `wx`
 * global are replaced, and what happens is recorded in `loaded` and `calls` in order. Time is
 * faked as well, so each step that waits for a script or for the SDK goes on only when a test
 * advances the clock.
 */
import { beforeEach, expect, it, vi } from 'vitest'

let coreApi: typeof import('@/api/core').coreApi
let jsApiList: string[]
let wxConfigMinibs: typeof import('./wxConfigMinibs').wxConfigMinibs

const signature = { corpid: 'c', agentid: 'a', signature: 's', noncestr: 'n', timestamp: 1 }
const signed = { signature: 's', nonceStr: 'n', timestamp: 1 }

/**
 * Repeats the `?a=1` of the page's query, to show that only the query is dropped: `replace` with a
 * string stops at its first match, and the screen's own part stays.
 */
const SCREEN = '#/qwAssistant/pages/sop/sop?a=1'

let loaded: string[]
let calls: [name: string, options: object][]

/**
 * Succeeds at once, which resolves the promise that setup awaits around the call.
 */
const call = (name: string) => (options: { success: () => void }) => {
  calls.push([name, options])
  options.success()
}

// The setup promise lives in the module, so without fresh imports a later test would get the
// result of an earlier one.
beforeEach(async () => {
  // each test is a page of its own
  vi.resetModules()
  ;({ coreApi } = await import('@/api/core'))
  ;({ jsApiList, wxConfigMinibs } = await import('./wxConfigMinibs'))
  loaded = []
  calls = []
  location.href = `https://host/app?a=1${SCREEN}`
  // A state to recognise: dropping the query rewrites the history entry and must carry this over.
  history.replaceState({ marks: [] }, '')
  vi.spyOn(document.head, 'append').mockImplementation(script => {
    loaded.push((script as HTMLScriptElement).src.replace(/^.*\//, ''))
    // Fires from a fake timer, so setup stands still until the test advances the clock.
    setTimeout(() => (script as HTMLScriptElement).dispatchEvent(new Event('load')))
  })
  vi.spyOn(coreApi, 'corpInformJsTicket').mockResolvedValue({ code: 200, data: signature })
  vi.spyOn(coreApi, 'corpInformJsSdk').mockResolvedValue({ code: 200, data: signature })
  vi.stubGlobal('wx', undefined)
  vi.useFakeTimers()
  // Vitest runs a function returned from `beforeEach` as cleanup after the test.
  return () => vi.useRealTimers()
})

it('loads nothing in the phone app', async () => {
  wxConfigMinibs({ wxConfigChange: vi.fn() }).initWxConfig()
  await vi.runAllTimersAsync()
  expect(loaded).toEqual([])
  expect(coreApi.corpInformJsTicket).not.toHaveBeenCalled()
})

it('configures the agent as soon as there is an SDK', async () => {
  const wxConfigChange = vi.fn()
  const done = wxConfigMinibs({ wxConfigChange }).addScript()
  // With `isMac` left at true only the client's script loads. Setup then looks for `wx.config`
  // every 200 ms, in vain so far.
  await vi.advanceTimersByTimeAsync(1000)
  expect(loaded).toEqual(['jwxwork-1.0.0.js'])
  expect(coreApi.corpInformJsTicket).toHaveBeenCalledWith({ pageUrl: 'https://host/app' })
  expect(coreApi.corpInformJsSdk).not.toHaveBeenCalled()

  vi.stubGlobal('wx', { config: call('config'), agentConfig: call('agentConfig') })
  await vi.advanceTimersByTimeAsync(200)
  await done
  expect(calls).toMatchObject([['agentConfig', { corpid: 'c', agentid: 'a', ...signed, jsApiList }]])
  expect(wxConfigChange).toHaveBeenCalledOnce()
})

// Versions count by their numbers: 3.0.24 is not old, though its text begins with 3.0.2, which is.
it.each([
  ['2.8.10', true],
  ['3.0.2', true],
  ['3.0.24', false],
  ['3.1.10', false],
])('configures the page first for an old client: %s', async (version, isOld) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(`Mozilla/5.0 wxwork/${version} Language/zh`)
  const done = wxConfigMinibs({ wxConfigChange: vi.fn() }).addScript()
  await vi.advanceTimersByTimeAsync(1000)
  vi.stubGlobal('wx', { config: call('config'), agentConfig: call('agentConfig') })
  await vi.runAllTimersAsync()
  await done
  if (isOld) expect(coreApi.corpInformJsSdk).toHaveBeenCalledWith({ pageUrl: 'https://host/app' })
  // what is signed is where the page stands
  expect([location.href, history.state]).toEqual([`https://host/app${SCREEN}`, { marks: [] }])
  expect(calls).toMatchObject([
    ...(isOld ? [['config', { appId: 'c', ...signed }]] : []),
    ['agentConfig', signed],
  ])
})

it('is set up once for all screens, and tried again after a failure', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.stubGlobal('wx', { config: call('config'), agentConfig: call('agentConfig') })
  vi.mocked(coreApi.corpInformJsTicket).mockResolvedValueOnce({ code: 500 })
  const screens = [vi.fn(), vi.fn(), vi.fn()]
  for (const wxConfigChange of screens) {
    void wxConfigMinibs({ wxConfigChange }).addScript()
    await vi.runAllTimersAsync()
  }
  // The first screen gets nothing, as its refusal clears the stored promise. The second sets up
  // anew, and the third shares that result, hence a single `agentConfig` call.
  expect(screens.map(screen => screen.mock.calls)).toEqual([[], [[signature]], [[signature]]])
  expect(calls).toHaveLength(1)
})

it('stays silent, and leaves the screen as it is, without a signature', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  // The refusal ends setup before it waits for `wx`, which stays undefined here; that wait would
  // keep the timers running without end.
  vi.mocked(coreApi.corpInformJsTicket).mockResolvedValue({ code: 500 })
  const wxConfigChange = vi.fn()
  const done = wxConfigMinibs({ wxConfigChange }).addScript()
  await vi.runAllTimersAsync()
  // Resolves rather than rejects, since `addScript` turns the failure into a console warning.
  await done
  expect(wxConfigChange).not.toHaveBeenCalled()
})
