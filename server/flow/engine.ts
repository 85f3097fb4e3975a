/**
 * Flows lead a record from node to node, each in somebody's hands, and remember what was decided. They know
 * nothing of the record itself: whoever starts one is told of its end.
 */
import dayjs from 'dayjs'
import type { Company, Person, User } from '../company.ts'
import { Refusal } from '../reply.ts'

/** The outcomes that a history tells of. */
export const outcomes = {
  ended: -1,
  created: 0,
  agreed: 1,
  returned: 2,
  refused: 3,
  transferred: 5,
  skipped: 7,
  suspended: 8,
  resumed: 9,
  restarted: 11,
  sentBack: 12,
  submittedAgain: 13,
  urged: 16,
} as const

type Outcome = (typeof outcomes)[keyof typeof outcomes]

/** Something that can be done at a node. */
export interface NodeOperation {
  /** "agree", "refuse", "rebut", "reject", "transfer", "assign", "edit", "up", "signIn" or "signOut". */
  type: string
  label: string
  /** Tells two of one type apart. */
  mark?: string
}

export interface FlowNode {
  key: string
  name: string
  /** Label of the field in which its handlers are chosen. */
  taskName?: string
  /** It goes to one user, to any of several, or to whoever of some departments is first. */
  selectValue: 'ASSIGNEE' | 'USERS' | 'DEPT'
  /** 1: an approval, 2: work to be done. */
  category: 1 | 2
  operations: NodeOperation[]
}

/** A node whose handlers are to be chosen, as forms ask for it. Its own id is nobody's. */
export const askedNode = ({ key, name, taskName, selectValue }: FlowNode) => ({
  id: `node_${key}`,
  taskKey: key,
  name,
  taskName,
  selectValue,
  dataSource: '',
})

/** The ids of users or, for a node of departments, of those; one or several. */
export type Handlers = Record<string, string | string[] | undefined>

export interface FlowPlan {
  name: string
  systemType: 'crm' | 'ticket'
  /** The kind of record that it is about. */
  objectType: string
  nodes: FlowNode[]
}

/** One step of a history: a node that is open or done, or a remark between nodes. */
export interface Step {
  taskId: string
  node: FlowNode
  /** Who may handle it. */
  candidates: string[]
  branches: string[]
  createTime: string
  finishTime?: string
  by?: Person
  /** Missing while the node is open. */
  outcome?: Outcome
  comment?: string
  handedTo?: string
}

/** Where somebody was while at work on a node. */
export interface Attendance {
  creator: string
  creatorName: string
  /** The node. */
  remark: string
  [detail: string]: unknown
}

/** What a record is told of its flow. */
export type Turn = 'agreed' | 'refused' | 'sentBack' | 'submittedAgain'

export interface Process {
  id: string
  plan: FlowPlan
  subjectId: string
  /** It may be renamed on its way. */
  subjectName: () => string
  starter: Person
  handlers: Handlers
  steps: Step[]
  attendances: Attendance[]
  suspendedBy?: Person
  /** The node to which the record comes back once its starter has mended it. */
  comesBackTo?: FlowNode
  /** Given the step that brought the turn. */
  settle: (turn: Turn, step: Step) => void
}

export interface Start extends Pick<Process, 'plan' | 'subjectId' | 'subjectName' | 'starter' | 'settle'> {
  handlers?: Handlers
  at?: string
}

export interface Decision {
  taskId: string
  by: User
  comment?: string
  at?: string
}

/** Where a record waits to be mended by whoever sent it in. */
const mending: FlowNode = {
  key: 'start',
  name: '发起人修改',
  selectValue: 'ASSIGNEE',
  category: 2,
  operations: [
    { type: 'agree', label: '重新提交' },
    { type: 'edit', label: '填写' },
  ],
}

const opening: FlowNode = { ...mending, key: 'open', name: '发起' }
const closing: FlowNode = { ...mending, key: 'close', name: '结束' }

const now = () => dayjs().format('YYYY-MM-DD HH:mm:ss')

const decisions: (Outcome | undefined)[] = [
  outcomes.agreed,
  outcomes.returned,
  outcomes.refused,
  outcomes.transferred,
  outcomes.sentBack,
  outcomes.submittedAgain,
]

/** Whether somebody has handled the node, not merely remarked on it. */
export const isDecidedBy = ({ by, outcome }: Step, userId: string): boolean =>
  by?.id === userId && decisions.includes(outcome)

export const isOpen = ({ outcome }: Step): boolean => outcome === undefined
export const isUrge = ({ outcome }: Step): boolean => outcome === outcomes.urged

