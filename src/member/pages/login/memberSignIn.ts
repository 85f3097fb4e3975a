/** Signing a customer in to the portal, by password or SMS code, and registering one. */
import { ref } from 'vue'
import { directPost } from '@/mixins/signIn/directPost'
import { encryption } from '@/mixins/signIn/encryption'
import { rememberedPassword } from '@/mixins/signIn/rememberedPassword'
import { useAttempt } from '@/mixins/signIn/useAttempt'
import { useLoginForm, type LoginType, type PageType } from '@/mixins/signIn/useLoginForm'
import { useSmsCode } from '@/mixins/signIn/useSmsCode'
import type { Query } from '@/shell/address'
import { withMask } from '@/shell/feedback'
import { storage } from '@/shell/storage'
import { identity } from '@/util/asker'
import { signIn, signInOf } from '@/util/signIns'
import { showMessage } from '@/util/toasts'
import { useWayBack } from '../../components/memberMix'

const paths: Record<LoginType, { app: string; wechat: string }> = {
  psw: { app: '/auth/member/login', wechat: '/auth/member/weChat/pwLogin' },
  code: { app: '/auth/member/phoneLogin', wechat: '/auth/member/weChat/phoneLogin' },
}

const codePaths: Record<PageType, string> = {
  login: '/auth/member/sendLoginCode',
  register: '/auth/member/sendRegisterCode',
}

const fromApp = { 'Login-Client': 'App' }

export function useMemberSignIn({ state, wechat_open_id }: Query) {
  const isWechat = state === 'wechat'
  /** Another one's portal may be open when an answer comes. */
  const company = identity()
  const readAgreement = ref(true)
  const { pageType, loginType, form, rememberPsw, credentials, signInByCode } = useLoginForm(wechat_open_id)
  const { busy, attempt } = useAttempt()
  const { label: auth_time, canGetCode, mayGetCode, getCode } = useSmsCode()
  const goOn = useWayBack()

  async function refill(): Promise<void> {
    const username = storage.text('member-username')
    const password = username && (await rememberedPassword('member').get())
    // not over what was typed meanwhile
    if (!username || form.username || form.password) return
    Object.assign(form, { identity: company, username, password })
    rememberPsw.value = Boolean(password)
  }

  async function remember(): Promise<void> {
    if (!rememberPsw.value) {
      storage.remove('member-username')
      return rememberedPassword('member').forget()
    }
    storage.set('member-username', form.username)
    await rememberedPassword('member').keep(form.password)
  }

  async function sendCode(): Promise<void> {
    const phone = await encryption(form.phone)
    const { captchaVerification } = form
    const body = { phone, captchaVerification, adminIdentity: company }
    await getCode(() => directPost(codePaths[pageType.value], body))
  }

  function enter(token: string): Promise<void> {
    const { person } = signInOf('member')
    signIn('member', token, { company })
    return withMask('', () => goOn(person))
  }

  async function doLogin(): Promise<void> {
    const body = { ...form, ...(await credentials()), adminIdentity: company }
    if (loginType.value === 'psw') await remember()
    const path = paths[loginType.value][isWechat ? 'wechat' : 'app']
    const { code, data, msg } = await withMask('登录中...', () => directPost<string>(path, body, fromApp))
    if (code === 200 && data) await enter(data)
    else showMessage(msg || '请稍后再试!')
  }

  async function doRegister(): Promise<void> {
    const name = await encryption(form.name)
    const body = {
      ...form,
      name,
      companyName: name,
      phone: await encryption(form.phone),
      code: await encryption(form.code),
      username: '',
      password: '',
      adminIdentity: company,
    }
    const { code, data, msg } = await withMask('', () =>
      directPost<string>('/auth/member/register', body, fromApp),
    )
    if (code !== 200) return showMessage(msg || '请稍后再试!')
    showMessage('注册成功')
    if (data) return enter(data)
    signInByCode()
  }

  return {
    form,
    isWechat,
    pageType,
    loginType,
    rememberPsw,
    readAgreement,
    auth_time,
    canGetCode,
    mayGetCode,
    busy,
    refill,
    sendCode: () => attempt(sendCode),
    doLogin: () => attempt(doLogin),
    doRegister: () => attempt(doRegister),
  }
}
