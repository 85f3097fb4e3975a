/** The stages that a clue or an opportunity goes through, as the server tells them. */
import type { DefineFormContentVo, DefineFormVo } from '@/util/defineForm/model'

export interface ProcessTask {
  id: string
  name?: string
  /** "create": done by writing a follow-up; "modify": done by filling in fields. */
  executionType: 'create' | 'modify'
  processBoostId?: string
  processTaskStatusVo?: { status?: number } | null
  defineFormDetailVoList?: (DefineFormContentVo & { defineFormVo?: DefineFormVo | null })[] | null
  saveButtonName?: string
  completeButtonName?: string
}

interface Ends {
  isLose?: number
  isTrade?: number
}

interface Odds {
  /** 1: the odds are shown. */
  isShowOdds?: number
  /** Per cent. */
  odds?: number | string
}

/** A stage as such. */
export interface ProcessStage extends Ends, Odds {
  id: string
  name?: string
  sort: number
}

/** A record's own step in its sales process. */
export interface ProcessFlow extends Odds {
  id: string
  processId: string
  processName?: string
  processBoostId?: string
  sort: number
  process?: Ends | null
  processTaskVoList?: ProcessTask[] | null
}

export interface Stage {
  /** What a change names: the step, or the stage where there are no steps. */
  id: string
  processId: string
  processBoostId?: string
  name: string
  sort: number
  /** Empty where they are not shown. */
  odds: string
  isLost: boolean
  isWon: boolean
  tasks: ProcessTask[]
}

const oddsOf = ({ isShowOdds, odds = '' }: Odds) => (isShowOdds === 1 && odds !== '' ? `${odds}%` : '')

export const plainStage = (stage: ProcessStage): Stage => ({
  id: stage.id,
  processId: stage.id,
  name: stage.name ?? '',
  sort: stage.sort,
  odds: oddsOf(stage),
  isLost: stage.isLose === 1,
  isWon: stage.isTrade === 1,
  tasks: [],
})

export const flowStage = (flow: ProcessFlow): Stage => ({
  id: flow.id,
  processId: flow.processId,
  processBoostId: flow.processBoostId,
  name: flow.processName ?? '',
  sort: flow.sort,
  odds: oddsOf(flow),
  isLost: flow.process?.isLose === 1,
  isWon: flow.process?.isTrade === 1,
  tasks: flow.processTaskVoList ?? [],
})

const DONE = 7

const taskStates: Partial<Record<number, { text: string; color: string }>> = {
  5: { text: '待处理', color: '#a86f00' },
  6: { text: '待领取', color: '#16abf1' },
  7: { text: '已完成', color: '#34b74b' },
  8: { text: '未开始', color: '#ffb71d' },
}

/** A task that nobody has begun has no status at all. */
export const taskState = ({ processTaskStatusVo: holder }: ProcessTask) => taskStates[holder?.status ?? 8]

export const isDone = ({ processTaskStatusVo: holder }: ProcessTask): boolean => holder?.status === DONE

/** Whoever owns the record works on its tasks; a follow-up once written is done for good. */
export const canEdit = (task: ProcessTask, isOwner: boolean): boolean =>
  isOwner && Boolean(task.processTaskStatusVo) && (task.executionType === 'modify' || !isDone(task))

/** What was filled in can be read by everybody, once it is complete. */
export const canUnfold = (task: ProcessTask, isOwner: boolean): boolean =>
  task.executionType === 'modify' && Boolean(task.processTaskStatusVo) && (isDone(task) || isOwner)
