/** What somebody is told who has a task of a flow to deal with. */
import type { Person } from '../company.ts'
import type { Process, Step } from '../flow/engine.ts'

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }
const escaped = (text: string) => text.replace(/[&<>]/g, letter => escapes[letter]!)

export function taskNotice({ id: procInsId, starter, subjectName }: Process, step: Step, urgedBy?: Person) {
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
