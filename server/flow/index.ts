/** Tasks of flows: whom they wait for, what can be done with them, and what happened so far. */
import type { Area } from '../admission.ts'
import { textOf, type Fields, type PersonCall, type StaffCall } from '../call.ts'
import type { Company, Person } from '../company.ts'
import { toPage } from '../paging.ts'
import { Said } from '../reply.ts'
import {
  askedNode,
  isDecidedBy,
  isOpen,
  isUrge,
  type Decision,
  type Flow,
  type Handlers,
  type Process,
  type Step,
} from './engine.ts'

/** What a node offers to whoever handles it. */
export function operationsOf({ plan, handlers, attendances, suspendedBy }: Process, step: Step, by: Person) {
  const { taskId, node } = step
  // Whoever is not a candidate gets no buttons, and a finished step has none for anybody.
  if (!isOpen(step) || !step.candidates.includes(by.id)) return []
  const at = plan.nodes.indexOf(node)
  // Only nodes after this one that have no handler yet. With nodes a, b, c and d, a step at b and
  // a handler known for c, only d is left to be asked for.
  const unhandled = plan.nodes.slice(at + 1).filter(({ key }) => !handlers[key])
  // An attendance without a signOutTime is still running. It counts for this user alone, so one
  // handler's signing in does not offer signing out to another.
  const isSignedIn = attendances.some(({ creator, signOutTime }) => creator === by.id && !signOutTime)
  // A suspended flow keeps nothing but up. Otherwise everything is offered, except signOut to
  // somebody who has not signed in. The mark stands in for the type in the id where a node sets
  // one, so that operations of the same type can have ids of their own.
  return node.operations
    .filter(({ type }) => (suspendedBy ? type === 'up' : type !== 'signOut' || isSignedIn))
    .map(({ type, label, mark = type }) => ({
      id: `${taskId}_${mark}`,
      type,
      label,
      ...(type === 'assign' && {
        taskInList: unhandled.map(askedNode),
      }),
    }))
}

/** A step as the timeline wants it. */
function shownStep({ users }: Company, { id: procInsId }: Process, step: Step) {
  // As long as nobody has decided, by is unset, and the names of the candidates are shown in its
  // place. The delegate fields are filled only when the step was handed to somebody else.
  const { taskId, node, by, outcome, comment = '', handedTo, createTime, finishTime } = step
  return {
    taskId,
    procInsId,
    taskDefKey: node.key,
    taskName: node.name,
    taskCategory: node.category,
    assigneeName: by?.name,
    branchName: step.branches.length ? step.branches : undefined,
    candidate: users
      .filter(({ id }) => !by && step.candidates.includes(id))
      .map(({ id, name, head }) => ({ id, name, outHead: head })),
    comment: isOpen(step)
      ? undefined
      : { type: outcome, comment, originalAssignee: handedTo && by?.name, delegateAssignee: handedTo },
    createTime,
    finishTime,
  }
}

/** Node by node, and after them the times that they were urged, newest first. */
export const historyOf = (company: Company, process: Process) =>
  [...process.steps.filter(step => !isUrge(step)), ...process.steps.filter(isUrge).reverse()].map(step =>
    shownStep(company, process, step),
  )

/**
 * A step does not know its process, so the two travel together through sorting, filtering and
 * paging.
 */
interface Task {
  process: Process
  step: Step
}

/** A task as a row of a list. */
function shownTask({ company, me, query }: StaffCall, { process, step }: Task) {
  // The subject name is asked for on each listing, so a record renamed on the way is listed under
  // its new name. A starter who is not among the company's users gets the label for customers as
  // department. Operations are worked out only when the query has isOperation as the string 1.
  const { plan, subjectName, starter, suspendedBy } = process
  const { systemType, objectType: type } = plan
  return {
    ...shownStep(company, process, step),
    procDefName: plan.name,
    processInstanceName: subjectName(),
    deployForm: { systemType, type },
    eventInfo: suspendedBy && isOpen(step) ? { type: 'up', creatorName: suspendedBy.name } : undefined,
    deptName: company.users.find(({ id }) => id === starter.id)?.branchName ?? '客户',
    startUserName: starter.name,
    operationList: query.isOperation === '1' ? operationsOf(process, step, me) : undefined,
  }
}

