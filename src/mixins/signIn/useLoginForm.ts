import { reactive, ref } from 'vue'
import { encryption } from './encryption'
import { rememberedPassword } from './rememberedPassword'
import { storage } from '@/shell/storage'

export type PageType = 'login' | 'register'

/** By password, or by SMS code. */
export type LoginType = 'psw' | 'code'

/** What the user types to sign in or to register, and what is remembered of it for the next time. */
export function useLoginForm(wechatOpenId?: string) {
  const pageType = ref<PageType>('login')
  const loginType = ref<LoginType>('psw')
  const form = reactive({
    companyName: '',
    name: '',
    /** Of the company, kept from an earlier sign-in. */
    identity: '',
    /** The phone number of a sign-in by password. */
    username: '',
    /** The phone number that gets the SMS code. */
    phone: '',
    password: '',
    code: '',
    captchaVerification: '',
    ...(wechatOpenId && { wechat_open_id: wechatOpenId }),
  })
  const rememberPsw = ref(false)

  /** Fills in what was remembered, unless the user has begun to type. */
  async function refill(): Promise<void> {
    const username = storage.text('username')
    const password = username && (await rememberedPassword('staff').get())
    if (!password || form.username || form.password) return
    Object.assign(form, { identity: storage.text('identity'), username, password })
    rememberPsw.value = true
  }

  async function remember(): Promise<void> {
    storage.set('identity', form.identity)
    storage.set('username', form.username)
    if (rememberPsw.value) await rememberedPassword('staff').keep(form.password)
    else await rememberedPassword('staff').forget()
  }

  /** What proves who signs in, encrypted. What was typed for the other way of signing in stays here. */
  async function credentials() {
    if (loginType.value === 'psw') {
      const { username, password } = await encryption(form.username, form.password)
      return { phone: username, password }
    }
    const phone = await encryption(form.phone)
    return { phone, code: await encryption(form.code), password: '' }
  }

  /** Whoever has registered signs in by a code that is still to be sent. */
  function signInByCode(): void {
    form.code = ''
    loginType.value = 'code'
    pageType.value = 'login'
  }

  return { pageType, loginType, form, rememberPsw, refill, remember, credentials, signInByCode }
}

export type LoginForm = ReturnType<typeof useLoginForm>['form']
