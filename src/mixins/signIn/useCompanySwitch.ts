import { ref } from 'vue'
import { systemApi } from '@/api/system'
import { ofThisSignIn } from '@/common/session'
import { t } from '@/config/i18n'
import { withMask } from '@/shell/feedback'
import { storeSignIn } from '@/store/signIn'
import { isInForce, type CompanyAccount } from './companyAccount'
import { enterApp } from './enterApp'
import { useDevice } from './useDevice'

const DEVICE_UNKNOWN = 41

/** Takes a signed-in person to another company in which the same person has an account. */
export function useCompanySwitch() {
  const showCompany = ref(false)
  const deviceIdShow = ref(false)
  const myCompanyList = ref<CompanyAccount[]>([])
  const { deviceFields } = useDevice()

  async function openCompanies(): Promise<void> {
    const { data } = await withMask(t('common.loading'), () => systemApi.getCompany<CompanyAccount[]>())
    myCompanyList.value = Array.isArray(data) ? data.filter(isInForce) : []
    showCompany.value = true
  }

  const switchTo = ({ id }: CompanyAccount): Promise<void> =>
    withMask('正在切换企业', async () => {
      const reply = await ofThisSignIn(
        systemApi.selectCompanyLogin<string>({ userId: id, ...deviceFields() }),
      )
      if (reply.code === DEVICE_UNKNOWN) deviceIdShow.value = true
      if (reply.success !== 0 || !reply.data) return
      storeSignIn(reply.data)
      await enterApp()
    })

  return { showCompany, deviceIdShow, myCompanyList, openCompanies, switchTo }
}
