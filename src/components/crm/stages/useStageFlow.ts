/** The way of a clue or an opportunity through its stages. `StageFlow` draws it. */
import { computed, reactive, watch } from 'vue'
import { crmApi } from '@/api/crm'
import { bodyOf, type Envelope, type Reply } from '@/common/reply'
import type { DetailRecord, RecordDetail } from '@/mixins/records/recordDetail'
import { loadable, useLoaded } from '@/mixins/server/loaded'
import { storage } from '@/shell/storage'
import { showMessage, showRefusal } from '@/util/toasts'
import {
  flowStage,
  plainStage,
  type ProcessFlow,
  type ProcessStage,
  type ProcessTask,
  type Stage,
} from './stages'

export interface StagedRecord extends DetailRecord {
  processId?: string
  processName?: string
  /** The sales process; without one the record only has a stage. */
  processBoostId?: string
  /** Of a clue that was given up: the stage before that, and why. */
  validBeforeProcessId?: string
  validCauseName?: string
  userName?: string
}

interface Reason {
  id: string
  name: string
}

/** What the stages of each kind of record are called, and why they are left for good. */
const kinds = {
  clue: {
    label: '线索阶段',
    next: '推进至下一阶段',
    reasonType: 'valid_cause',
    reasonTitle: '无效原因',
    reasonMissing: '请选择无效原因！',
  },
  opportunity: {
    label: '商机阶段',
    next: '推进至下一个阶段',
    reasonType: 'cause',
    reasonTitle: '输单原因',
    reasonMissing: '请选择失单原因！',
  },
}

/** Follow-ups name one of these stages: they lie ready for the screen that writes them. */
function layReady(flows: ProcessFlow[], recordId: string) {
  storage.set('processBoostList', JSON.stringify(flows))
  storage.set('processBoostObject', recordId)
}

async function readStages<Row>(
  request: Promise<Reply<Row[]>>,
  read: (rows: Row[]) => Stage[],
): Promise<Envelope<Stage[]>> {
  const reply = await request
  const { data, ...body } = bodyOf(reply)
  if (body.code === 200) return { ...body, data: read(data ?? []) }
  // of the others their client has told
  if (reply.statusCode) showRefusal(body)
  return body
}

