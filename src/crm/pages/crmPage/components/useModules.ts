/** The menu of CRM modules: read with the user's configuration, and saved as a part of it. */
import { computed, shallowRef } from 'vue'
import { bySuccess } from '@/common/reply'
import { onReturn } from '@/mixins/server/loaded'
import { useRecordActions } from '@/mixins/server/recordActions'
import { useSetupStore } from '@/store/setup'
import { orNothing } from '@/util/requests'
import { arrangedModules, toHomePageJson, type HomePageJson, type TabModule } from './modules'

export function useModules() {
  const setup = useSetupStore()
  const { start } = useRecordActions(getConfig)

  const isAsking = shallowRef(false)
  const menuState = computed(() => {
    if (setup.isMyConfigKnown) return 'ready'
    return isAsking.value ? 'loading' : 'failed'
  })
  const showModulesList = computed(() =>
    setup.isMyConfigKnown ? arrangedModules(setup.myConfigData.homePageJson as HomePageJson | undefined) : [],
  )

  async function getConfig(): Promise<void> {
    isAsking.value = true
    // the client tells of a lost connection
    await orNothing(setup.getMyConfig())
    isAsking.value = false
  }

  onReturn(getConfig)
  // the start of the app may have brought it, or be about to
  if (!setup.isMyConfigKnown) void getConfig()

  async function save(list: TabModule[]): Promise<boolean> {
    const homePageJson = toHomePageJson(list)
    const send = () => setup.changeMyConfig(present => ({ ...present, homePageJson }))
    if (!(await start({ send, succeeded: bySuccess, done: '设置成功' }))) return false
    setup.setMyConfig({ ...setup.myConfigData, homePageJson })
    return true
  }

  return { showModulesList, menuState, getConfig, save }
}
