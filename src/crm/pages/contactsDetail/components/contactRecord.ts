import type { DetailRecord } from '@/mixins/records/recordDetail'

/** A contact as its detail screen gets it. */
export interface ContactRecord extends DetailRecord {
  customerId?: string
  customerName?: string
  /** 1: stands for its company by law. */
  isLegalPerson?: number
  userName?: string
  creatorName?: string
  createTime?: string
  corpFriendsId?: string
  corpFriendsName?: string
  wxFriendsId?: string
  wxFriendsName?: string
}
