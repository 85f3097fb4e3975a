import { formatTime_ } from '@/util/time'

/** What one colleague has handed in. */
export interface ExamRecord {
  id: string
  /** Of the exam. */
  name: string
  userName: string
  endTime?: string
  /** The time that was taken, and that there was, in the server's words. */
  userExamDuration: string
  examDuration: string
  /** A code of `examResults`. */
  status: number
  userFraction: number
  fraction: number
  passFraction: number
  /** Who has marked it. */
  correctUseName?: string
}

export const handedInAt = ({ endTime }: ExamRecord): string =>
  formatTime_(endTime, 'YYYY-MM-DD HH:mm', 'page') || '--'
