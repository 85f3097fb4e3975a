import type { StagedRecord } from '@/components/crm/stages/useStageFlow'

/** A product of the deal, at the price that was agreed on. */
export interface ProductLine {
  /** In thousandths. */
  unitPrice?: number | string | null
  count?: number | string
  productVo?: object | null
}

/** An opportunity as its detail screen gets it. */
export interface OpportunityDetail extends StagedRecord {
  customerId?: string
  customerName?: string
  processBoostName?: string
  userBranchName?: string
  creatorName?: string
  createTime?: string
  lastFollowTime?: string
  nextContactTime?: string
  crmOpportunityProductVoList?: ProductLine[] | null
}
