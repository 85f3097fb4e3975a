/** Signing in by password or SMS code, choosing a company, and registering a new one. */
import { ref } from 'vue'
import { systemApi } from '@/api/system'
import type { Envelope } from '@/common/reply'
import { ofThisSignIn } from '@/common/session'
import { t } from '@/config/i18n'
import { withQuery, type Query } from '@/shell/address'
import { withMask } from '@/shell/feedback'
import { storeNextSignIn } from '@/store/signIn'
import { orNothing } from '@/util/requests'
import { showMessage } from '@/util/toasts'
import type { CompanyAccount } from './companyAccount'
import { directPost } from './directPost'
import { encryption } from './encryption'
import { enterApp } from './enterApp'
import { useAttempt } from './useAttempt'
import { useDevice } from './useDevice'
import { useLoginForm, type LoginType, type PageType } from './useLoginForm'
import { useSmsCode } from './useSmsCode'

const DEVICE_UNKNOWN = 41
const COMPANY_WANTED = 432
/** Leaves the server's welcome on the screen for a moment. */
const WELCOME_TIME = 2000

const fromApp = { loginType: 'app' }

const loginPaths: Record<LoginType, { app: string; wechat: string }> = {
  psw: { app: '/auth/login', wechat: '/auth/weChat/pwLogin' },
  code: { app: '/auth/phoneLogin', wechat: '/auth/weChat/phoneLogin' },
}

const codePaths: Record<PageType, string> = {
  login: '/auth/sendLoginCode',
  register: '/auth/sendRegisterCode',
}

export function useSignIn({
  tag = '',
  state,
  openId = '',
  wxPubAppId = '',
  sourceStr = '',
  ...query
}: Query) {
  const isWechat = state === 'wechat'
  const readAgreement = ref(false)
  const deviceIdShow = ref(false)
  const showChoose = ref(false)
  const myCompanyList = ref<CompanyAccount[]>([])

  const { pageType, loginType, form, rememberPsw, refill, remember, credentials, signInByCode } =
    useLoginForm(query.wechat_open_id)
  const { deviceFields } = useDevice()
  const { busy, attempt } = useAttempt()
  const { label: auth_time, canGetCode, mayGetCode, getCode } = useSmsCode()

  async function sendCode(): Promise<void> {
    if (!mayGetCode()) return
    const body = { phone: await encryption(form.phone), captchaVerification: form.captchaVerification }
    await getCode(() => directPost(withQuery(codePaths[pageType.value], { tag }), body))
  }

  function refuse({ code, msg }: Envelope): void {
    if (code === DEVICE_UNKNOWN) deviceIdShow.value = true
    showMessage(msg || '请稍后再试!')
  }

  async function doLogin(): Promise<void> {
    const body = {
      ...form,
      ...(await credentials()),
      ...(isWechat && { openId, wxPubAppId }),
      ...deviceFields(),
    }
    await withMask('登录中...', async () => {
      const path = loginPaths[loginType.value][isWechat ? 'wechat' : 'app']
      // whom a link has signed in here meanwhile stays
      const reply = await ofThisSignIn(directPost<string>(path, body, fromApp))
      if (reply.code !== 200 || !reply.data) return refuse(reply)

      storeNextSignIn(reply.data)
      // the user is signed in all the same when this gets no reply: a code by SMS is good for one sign-in
      const rights = await ofThisSignIn(orNothing(systemApi.getJurisdiction()))
      if (Number(rights?.code) === COMPANY_WANTED) return getMyCompany()
      if (rights && rights.code !== 200) return
      await doLoginSuccess(rights && (rights.data ?? []))
    })
  }

  async function getMyCompany(): Promise<void> {
    const { success, data } = await systemApi.getMyCompany<CompanyAccount[]>()
    if (success !== 0) return
    myCompanyList.value = data ?? []
    showChoose.value = true
  }

  async function upMyCompany({ id }: CompanyAccount): Promise<void> {
    await withMask('请稍等...', async () => {
      const reply = await ofThisSignIn(
        systemApi.selectCompanyLogin<string>({ userId: id, ...deviceFields() }),
      )
      if (reply.code === DEVICE_UNKNOWN) deviceIdShow.value = true
      if (reply.success !== 0 || !reply.data) return
      storeNextSignIn(reply.data)
      await doLoginSuccess()
    })
  }

  async function doLoginSuccess(rights?: string[]): Promise<void> {
    await remember()
    await enterApp(rights)
  }

  async function doRegister(): Promise<void> {
    if (!readAgreement.value) return showMessage('请阅读和同意用户协议和隐私政策')
    const body = {
      phone: await encryption(form.phone),
      name: await encryption(form.name),
      companyName: await encryption(form.companyName),
      code: await encryption(form.code),
      sourceStr,
      ...fromApp,
    }
    const reply = await withMask(t('common.loading'), () =>
      ofThisSignIn(directPost<string>(withQuery('/auth/register', { tag }), body, fromApp)),
    )
    if (reply.code !== 200) return refuse(reply)
    if (reply.data) {
      showMessage(reply.msg ?? '')
      storeNextSignIn(reply.data)
      await ofThisSignIn(new Promise(resolve => setTimeout(resolve, WELCOME_TIME)))
      return doLoginSuccess()
    }
    showMessage('注册成功,请登录')
    signInByCode()
  }

  return {
    form,
    isWechat,
    pageType,
    loginType,
    rememberPsw,
    readAgreement,
    deviceIdShow,
    showChoose,
    myCompanyList,
    auth_time,
    canGetCode,
    busy,
    refill,
    mayGetCode,
    sendCode: () => attempt(sendCode),
    doLogin: () => attempt(doLogin),
    doRegister: () => attempt(doRegister),
    upMyCompany: (company: CompanyAccount) => attempt(() => upMyCompany(company)),
  }
}
