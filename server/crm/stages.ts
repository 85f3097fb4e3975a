/**
 * The way of clues and opportunities through their stages. With a sales process each of them has steps of its
 * own, one for every stage, with tasks; without one only the stage is kept.
 */
import type { Company } from '../company.ts'
import { textOf, type Routes, type StaffCall } from '../call.ts'
import { remember } from '../memory.ts'
import { Refusal, Said } from '../reply.ts'
import { findToChange } from './access.ts'
import { editRow } from './edits.ts'
import { stageTasks, type StageTask } from './seeds/vocabulary.ts'
import { now, type Row, type Store } from './store.ts'
import { detailList, readValues } from './values.ts'

/**
 * A copy of the template with an id and a state of its own, so that finishing it for one record
 * leaves the others open.
 */
interface Task extends StageTask {
  id: string
  isDone: boolean
}

/**
 * The id belongs to this record's step and comes back as processFlowId; the stage is the shared
 * process record, whose id is what goes into processId.
 */
interface Step {
  id: string
  stage: Row
  tasks: Task[]
}

/**
 * By record id. The ids in these steps are made up on first use, so the map must outlive a call: a
 * later request finds its step or task only by the id that list sent out.
 */
const stepsOf = remember((_: Company) => new Map<string, Step[]>())

/**
 * As numbers, so that 10 comes after 9 even if the column holds text.
 */
const sortOf = ({ columns }: Row) => Number(columns.sort)

/** In their order: the won stage and then the lost one stand last. */
export const stagesOf = (store: Store, objectType: string): Row[] =>
  store
    .all('process')
    .filter(({ columns }) => columns.type === objectType)
    .sort((a, b) => sortOf(a) - sortOf(b))

/**
 * Makes the steps when they are first asked for, even by a plain read, and returns the same list
 * from then on. A stage added later does not join a list that already exists.
 */
function steps({ company }: StaffCall, row: Row): Step[] {
  const known = stepsOf(company)
  const { newId, store } = company
  // The type of the record picks its stages. A stage without an entry in stageTasks, such as 赢单,
  // gets a step with no tasks.
  const own =
    known.get(row.id) ??
    stagesOf(store, row.table.type).map(stage => ({
      id: newId(),
      stage,
      tasks: (stageTasks[String(stage.columns.name)] ?? []).map(task => ({
        ...task,
        id: newId(),
        isDone: false,
      })),
    }))
  known.set(row.id, own)
  return own
}

const DONE = 7
const TO_DO = 5
const AHEAD = 8

/**
 * A task without fields passes an empty list to detailList, which then gives no fields; passing
 * undefined would give all that have a value.
 */
function shownTask({ company: { store } }: StaffCall, row: Row, step: Step, task: Task) {
  // With no stage set, or one that is gone, nothing counts as reached and open tasks are shown as
  // ahead.
  const current = store.rows.get(textOf(row.columns.processId))
  const isReached = current ? sortOf(step.stage) <= sortOf(current) : false
  // Being done outweighs the position. For an opportunity in 需求确认, sort 2, an open task of 初步接洽,
  // sort 1, gives 5, one of 方案报价, sort 3, gives 8, and a finished one gives 7 wherever it stands.
  const status = task.isDone ? DONE : isReached ? TO_DO : AHEAD
  return {
    id: task.id,
    name: task.name,
    executionType: task.fields ? 'modify' : 'create',
    processBoostId: row.columns.processBoostId,
    processTaskStatusVo: { status },
    saveButtonName: '保存',
    completeButtonName: '完成任务',
    defineFormDetailVoList: detailList(store, row, true, task.fields ?? []),
  }
}

function list(call: StaffCall) {
  const row = call.company.store.find(call.query.objectId)
  return steps(call, row).map(step => {
    const { id, columns } = step.stage
    return {
      id: step.id,
      processId: id,
      processName: columns.name,
      processBoostId: row.columns.processBoostId,
      sort: columns.sort,
      odds: columns.odds,
      isShowOdds: columns.odds === undefined ? 0 : 1,
      process: { isTrade: columns.isTrade, isLose: columns.isLose },
      processTaskVoList: step.tasks.map(task => shownTask(call, row, step, task)),
    }
  })
}

