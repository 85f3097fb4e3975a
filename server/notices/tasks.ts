/** What somebody is told who has a task of a flow to deal with. */
import type { Person } from '../company.ts'
import type { Process, Step } from '../flow/engine.ts'

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }
const escaped = (text: string) => text.replace(/[&<>]/g, letter => escapes[letter]!)

interface Told {
  title: string
  /** HTML. */
  content: string
  scene: string
  associateType: string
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

export function taskNotice(
  { id: procInsId, starter, subjectName }: Process,
  step: Step,
  urgedBy?: Person,
): Told {
  const { taskId, node } = step
  const { key: taskDefKey, name, category: taskCategory } = node
  const isApproval = taskCategory === 1
  const subject = `<b>${escaped(subjectName)}</b>`
  const wish = isApproval ? '等待您审批' : `等待您处理：${escaped(name)}`
  return {
    title: urgedBy ? '催办提醒' : isApproval ? '待审批提醒' : '待处理提醒',
    content: urgedBy
      ? `${escaped(urgedBy.name)}催您尽快处理 ${subject}。`
      : `${escaped(starter.name)}提交的 ${subject} ${wish}。`,
    scene: isApproval ? 'pendingApproval' : 'taskReminder',
    associateType: 'flowable',
    jsonStr: { procInsId, taskId, taskDefKey, taskCategory },
  }
}
