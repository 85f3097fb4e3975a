/** What the app tells its user in passing. */
import { t } from '@/config/i18n'
import * as shell from '@/shell/feedback'
import { phone } from '@/shell/phone'

/** Long enough to read an outcome before its screen closes. */
export const READING_TIME = 1000

export const showMessage = (text: string, icon: shell.ToastIcon = 'none'): void => shell.toast(text, { icon })

export const showToast = (title?: string, icon: shell.ToastIcon = 'success', duration?: number): void =>
  shell.toast(title || '请稍后再试!', { icon, duration })

interface Refusal {
  code?: number
  status?: number
  msg?: string
  message?: string
}

/** Why the server refused. Of an ended sign-in the client has told. */
export function showRefusal({ code, status, msg, message }: Refusal): void {
  if (code !== 401 && status !== 401) showToast(msg || message, 'none')
}

/** Opens the loading mask, or closes it with `false`. */
export const dataLoading = (text: string | false = ''): void =>
  text === false ? shell.hideLoading() : shell.showLoading(text || t('common.loading'))

export async function copyText(text = ''): Promise<void> {
  const outcome = await phone.copyText(text).then(
    () => '复制成功',
    () => '复制失败，请重试',
  )
  dataLoading(false)
  showMessage(outcome)
}

/** Another record holds the same value in a field that must be unique: the server's message says which. */
export const duplicateFieldTip = (message = ''): void => showMessage(message)
