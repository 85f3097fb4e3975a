import type { StagedRecord } from '@/components/crm/stages/useStageFlow'
import type { AdResource } from './dataSource'

/** A clue as its detail screen gets it. */
export interface ClueRecord extends StagedRecord {
  /** 0: in a pool; 1: with an owner. */
  isAssign?: number
  /** 1: the user may claim it, hand it out. */
  isCanDraw?: number
  isCanAssign?: number
  /** 1: it led to a deal. */
  isMake?: number
  userBranchName?: string
  creatorName?: string
  createTime?: string
  drawTime?: string
  abandonTime?: string
  poolId?: string
  poolName?: string
  lastFollowTime?: string
  lastFollowUserVo?: { name?: string } | null
  nextContactTime?: string
  /** How it came in. */
  source?: string
  receptionResourceDetailVo?: AdResource | null
  tagVoList?: { id: string; name: string }[] | null
  corpFriendsId?: string
  corpFriendsName?: string
  wxFriendsId?: string
  wxFriendsName?: string
  /** The customer that it became. */
  customerId?: string
}