/**
 * Each company has its own flow in its store, so a process is only looked for within the company
 * of the caller.
 */
const flowIn = ({ company }: PersonCall): Flow => company.store.flow

/** The user's tasks of a category, the newest first. */
function tasks(
  call: StaffCall,
  category: unknown,
  isWanted: (step: Step) => boolean,
  time: 'createTime' | 'finishTime',
): Task[] {
  // Goes through the steps of every process, so one process can give several rows. A missing or
  // empty category counts as 1, and Number lets the "2" of a query match as well as the 2 of a
  // body. Times are compared as strings, and a step without one sorts to the end.
  return [...flowIn(call).processes.values()]
    .flatMap(process => process.steps.map(step => ({ process, step })))
    .filter(({ step }) => step.node.category === Number(category || 1) && isWanted(step))
    .sort((a, b) => ((a.step[time] ?? '') < (b.step[time] ?? '') ? 1 : -1))
}

/**
 * Both the count and the list of waiting tasks come from here, so they cannot drift apart.
 */
const waiting = (call: StaffCall, category: unknown) =>
  tasks(call, category, step => isOpen(step) && step.candidates.includes(call.me.id), 'createTime')

/**
 * Sorted by finish time, so that what the user did last comes first, however old the task is.
 */
const handled = (call: StaffCall, category: unknown) =>
  tasks(call, category, step => isDecidedBy(step, call.me.id), 'finishTime')

function page(call: StaffCall, list: typeof waiting) {
  const q = textOf(call.fields.q)
  // The search text is looked for in the name of the plan and that of the subject, joined
  // together; an empty one matches everything. Filtering comes before paging, so that the page is
  // cut from the matches and not from the whole list.
  const found = list(call, call.fields.taskCategory).filter(({ process }) =>
    (process.plan.name + process.subjectName()).includes(q),
  )
  const page = toPage(found, call)
  // Rows are built only now, for the tasks of this page alone.
  return { ...page, records: page.records.map(task => shownTask(call, task)) }
}

/**
 * The query wins over the body, which is used only when the query has no procInsId at all.
 */
const processIn = (call: PersonCall) => flowIn(call).find(call.query.procInsId ?? call.fields.procInsId)

/** A record that is filled in by whoever handles it. */
export const forTask = (fillIn: (call: StaffCall) => unknown) => (call: StaffCall) => {
  const flow = flowIn(call)
  // Comes before fillIn, so that a throw here leaves the record untouched. These calls name the
  // process processInstanceId, unlike those of the tasks, which say procInsId.
  flow.requireTask(flow.find(call.query.processInstanceId ?? call.fields.processInstanceId), call.me)
  return fillIn(call)
}

function flowRecord(call: StaffCall) {
  const process = processIn(call)
  const { systemType, objectType } = process.plan
  // There may be no open step, as in a flow that has ended; the history is still shown then, with
  // an empty list of operations.
  const step = flowIn(call).openStep(process)
  // what follows a task is a task of its own
  const isCurrent = step && step.taskId === call.query.taskId
  return {
    hisFlowList: historyOf(call.company, process),
    operationList: isCurrent ? operationsOf(process, step, call.me) : [],
    deployForm: { systemType, type: objectType },
    objectType,
    up: process.suspendedBy && { creatorName: process.suspendedBy.name },
  }
}

/** The buttons of a ticket, which take up a suspended flow again by one of their own. */
function operations(call: StaffCall) {
  const process = processIn(call)
  const step = flowIn(call).openStep(process)
  // The page may still show a task that has been dealt with since. It gets no buttons, even if the
  // user is also a candidate of the step that is open now.
  if (!step || step.taskId !== call.query.taskId) return []
  // Of a suspended flow operationsOf leaves only up, which is turned into cancelUp here. The rows
  // of the lists keep the type up.
  return operationsOf(process, step, call.me).map(operation =>
    process.suspendedBy ? { ...operation, type: 'cancelUp', label: '取消挂起' } : operation,
  )
}

