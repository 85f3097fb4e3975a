/** A customer as detail screens get it. */
import type { DetailRecord } from '@/mixins/records/recordDetail'
import type { BusinessMsg } from './customerState'

export interface CustomerRecord extends DetailRecord {
  /** 0: in the pool; 1: with an owner. */
  isAssign?: number
  /** 1: dealt. */
  isMake?: number
  /** 1: the user may edit it, share it. */
  isEdit?: number
  isShareEdit?: number
  /** Per cent of its fields that are filled in. */
  informationCompletion?: number | string | null
  /** "tyc": taken from the business registry. */
  entryMode?: string
  businessMsg?: BusinessMsg | null
  agentId?: string
  agentName?: string
  userVo?: { name?: string; branchList?: { name: string }[] } | null
  creatorUserVo?: { name?: string } | null
  createTime?: string
  lastFollowUserVo?: { name?: string } | null
  nextContactTime?: string
  corpFriendsId?: string
  corpFriendsName?: string
  wxFriendsId?: string
  wxFriendsName?: string
}

export const dealText = (record?: Pick<CustomerRecord, 'isMake'>): string =>
  record?.isMake === 1 ? '已成交' : '未成交'
