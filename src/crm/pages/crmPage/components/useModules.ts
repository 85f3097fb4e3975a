/** The menu of CRM modules: read with the user's configuration, and saved as a part of it. */
import { computed, shallowRef } from 'vue'
import { coreApi } from '@/api/core'
import { crmApi } from '@/api/crm'
import { bySuccess, type Envelope } from '@/common/reply'
import { onReturn } from '@/mixins/server/loaded'
import { useRecordActions } from '@/mixins/server/recordActions'
import { useSetupStore } from '@/store/setup'
import { orNothing } from '@/util/requests'
import { arrangedModules, toHomePageJson, type HomePageJson, type TabModule } from './modules'

export function useModules() {
  const setup = useSetupStore()
  const { start } = useRecordActions(() => undefined)
  /** True once the server has been asked, whatever it said: without an arrangement the usual modules stand. */
  const isKnown = shallowRef(setup.isMyConfigKnown)
  const showModulesList = computed(() =>
    arrangedModules(setup.myConfigData.homePageJson as HomePageJson | undefined),
  )

  async function getConfig(): Promise<void> {
    // the client tells of a lost connection
    await orNothing(setup.getMyConfig())
    isKnown.value = true
  }

  onReturn(getConfig)
  // the start of the app may have brought it, or be about to
  if (!isKnown.value) void getConfig()

  /** The server takes the configuration as a whole: it is sent on top of what stands there now, or not at all. */
  async function send(homePageJson: HomePageJson): Promise<Envelope> {
    const { code, data, msg } = (await coreApi.getMyConfig()).data
    if (code !== 200) return { msg }
    return (await crmApi.settMyConfig({ ...data, homePageJson })).data
  }

  async function save(list: TabModule[]): Promise<boolean> {
    const arranged = toHomePageJson(list)
    if (!(await start({ send: () => send(arranged), succeeded: bySuccess, done: '设置成功' }))) return false
    setup.setMyConfig({ ...setup.myConfigData, homePageJson: arranged })
    return true
  }

  return { showModulesList, isKnown, getConfig, save }
}
