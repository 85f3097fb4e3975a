/** All that is known of a customer: the company's own fields, the registry's, and the system's. */
import { t } from '@/config/i18n'
import type { RecordFields } from '@/mixins/records/recordDetail'
import { orDash, timeText } from '@/util/shownText'
import type { InfoBlock } from '../record/InfoRows.vue'
import { dealText, type CustomerRecord } from './customerRecord'
import { businessData, getBusinessVal, type BusinessField } from './customerState'

/**
 * Keys that are no whole numbers keep the order in which they were written, so the rows follow the
 * order of `businessData`. The cast is needed because `Object.keys` is typed as plain strings.
 */
const registryFields = Object.keys(businessData) as BusinessField[]

/**
 * Gives two blocks, or three with the registry's between them. `hasRegistryEntry` alone decides on
 * that; whether `businessMsg` is there is not looked at here.
 */
export function customerBlocks(
  customer: CustomerRecord,
  fields: RecordFields | undefined,
  hasRegistryEntry: boolean,
): InfoBlock[] {
  const { userVo, creatorUserVo, createTime, lastFollowUserVo, nextContactTime, businessMsg } = customer
  // Built even when it is not shown, which a missing `businessMsg` does not hinder:
  // `getBusinessVal` then answers with an empty text for every field.
  const registry: InfoBlock = {
    title: '工商信息',
    glyph: 'company',
    rows: registryFields.map(field => [businessData[field], getBusinessVal(field, businessMsg)]),
  }
  return [
    { title: t('crm.essentialInformation'), rows: [['成交状态', dealText(customer)]], fields },
    ...(hasRegistryEntry ? [registry] : []),
    {
      title: t('crm.systemInformation'),
      rows: [
        [t('crm.department'), userVo?.branchList?.map(({ name }) => name).join(' | ')],
        [t('crm.personInCharge'), userVo?.name],
        [t('crm.creater'), creatorUserVo?.name],
        [t('crm.screeningConditions5'), timeText(createTime)],
        [t('crm.followPeople'), orDash(lastFollowUserVo?.name)],
        [t('crm.nextContactTime'), timeText(nextContactTime)],
      ],
    },
  ]
}
