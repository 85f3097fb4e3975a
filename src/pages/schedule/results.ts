/** What was written about a plan. */
import type { UploadFileRef } from '@/mixins/forms/uploads'

export interface PlanResult {
  id: string
  /** 2: on signing in, 3: on signing out; others are results. */
  type?: number
  /** Rich text. */
  content?: string
  creator?: string
  creatName?: string
  createTime?: string
  uploadFileList?: UploadFileRef[]
  /** 1: the plan was done with it. */
  isComplete?: number
  replyId?: string | number | null
}

/** Under this key the plan's screen hands over the result that is to be changed. */
export const RESULT_IN_HAND = 'resultsData'