/** Something that was done with a task. */
const act =
  (run: (flow: Flow, process: Process, decision: Decision, fields: Fields) => void) => (call: StaffCall) => {
    // The one who decides is taken from the call and never from the body. The other fields are
    // handed on as they came, and each route picks out what it needs.
    const { taskId, comment } = call.fields
    run(
      flowIn(call),
      processIn(call),
      { taskId: textOf(taskId), comment: textOf(comment), by: call.me },
      call.fields,
    )
    // Reached only when run has not thrown, so a refused action never reports success.
    return new Said('操作成功')
  }

function suspend(flow: Flow, process: Process, decision: Decision, isSuspended: boolean) {
  // The result is not used. The call stands first so that a throw keeps the flow from being
  // changed. It serves cancelUp too and therefore has to let a suspended flow through.
  flow.stepFor(process, decision)
  flow.suspend(process, decision.by, isSuspended, decision.comment)
}

/**
 * Does not go through act, as an urge is no decision on a task and needs no taskId. It takes any
 * PersonCall, not just one of the staff.
 */
export function urge(call: PersonCall) {
  flowIn(call).urge(processIn(call), call.me, textOf(call.fields.comment))
  return new Said('催办成功')
}

export const processTasks = (call: PersonCall) => historyOf(call.company, processIn(call))

/**
 * Routes that change a task go through act, which gathers the decision; the others read, apart
 * from reminder. The names of body fields, delegateAssginee among them, are what callers send and
 * cannot be respelled on one side only. returnList hands out node keys as id, and return takes one
 * of them back as targetKey. For rebut anything but the boolean true counts as no.
 */
export const flow: Area = {
  staff: {
    'GET /flowable/task/toDoNum': call => waiting(call, call.query.taskCategory).length,
    'POST /flowable/task/toDoList': call => page(call, waiting),
    'POST /flowable/task/finishedList': call => page(call, handled),
    'GET /flowable/task/flowRecord': flowRecord,
    'GET /flowable/task/processTaskList': processTasks,
    'GET /flowable/task/operation': operations,
    'POST /flowable/task/returnList': call =>
      flowIn(call)
        .passed(processIn(call))
        .map(({ key: id, name }) => ({ id, name })),
    'POST /flowable/task/signlist': call => processIn(call).attendances,
    'POST /flowable/task/complete': act((flow, process, decision, { values }) =>
      flow.agree(process, decision, values as Handlers),
    ),
    'POST /flowable/task/reject': act((flow, process, decision) => flow.refuse(process, decision)),
    'POST /flowable/task/return': act((flow, process, decision, { targetKey }) =>
      flow.giveBack(process, decision, textOf(targetKey)),
    ),
    'POST /flowable/task/rebut': act((flow, process, decision, { rejectSubmitGoBackThisTask }) =>
      flow.sendBack(process, decision, rejectSubmitGoBackThisTask === true),
    ),
    'POST /flowable/task/assignTask': act((flow, process, decision, { delegateAssginee }) =>
      flow.handOver(process, decision, textOf(delegateAssginee)),
    ),
    'POST /flowable/task/up': act((flow, process, decision) => suspend(flow, process, decision, true)),
    'POST /flowable/task/cancelUp': act((flow, process, decision) => suspend(flow, process, decision, false)),
    'POST /flowable/task/signIn': act((flow, process, decision, { clockInBo }) =>
      flow.signIn(process, decision, clockInBo as object),
    ),
    'POST /flowable/task/signOut': act((flow, process, decision, { clockInBo }) =>
      flow.signOut(process, decision, clockInBo as object),
    ),
    'POST /flowable/task/reminder': urge,
  },
}