export type Flow = ReturnType<typeof createFlow>

/** Passes on what those who take part in a flow should hear of. */
interface Listener {
  /** The node has come into somebody's hands, or is urged. */
  waits: (process: Process, step: Step, urgedBy?: Person) => void
  /** The step has brought the flow to its end. */
  ends: (process: Process, turn: 'agreed' | 'refused', step: Step) => void
}

export function createFlow(company: Company) {
  let listener: Listener | undefined
  const processes = new Map<string, Process>()

  const isOfStaff = ({ id }: Person) => company.users.some(user => user.id === id)

  /** Departments stand for their members. */
  function candidatesOf({ selectValue }: FlowNode, ids: string[]) {
    if (selectValue !== 'DEPT') return { candidates: ids, branches: [] }
    return {
      candidates: company.users.filter(({ branchId }) => ids.includes(branchId)).map(({ id }) => id),
      branches: company.branches.filter(({ id }) => ids.includes(id)).map(({ name }) => name),
    }
  }

  /** Closes the open node without a decision, as when its ticket is closed. */
  function leave(process: Process, at: string): void {
    const step = openStep(process)
    if (step) Object.assign(step, { outcome: outcomes.skipped, finishTime: at })
    process.suspendedBy = undefined
  }

  function write(process: Process, step: Omit<Step, 'taskId' | 'candidates' | 'branches'>): void {
    const open = openStep(process)
    const remark = { taskId: open?.taskId ?? company.newId(), candidates: [], branches: [], ...step }
    process.steps.splice(open ? process.steps.indexOf(open) : process.steps.length, 0, remark)
  }

  function enter(process: Process, node: FlowNode, at: string, handlers = process.handlers[node.key]): void {
    const people = candidatesOf(node, [handlers ?? []].flat())
    const step: Step = { taskId: company.newId(), node, ...people, createTime: at }
    process.steps.push(step)
    if (people.candidates.length) return listener?.waits(process, step)
    goOn(process, Object.assign(step, { outcome: outcomes.skipped, finishTime: at }))
  }

  /** To the next node or, after the last, to the end. */
  function goOn(process: Process, step: Step): void {
    const { nodes } = process.plan
    const next = nodes[nodes.indexOf(step.node) + 1]
    if (next) enter(process, next, step.finishTime!)
    else end(process, 'agreed', step)
  }

  function end(process: Process, turn: 'agreed' | 'refused', step: Step): void {
    const at = step.finishTime!
    write(process, { node: closing, outcome: outcomes.ended, createTime: at, finishTime: at })
    process.settle(turn, step)
    listener?.ends(process, turn, step)
  }

  const openStep = ({ steps }: Process): Step | undefined => steps.find(isOpen)

  function find(id: unknown): Process {
    const process = processes.get(String(id))
    if (!process) throw new Refusal(500, '流程不存在或已被删除')
    return process
  }

  /** The open step that somebody wants to act on, if it is theirs. */
  function stepFor(process: Process, { taskId, by }: Pick<Decision, 'taskId' | 'by'>): Step {
    const step = openStep(process)
    if (!step || step.taskId !== taskId) throw new Refusal(500, '该任务已被处理，请刷新后查看')
    if (!step.candidates.includes(by.id)) throw new Refusal(500, '该任务由他人处理，您无法操作')
    return step
  }

  /** Whoever fills in a record for a task still has it in hand. */
  function requireTask(process: Process, by: Person): void {
    if (!openStep(process)?.candidates.includes(by.id)) throw new Refusal(500, '该任务已被处理，请刷新后查看')
  }

  function decide(process: Process, decision: Decision, outcome: Outcome, more: Partial<Step> = {}): Step {
    const step = stepFor(process, decision)
    if (process.suspendedBy) throw new Refusal(500, '流程已挂起，请先取消挂起')
    const { by, comment, at: finishTime = now() } = decision
    return Object.assign(step, { outcome, by, comment, finishTime, ...more })
  }

  return {
    processes,
    listen: (heard: Listener) => void (listener = heard),
    find,
    openStep,
    stepFor,
    requireTask,

    start({ handlers = {}, at = now(), ...start }: Start): Process {
      const process: Process = { ...start, id: company.newId(), handlers, steps: [], attendances: [] }
      processes.set(process.id, process)
      write(process, {
        node: opening,
        outcome: outcomes.created,
        by: start.starter,
        createTime: at,
        finishTime: at,
      })
      enter(process, process.plan.nodes[0]!, at)
      return process
    },

    /** Of a record that is deleted. */
    forget(subjectId: string): void {
      for (const process of processes.values())
        if (process.subjectId === subjectId) processes.delete(process.id)
    },

    agree(process: Process, decision: Decision, handlers: Handlers = {}): void {
      const isMended = openStep(process)?.node === mending
      const step = decide(process, decision, isMended ? outcomes.submittedAgain : outcomes.agreed)
      Object.assign(process.handlers, handlers)
      if (!isMended) return goOn(process, step)
      process.settle('submittedAgain', step)
      enter(process, process.comesBackTo ?? process.plan.nodes[0]!, step.finishTime!)
    },

    refuse(process: Process, decision: Decision): void {
      end(process, 'refused', decide(process, decision, outcomes.refused))
    },

    /** The nodes that the record has passed, and can be returned to. */
    passed(process: Process) {
      const { nodes } = process.plan
      const at = nodes.findIndex(node => node === openStep(process)?.node)
      return nodes.slice(0, Math.max(at, 0))
    },

    giveBack(process: Process, decision: Decision, key: string): void {
      const target = process.plan.nodes.find(node => node.key === key)
      if (!target) throw new Refusal(500, '请选择退回节点')
      const { finishTime } = decide(process, decision, outcomes.returned)
      enter(process, target, finishTime!)
    },

    /** To whoever sent it in, or to the first node, when a customer did. */
    sendBack(process: Process, decision: Decision, comesBackHere: boolean): void {
      const step = decide(process, decision, outcomes.sentBack)
      process.comesBackTo = comesBackHere ? step.node : undefined
      process.settle('sentBack', step)
      if (isOfStaff(process.starter)) enter(process, mending, step.finishTime!, process.starter.id)
      else enter(process, process.plan.nodes[0]!, step.finishTime!)
    },

    /** Whoever handles the node may hand it over, and so may whoever is `inCharge` of all. */
    handOver(process: Process, decision: Decision, userId: string, inCharge = false): void {
      const user = company.users.find(({ id }) => id === userId)
      if (!user) throw new Refusal(500, '请选择转办人')
      const open = openStep(process)
      if (inCharge && open) open.candidates = [...new Set([...open.candidates, decision.by.id])]
      const step = decide(process, decision, outcomes.transferred, { handedTo: user.name })
      const next: Step = {
        taskId: company.newId(),
        node: step.node,
        candidates: [user.id],
        branches: [],
        createTime: step.finishTime!,
      }
      process.steps.push(next)
      listener?.waits(process, next)
    },

    /** Takes a task out of the hands of all others who might handle it. */
    claim(process: Process, decision: Decision): void {
      stepFor(process, decision).candidates = [decision.by.id]
    },

    /** Ends a flow before its last node. */
    close(process: Process, at = now()): void {
      leave(process, at)
      write(process, { node: closing, outcome: outcomes.ended, createTime: at, finishTime: at })
    },

    restart(process: Process, by: Person, handlers: Handlers, at = now()): void {
      leave(process, at)
      Object.assign(process.handlers, handlers)
      write(process, { node: opening, outcome: outcomes.restarted, by, createTime: at, finishTime: at })
      enter(process, process.plan.nodes[0]!, at)
    },

    suspend(process: Process, by: Person, isSuspended: boolean, comment = '', at = now()): void {
      const node = openStep(process)?.node
      if (!node) throw new Refusal(500, '流程已结束')
      process.suspendedBy = isSuspended ? by : undefined
      const outcome = isSuspended ? outcomes.suspended : outcomes.resumed
      write(process, { node, by, comment, outcome, createTime: at, finishTime: at })
    },

    urge(process: Process, by: Person, comment: string): void {
      const step = openStep(process)
      if (!step) throw new Refusal(500, '该节点已处理，无需催办')
      const at = now()
      write(process, {
        node: step.node,
        by,
        comment,
        outcome: outcomes.urged,
        createTime: at,
        finishTime: at,
      })
      listener?.waits(process, step, by)
    },

    signIn(process: Process, { taskId, by }: Decision, details: object): void {
      const { node } = stepFor(process, { taskId, by })
      const { id: creator, name: creatorName } = by
      process.attendances.push({ ...details, creator, creatorName, remark: node.name, signInTime: now() })
    },

    signOut(process: Process, { by }: Decision, details: object): void {
      const attendance = process.attendances.findLast(
        ({ creator, signOutTime }) => creator === by.id && !signOutTime,
      )
      if (!attendance) throw new Refusal(500, '您还没有签到')
      Object.assign(attendance, details, { signOutTime: now() })
    },
  }
}
