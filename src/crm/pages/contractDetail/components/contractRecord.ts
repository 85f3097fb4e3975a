import type { Attachment } from '@/components/record/AttachmentRow.vue'
import type { DetailRecord } from '@/mixins/records/recordDetail'

/** A contract as its detail screen gets it. */
export interface ContractDetail extends DetailRecord {
  isCancelled?: number | boolean
  /** 2: the final version. */
  type?: number
  generateNum?: string
  agentId?: string
  agentName?: string
  customerId?: string
  customerName?: string
  opportunityId?: string
  opportunityName?: string
  quotationId?: string
  quotationName?: string
  contractProductVoList?: ContractProduct[] | null
  uploadFileList?: Attachment[] | null
  user?: { name?: string; branchList?: { name?: string }[] | null } | null
  creatorUser?: { name?: string } | null
  createTime?: string
}

export interface ContractProduct {
  productVo?: { typeId?: string } | null
  count?: number | string
  /** In thousandths. */
  totalPrice?: number | string | null
}

/** Nothing can be done with a contract before it is agreed on. */
export const isAgreed = (contract?: ContractDetail): boolean => contract?.status !== 1

export const takesMoney = (contract?: ContractDetail): boolean =>
  contract !== undefined && isAgreed(contract) && !contract.isCancelled && contract.isDeleted !== 1
