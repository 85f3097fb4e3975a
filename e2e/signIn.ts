import type { Visit } from './app'

const doors = { staff: '/auth/phoneLogin', member: '/auth/member/phoneLogin' }

/** Signs in at the login that is open, by an SMS code, which needs no slider. Answers the new token. */
export async function signInByCode(
  { page, server, top }: Visit,
  phone: string,
  asker: keyof typeof doors = 'staff',
): Promise<string> {
  const token = await server<string>('signIn', { phone })
  await server('disturb', { path: doors[asker], reply: { code: 200, data: token } })
  await page.getByText('短信登录').click()
  await top('[placeholder="请输入手机号"]').fill(phone)
  await top('[autocomplete=one-time-code]').fill('123456')
  await top('form button').getByText('登录', { exact: true }).click()
  return token
}
