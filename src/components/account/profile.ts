/** The texts of somebody's own profile, staff and customers alike. */
import { t } from '@/config/i18n'
import { emailReg, phoneReg } from '@/util/patterns'
import { useFieldChecks } from './useFieldChecks'

export type FieldName = 'name' | 'email' | 'phone'
export type Profile = Partial<Record<FieldName, string>>

interface ProfileField {
  name: FieldName
  /** In the overview, and where its editor has no other title. */
  title: string
  editorTitle?: string
  hint: string
  label: string
  editorHint: string
  type: 'text' | 'email' | 'tel'
}

export const profileFields = (): ProfileField[] => [
  {
    name: 'name',
    title: '姓名',
    hint: '请输入姓名',
    label: t('myInfo.name'),
    editorHint: '请输入姓名',
    type: 'text',
  },
  {
    name: 'email',
    title: '邮箱',
    hint: '请输入邮箱',
    label: t('myInfo.mail'),
    editorHint: t('myInfo.mailHolder'),
    type: 'email',
  },
  {
    name: 'phone',
    title: '手机号',
    editorTitle: '手机号码',
    hint: '请输入手机号',
    label: t('myInfo.mobile'),
    editorHint: t('myInfo.mobileHolder'),
    type: 'tel',
  },
]

export const useProfileChecks = (profile: () => Profile) =>
  useFieldChecks<FieldName>({
    name: () => (profile().name ? '' : '请输入姓名'),
    phone() {
      const { phone } = profile()
      if (!phone) return '请输入手机号'
      return phoneReg.test(phone) ? '' : '请输入正确手机号!'
    },
    email() {
      const { email } = profile()
      return !email || emailReg.test(email) ? '' : '请输入正确邮箱!'
    },
  })