export function useStageFlow<Row extends StagedRecord>(
  detail: RecordDetail<Row>,
  objectType: keyof typeof kinds,
  /** A clue is won on a screen of its own. */
  convert?: (stage: Stage) => void,
) {
  const kind = kinds[objectType]
  const { id, start } = detail
  const isClue = objectType === 'clue'
  const record = computed((): StagedRecord | undefined => detail.record)

  const loaded = loadable(
    (): Promise<Envelope<Stage[]>> => {
      const { processBoostId, processId } = record.value ?? {}
      if (!processBoostId)
        return readStages(crmApi.getOpportunityProcessFormList<ProcessStage[]>(), rows =>
          rows.map(plainStage),
        )
      const flows = crmApi.getProcessFlowList<ProcessFlow[]>({ processBoostId, processId, objectId: id })
      return readStages(flows, rows => {
        layReady(rows, id)
        return rows.map(flowStage)
      })
    },
    { keeps: true },
  )

  const hasProcess = computed(() => Boolean(record.value?.processBoostId))
  const hasStages = computed(() => !isClue || hasProcess.value)
  watch(record, () => record.value && hasStages.value && loaded.load())

  const reasons = useLoaded(() => crmApi.getFollowType<Reason[]>({ type: kind.reasonType }))

  const stages = computed(() => loaded.data ?? [])
  const current = computed(() => stages.value.find(stage => isCurrent(stage)))
  const lost = computed(() => stages.value.find(({ isLost }) => isLost))
  const isEnded = computed(() => Boolean(current.value?.isLost || current.value?.isWon))

  /** As they are now; nothing when that could not be read. */
  const stagesNow = async (): Promise<Stage[] | undefined> =>
    // the record tells which stages there are
    (await detail.now()) && (await loaded.now())

  /** A task with what was filled in for it last. */
  const taskNow = async (taskId: string): Promise<ProcessTask | undefined> =>
    (await stagesNow())?.flatMap(stage => stage.tasks).find(task => task.id === taskId)

  const isCurrent = ({ processId }: Stage) => processId === record.value?.processId

  const closed = { showStages: false, showReasons: false, showRestart: false, reason: '', restartAt: '' }
  const sheets = reactive({ ...closed })

  /** Tells how it went, and shows the record as it is then. */
  async function change(send: () => Promise<Reply>, ask?: string, done?: string): Promise<void> {
    if (await start({ ask, send, done })) Object.assign(sheets, closed)
  }

  const DONE = '修改成功！'
  const question = ({ name }: Stage) => `确定将${kind.label}变更为\n${name}`
  const about = { objectId: id, objectType }

  const { updateThisFlow, chengeOpportunityProcess, completionTaskFlow } = crmApi
  const complete = ({ processBoostId, id: stageId }: Stage, reason: string, validCauseId?: string) =>
    completionTaskFlow({ processBoostId, id: stageId, ...about, reason, validCauseId })

  /** What a tap on a stage can lead to. */
  const moves = {
    enter(stage: Stage) {
      const send = () =>
        hasProcess.value
          ? updateThisFlow({ processFlowId: stage.id, ...about })
          : chengeOpportunityProcess({ id, processId: stage.id })
      void change(send, question(stage), DONE)
    },
    complete: (stage: Stage) => void change(() => complete(stage, ''), question(stage)),
    convert(stage: Stage) {
      sheets.showStages = false
      convert?.(stage)
    },
    askForReason: () => void Object.assign(sheets, { showStages: !isClue, showReasons: true }),
  }

  function moveTo(stage: Stage): keyof typeof moves | undefined {
    // whose record it is not, and once it has ended, a stage can only be changed as such
    const isPlain =
      !detail.isOwner || isCurrent(stage) || isEnded.value || (isClue && record.value?.status === 3)
    const isGivenUp = isClue && (stage.isLost || current.value?.isLost)
    if (isPlain) return isGivenUp ? undefined : 'enter'
    if (stage.isLost) return 'askForReason'
    if (!stage.isWon) return 'enter'
    if (convert) return 'convert'
    return hasProcess.value ? 'complete' : 'enter'
  }

  async function choose({ id }: Stage) {
    const stage = (await stagesNow())?.find(stage => stage.id === id)
    const move = stage && moveTo(stage)
    if (move) moves[move](stage)
  }

  async function advance() {
    if (!(await stagesNow()) || !current.value) return
    const processBoostId = record.value?.processBoostId
    const processFlowId = current.value.id
    void change(() => crmApi.toNextFlow({ processFlowId, ...about, processBoostId }), '', DONE)
  }

  function lose() {
    const stage = lost.value
    const reason = reasons.data?.find(item => item.id === sheets.reason)
    if (!reason) return showMessage(kind.reasonMissing)
    if (!stage) return
    const send = () =>
      hasProcess.value
        ? complete(stage, reason.name, isClue ? reason.id : undefined)
        : chengeOpportunityProcess({ id, processId: stage.id, reason: reason.name })
    void change(send, '', DONE)
  }

  function restart() {
    if (!sheets.restartAt) return showMessage('选择需要重新激活的阶段！')
    void change(() => crmApi.restartFlow({ processFlowId: sheets.restartAt, ...about }), '', DONE)
  }

  /** Without a process anybody may try; the server decides. */
  const canChange = computed(
    () => !isEnded.value && (!hasProcess.value || (detail.isOwner && Boolean(current.value))),
  )

  /** Of the stages: those that are known stand until others have come. */
  const state = computed(() => (loaded.data ? 'ready' : loaded.state))
  /** The tasks of the current one are still to come. */
  const isGrowing = computed(() => hasProcess.value && state.value === 'loading')

  return reactive({
    kind,
    objectType,
    sheets,
    reasons,
    hasStages,
    state,
    isGrowing,
    load: loaded.load,
    stages,
    taskNow,
    current,
    lost,
    isEnded,
    canChange,
    isCurrent,
    choose,
    advance,
    lose,
    restart,
  })
}

export type StageFlow = ReturnType<typeof useStageFlow>
