/** What somebody is told when others have done something that concerns them. */
import type { Person } from '../company.ts'
import { outcomes, type Process, type Step } from '../flow/engine.ts'

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }
/**
 * Replaces in a single pass, so the ampersand of a fresh entity is not escaped again: 'A<B'
 * becomes 'A&lt;B'. Quotes stay, as these texts stand between tags and not in attributes.
 */
const escaped = (text: string) => text.replace(/[&<>]/g, letter => escapes[letter]!)

/**
 * A notice before it has a receiver. `tell` adds the id, the time and the unread state for each
 * user.
 */
export interface Told {
  title: string
  /** HTML. */
  content: string
  scene: string
  associateType: string
  /**
   * Where `type` is given, `tell` uses it to leave out users who have no right to that kind of
   * record.
   */
  jsonStr: Record<string, unknown>
}

/** Somebody has planned with a colleague, or for one. */
export const toDoNotice = (
  scene: 'scheduleCreate' | 'workTasksCreate',
  by: Person,
  { id, title }: { id: string; title: string },
): Told => ({
  title: scene === 'scheduleCreate' ? '新的计划' : '新的任务',
  content: `${escaped(by.name)}给您安排了 <b>${escaped(title)}</b>。`,
  scene,
  associateType: 'system',
  jsonStr: { id },
})

/** Somebody is to know of a plan in which others take part. */
export const copyNotice = (by: Person, plan: { id: string; title: string }): Told => ({
  ...toDoNotice('scheduleCreate', by, plan),
  content: `${escaped(by.name)}将计划 <b>${escaped(plan.title)}</b> 抄送给您。`,
})

/**
 * Ends the sentence: a colon and the reason, or just a full stop if there is none. An empty reason
 * counts as none.
 */
const because = (reason = '') => (reason ? `：${escaped(reason)}` : '。')

/**
 * Serves both a task that has just opened and one still waiting when a user's first notices are
 * written. Names are escaped here, so callers hand over plain text.
 */
export function taskNotice(
  { id: procInsId, starter, subjectName, steps }: Process,
  step: Step,
  urgedBy?: Person,
): Told {
  const { taskId, node } = step
  const { key: taskDefKey, name, category: taskCategory } = node
  const isApproval = taskCategory === 1
  const subject = `<b>${escaped(subjectName())}</b>`
  const wish = isApproval ? '等待您审批' : `等待您处理：${escaped(name)}`
  // For the first step the index is -1, which gives undefined; the optional access below relies on
  // that.
  const before = steps[steps.indexOf(step) - 1]

  function content(): string {
    // Urging comes first, so a reminder about a step that was sent back names who urges and not
    // who refused.
    if (urgedBy) return `${escaped(urgedBy.name)}催您尽快处理 ${subject}。`
    // A step sent back tells the starter of the refusal and its reason. Other candidates of the
    // same notice read the same words, since the text is made once for all. Whoever sent it back
    // must be recorded in `by`.
    if (before?.outcome === outcomes.sentBack && step.candidates.includes(starter.id))
      return `${escaped(before.by!.name)}驳回了您提交的 ${subject}${because(before.comment)}`
    return `${escaped(starter.name)}提交的 ${subject} ${wish}。`
  }

  // Urging changes the title and the content but not the scene, which follows the category alone.
  // The first notices pick out approvals by 'pendingApproval', so both places have to use the same
  // word.
  return {
    title: urgedBy ? '催办提醒' : isApproval ? '待审批提醒' : '待处理提醒',
    content: content(),
    scene: isApproval ? 'pendingApproval' : 'taskReminder',
    associateType: 'flowable',
    jsonStr: { procInsId, taskId, taskDefKey, taskCategory },
  }
}

/** To whoever set a flow going: what has become of it. */
export function endNotice(
  { plan, subjectId: id, subjectName }: Process,
  turn: 'agreed' | 'refused',
  reason?: string,
): Told {
  // The record's kind goes into `jsonStr` as `type`, the key that `tell` checks against the rights
  // of the receiver.
  const { systemType, objectType: type } = plan
  const isTicket = systemType === 'ticket'
  const isRefused = turn === 'refused'
  const outcome = isRefused ? '未通过审批' : isTicket ? '已处理完成' : '已通过审批'
  // Only a refusal passes its reason on; a comment made when agreeing is dropped, and the sentence
  // ends with a full stop. A ticket that is agreed thus reads '已处理完成。' under the title '工单进展'.
  const why = because(isRefused ? reason : '')
  return {
    title: isTicket ? '工单进展' : '审批结果',
    content: `您提交的 <b>${escaped(subjectName())}</b> ${outcome}${why}`,
    scene: turn === 'agreed' ? 'complete' : 'reject',
    associateType: isTicket ? 'ticket' : 'crm',
    jsonStr: { id, type, systemType },
  }
}

/**
 * Carries no `type`, so `tell` learns no kind of record from it, unlike with a transfer.
 */
export const commentNotice = (by: Person, { id, objectName }: { id: string; objectName: string }): Told => ({
  title: '跟进评论',
  content: `${escaped(by.name)}评论了您对 <b>${escaped(objectName)}</b> 的跟进。`,
  scene: 'eventCommentReply',
  associateType: 'crm',
  jsonStr: { id },
})

/**
 * Names the kind of record, so that a receiver who may not open it is not told.
 */
export const transferNotice = (by: Person, record: { id: string; type: string; name: string }): Told => ({
  title: '转移提醒',
  content: `${escaped(by.name)}将 <b>${escaped(record.name)}</b> 转移给您，请及时跟进。`,
  scene: 'commonNotice',
  associateType: 'crm',
  jsonStr: { id: record.id, type: record.type },
})

/**
 * The name is expected unescaped; escaping it beforehand would show the entities to the reader.
 */
export const replyNotice = (by: Person, ticket: { id: string; name: string }): Told => ({
  title: '工单回复',
  content: `${escaped(by.name)}回复了工单 <b>${escaped(ticket.name)}</b>。`,
  scene: 'ticketReply',
  associateType: 'ticket',
  jsonStr: { id: ticket.id },
})
