/** What the company and the user have set: texts, switches, layouts, and the fields of their forms. */
import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import { coreApi } from '@/api/core'
import { crmApi } from '@/api/crm'
import type { AdminSetting, CommonModule, CrmConfig, MyConfig } from '@/api/types'
import { overPresent } from '@/common/overPresent'
import { bodyOf, Refused, type Envelope } from '@/common/reply'
import { askedOnce, ofThisSignIn } from '@/common/session'
import { storage } from '@/shell/storage'
import { isMember } from '@/util/asker'
import type { DefineFormVo } from '@/util/defineForm/model'
import { latestOnly } from '@/util/requests'
import { isStillHere, signInOf } from '@/util/signIns'
import { jurisdiction } from './rights'
import { startAnswer } from './startAnswers'

export const useSetupStore = defineStore('setup', () => {
  const adminSetting = ref<Partial<AdminSetting>>({})
  const myConfigData = ref<Partial<MyConfig>>({})
  /** The server has told it for this sign-in, if only that nothing is set. */
  const isMyConfigKnown = ref(false)
  const crmConfigData = ref<Partial<CrmConfig>>({})
  const commonList = ref<CommonModule[]>([])
  /** Object type, or template id, to the definitions of that form's fields. */
  const formItemData = shallowRef<Record<string, DefineFormVo[]>>({})

  function setAdminSetting(setting: Partial<AdminSetting>): void {
    adminSetting.value = setting
  }

  function setMyConfig(config?: Partial<MyConfig>): void {
    isMyConfigKnown.value = Boolean(config)
    myConfigData.value = { ...config, viewConfigJson: config?.viewConfigJson || {} }
  }

  function setCrmConfig(config: Partial<CrmConfig> = {}): void {
    crmConfigData.value = config
  }

  function setCommonList(list: CommonModule[]): void {
    commonList.value = list
  }

  const newSettingRequest = latestOnly()

  /** The login screen asks for the setting of an agent's own company beside the one asked for at the start. */
  const fetchAdminSetting = askedOnce(async (query: { tag?: string } = {}): Promise<void> => {
    const isLatest = newSettingRequest()
    const stored = storage.get<Partial<AdminSetting>>('adminSetting')
    if (stored?.id) setAdminSetting(stored)
    else {
      const { code, data } = await coreApi.adminSettingGet(query)
      if (code !== 200 || !data || !isLatest()) return
      storage.set('adminSetting', data)
      setAdminSetting(data)
    }
    // some companies' portals bear a brand
    const title = (isMember() && storage.text('documentTitle')) || adminSetting.value.name
    if (title) document.title = title
  })

  /** How often the user has changed it here: an answer to an older question does not count. */
  let changes = 0

  const askMyConfig = askedOnce(async (asOf: number): Promise<void> => {
    const { code, data: config } = await startAnswer('getMyConfig', coreApi.getMyConfig().then(bodyOf))
    // a server in trouble must not take off the watermark
    if (code !== 200 || asOf !== changes) return
    setMyConfig(config ?? {})
    storage.set('enableSystem', config?.enableSystem ?? '')
  })

  const getMyConfig = (): Promise<void> => askMyConfig(changes)

  /** `change` answers the members to send, made of what stands there now. */
  async function changeMyConfig(change: (present: Partial<MyConfig>) => object): Promise<Envelope> {
    const own = signInOf('staff')
    try {
      return await overPresent(
        () => coreApi.getMyConfig().then(bodyOf),
        present => crmApi.settMyConfig(change(present ?? {})).then(bodyOf),
      )
    } finally {
      // what is asked for whoever has signed in meanwhile counts
      if (isStillHere('staff', own)) changes++
    }
  }

  /** False when the user has no right to the CRM: nothing is asked then. */
  async function getCrmConfig(): Promise<false | void> {
    if (!jurisdiction('crm')) return false
    const { code, data } = await startAnswer('getCrmConfig', coreApi.getCrmConfig())
    if (code === 200) setCrmConfig(data ?? {})
  }

  async function getCommonList(): Promise<void> {
    const { success, data, msg } = await ofThisSignIn(coreApi.getCommonList())
    if (success !== 0) throw new Refused(msg)
    setCommonList((data ?? []).map(module => ({ ...module, id: module.value })))
  }

  return {
    adminSetting,
    myConfigData,
    isMyConfigKnown,
    crmConfigData,
    commonList,
    formItemData,
    setAdminSetting,
    setMyConfig,
    setCrmConfig,
    setCommonList,
    fetchAdminSetting,
    getMyConfig,
    changeMyConfig,
    getCrmConfig,
    getCommonList,
  }
})
