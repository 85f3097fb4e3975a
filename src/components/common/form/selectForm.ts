/** What `SelectForm` takes and holds. */
import type { CommonModule } from '@/api/types'
import type { Named } from '@/components/common/fields/field'
import type { UploadFileRef } from '@/mixins/forms/uploads'
import type { BusinessCommonPick } from '@/mixins/records/businessCommon'
import type { Params } from '@/shell/address'

export type Key = string | number

type Item = Key | BusinessCommonPick

/** A list where several can be chosen, an empty text where nothing is. */
export type SelectValue = Item | Item[]

export interface SelectFormProps {
  type?: 'select' | 'form' | 'common' | 'user' | 'branch' | 'files' | 'scheduleTime'
  styleType?: 'select' | 'common' | 'tag'
  placeholder?: string
  disabled?: boolean
  title?: string
  /** The options. */
  list?: readonly object[]
  /** The members that hold an option's value and its label. */
  valueName?: string
  labelName?: string
  /** "checkbox": several options can be chosen. */
  selectType?: 'radio' | 'checkbox'
  /** One person or record in place of several. */
  isRadio?: boolean
  /** The people, departments or files that the form holds: the value is their ids alone. */
  defaultList?: readonly (Named | UploadFileRef)[]
  userPermission?: Params
  dataRange?: string
  popHeight?: string
  /** The modules whose records can be linked. */
  defaultCommon?: readonly (Pick<CommonModule, 'value' | 'name'> | string)[]
  /** The event on which the chosen records come back. */
  commonId?: string
  customerId?: string
  /** The form is filling itself in: `change` then only says false. */
  initialize?: boolean
}
