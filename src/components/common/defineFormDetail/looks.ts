/** How the value of each kind of field is drawn; a text is what its kind shows. */
import type { FormType } from '@/util/defineForm/fieldKinds'

export type Look =
  'text' | 'rich' | 'place' | 'region' | 'choice' | 'files' | 'link' | 'record' | 'signature' | 'phone'

export const looks: Record<FormType, Look> = {
  text: 'text',
  textarea: 'text',
  rich_text: 'rich',
  mobile: 'phone',
  phone: 'phone',
  email: 'text',
  number: 'text',
  percent: 'text',
  amount: 'text',
  formula: 'text',
  date: 'text',
  date_range: 'text',
  radio: 'choice',
  checkbox: 'choice',
  region: 'region',
  country: 'text',
  province: 'text',
  city: 'text',
  district: 'text',
  street: 'text',
  location: 'place',
  upload: 'files',
  image: 'files',
  signature: 'signature',
  contacts: 'record',
  customer: 'record',
  opportunity: 'record',
  quotation: 'record',
  contract: 'record',
  user: 'record',
  branch: 'record',
  relevance: 'record',
  master: 'text',
  group: 'text',
  region_location: 'text',
}