/** Puts a record into a stage, and tells its journey. */
export function enterStage(
  call: StaffCall,
  row: Row,
  stage: Row,
  { event = 'update_process', reason = '' } = {},
) {
  const { store } = call.company
  // Has to be read before the columns are overwritten: the journey entry and validBeforeProcessId
  // both need the old stage.
  const before = store.rows.get(textOf(row.columns.processId))
  const change = { content: before?.columns.name ?? '', updateContent: stage.columns.name }
  const isLost = stage.columns.isLose === 1
  // The last two columns are cleared on entering any stage that is not lost, so a record that is
  // taken up again does not keep its old reason.
  Object.assign(row.columns, {
    processId: stage.id,
    processSwitchTime: now(),
    updateTime: now(),
    validBeforeProcessId: isLost ? before?.id : undefined,
    validCauseName: isLost ? reason : undefined,
  })
  // A loss is told as its own type, whatever event was passed, and wraps the change one level
  // deeper to carry the reason.
  if (isLost) store.record(row, 'losed', call.me, { content: { content: change, reason } })
  else store.record(row, event, call.me, { content: change })
}

const isEnd = ({ columns }: Row) => columns.isTrade === 1 || columns.isLose === 1

function stepIn(call: StaffCall, stepId: unknown, objectId: unknown) {
  const row = findToChange(call, objectId)
  const own = steps(call, row)
  const index = own.findIndex(({ id }) => id === stepId)
  // Only the record's own steps are searched, so a step id of another record is refused even if it
  // stands for the same stage.
  if (index < 0) throw new Refusal(500, '该阶段不存在')
  return { row, step: own[index]!, next: own[index + 1] }
}

/**
 * Without an event, undefined reaches enterStage and its default, update_process, applies.
 */
function enterThis(call: StaffCall, event?: string) {
  const { row, step } = stepIn(call, call.query.processFlowId, call.query.objectId)
  enterStage(call, row, step.stage, { event })
}

function enterNext(call: StaffCall) {
  const { row, step, next } = stepIn(call, call.query.processFlowId, call.query.objectId)
  // The step sent must be the one the record is in. A second click on the same button sends the
  // old step and is refused instead of moving the record on twice.
  if (step.stage.id !== row.columns.processId) throw new Refusal(500, '阶段已变更，请刷新后重试')
  // Won and lost are never entered by merely going on: after 商务谈判 comes 赢单, an end stage, so the
  // user has to choose the result through complete.
  if (!next || isEnd(next.stage)) throw new Refusal(500, `已是最后一个阶段，请直接选择结果`)
  enterStage(call, row, next.stage)
}

/** Won, or lost for a reason. */
function complete(call: StaffCall) {
  const { row, step } = stepIn(call, call.fields.id, call.fields.objectId)
  // The reason is kept only if the stage is a lost one; enterStage drops it otherwise.
  enterStage(call, row, step.stage, { reason: textOf(call.fields.reason) })
  return new Said(step.stage.columns.isTrade === 1 ? '恭喜赢单！' : '修改成功！')
}

/** Done once a follow-up was written for it, or its fields were filled in. */
export function completeTask(call: StaffCall, row: Row, taskId: unknown): void {
  // Searches the tasks of all stages, so one ahead of the current stage can be finished too. An
  // unknown id changes nothing and raises no error.
  const task = steps(call, row)
    .flatMap(({ tasks }) => tasks)
    .find(({ id }) => id === taskId)
  if (task) task.isDone = true
}

function fillFields(call: StaffCall): Row {
  const { me, company, fields } = call
  const row = findToChange(call, fields.objectId)
  // Starting from the present values keeps the fields that the form did not send. In the route
  // that also completes the task this runs first, so if it throws, the task stays open.
  editRow(company.store, row, me, readValues(fields.detailList, row.values))
  return row
}

export const stageRoutes: Routes = {
  // the stages of opportunities that have no process of their own
  'GET /crm/process/formList': ({ company: { store }, query }) =>
    stagesOf(store, query.type || 'opportunity').map(({ id, columns }) => ({ ...columns, id })),
  'GET /crm/processFlow/list': list,
  'GET /crm/processFlow/updateThisFlow': call => enterThis(call),
  'GET /crm/processFlow/restartFlow': call => enterThis(call, 'restart'),
  'GET /crm/processFlow/nextFlow': enterNext,
  'PUT /crm/processFlow/completion': complete,
  'PUT /crm/opportunity/updateProcess': call => {
    const { store } = call.company
    const { id, processId, reason } = call.fields
    // Takes the id of the stage itself, not of a step, and so works without the record's steps
    // having been made.
    enterStage(call, findToChange(call, id), store.find(processId), { reason: textOf(reason) })
    return new Said('修改成功！')
  },
  'PUT /crm/processTask/updateObject': call => void fillFields(call),
  'PUT /crm/processTask/updateObjectAndComplete': call =>
    completeTask(call, fillFields(call), call.fields.processTaskId),
}
