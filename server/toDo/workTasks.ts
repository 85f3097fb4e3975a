/** Tasks that colleagues give each other. */
import dayjs from 'dayjs'
import { textOf, type Fields, type Routes, type StaffCall } from '../call.ts'
import type { Company, User } from '../company.ts'
import { now } from '../crm/store.ts'
import { remember } from '../memory.ts'
import { tell } from '../notices/index.ts'
import { toDoNotice } from '../notices/tasks.ts'
import { passes, toPage } from '../paging.ts'
import { Refusal, Said } from '../reply.ts'
import { usersInScope } from '../staff/index.ts'
import { taskSeeds } from './seeds.ts'

/**
 * Keeps the tasks of each company in one array, which starts out with seeded ones, and serves
 * lists, changes and a count of open tasks from it. Every task, seeded or sent by a form, is built
 * by newTask. The list routes differ only in their Choice, the rule for which tasks the caller
 * gets; list adds the search, the filters, the order and the paging. Only the handler of a task
 * can finish or reopen it.
 */
interface WorkTask extends Fields {
  id: string
  title: string
  content: string
  /** Who does it. */
  userId: string
  creator: string
  attentionList: { userId: string; userName: string; head: string }[]
  isComplete: number
  createTime: string
}

/**
 * Defaults come first, then the fields, then what the fields may not override: id, author and
 * followers. Without a userId the author is the handler.
 */
function newTask({ newId, users }: Company, by: User, { userAttentions = [], ...fields }: Fields): WorkTask {
  // Followers arrive as ids and are looked up among the staff, so unknown ids drop out, repeated
  // ones count once and the order is that of the staff.
  const followers = userAttentions as string[]
  return {
    title: '',
    content: '',
    userId: by.id,
    isComplete: 0,
    isOutWorker: 0,
    uploadFileList: [],
    createTime: now(),
    ...fields,
    id: newId(),
    creator: by.id,
    createName: by.name,
    head: by.head,
    attentionList: users
      .filter(({ id }) => followers.includes(id))
      .map(({ id: userId, name: userName, head }) => ({ userId, userName, head })),
  }
}

/** The same every week: some are done, some are late. */
const tasksOf = remember((company: Company): WorkTask[] => {
  const { users, store } = company
  const userAt = (index: number) => users[index % users.length]!
  const customers = store.all('customer').filter(({ columns }) => columns.isAssign)
  return taskSeeds.flatMap(
    ({ title, content, type, priority, by, to, followers = [], isOut, about }, index) =>
      [0, 1, 2].map(week => {
        // With no customers at all the index becomes NaN, the lookup gives undefined and the task
        // simply has no link.
        const customer = about && customers[index % customers.length]
        // The seed at 3 is dated 3, 10 and 17 days back.
        const day = dayjs().subtract(week * 7 + (index % 5), 'day')
        // Only week 0 is left open. The deadline is three days after the day of writing, so the
        // open task of the seed at 4, written four days ago, was due yesterday.
        return newTask(company, userAt(by), {
          title,
          content: `<p>${content}</p>`,
          typeId: type,
          priority: String(priority),
          userId: userAt(to).id,
          userName: userAt(to).name,
          userAttentions: followers.map(follower => userAt(follower).id),
          isOutWorker: isOut ? 1 : 0,
          isComplete: week ? 1 : 0,
          createTime: day.format('YYYY-MM-DD 08:40:00'),
          deadlineTime: day.add(3, 'day').format('YYYY-MM-DD 18:00:00'),
          ...(customer && {
            module: 'customer',
            moduleId: customer.id,
            moduleDataName: store.nameOf(customer),
          }),
        })
      }),
  )
})

/**
 * Takes the call first and the task second, so work that depends only on the caller is done once
 * for a list.
 */
type Choice = (call: StaffCall) => (task: WorkTask) => boolean

const follows = ({ attentionList }: WorkTask, id: string) => attentionList.some(({ userId }) => userId === id)

const mine: Choice =
  ({ me }) =>
  task =>
    task.userId === me.id

/**
 * Besides what the caller's scope covers by handler or author, tasks that the caller follows are
 * seen too.
 */
const all: Choice = call => {
  const seen = usersInScope(call)
  return task => seen.has(task.userId) || seen.has(task.creator) || follows(task, call.me.id)
}

/** The newest first. */
const list = (choice: Choice) => (call: StaffCall) => {
  const { q, deadlineTimeStart, deadlineTimeEnd, complete, priority, typeId } = call.fields
  const filters = {
    isComplete: complete,
    priority,
    typeId,
    deadlineBeginTime: deadlineTimeStart,
    deadlineEndTime: deadlineTimeEnd,
  }
  // The filters make new arrays, so sorting leaves the kept one in its order. The search runs over
  // the content with its paragraph tags.
  return toPage(
    tasksOf(call.company)
      .filter(choice(call))
      .filter(task => (task.title + task.content).includes(textOf(q)) && passes(task, filters))
      .sort((a, b) => (a.createTime < b.createTime ? 1 : -1)),
    call,
  )
}

/**
 * Returns the kept object itself, which is how finish can change a task by setting a field.
 */
function find({ company, path }: StaffCall): WorkTask {
  const task = tasksOf(company).find(({ id }) => id === path.id)
  if (!task) throw new Refusal(500, '任务不存在或已被删除')
  return task
}

function add({ company, me, fields }: StaffCall) {
  const task = newTask(company, me, fields)
  tasksOf(company).push(task)
  // Nobody is told of a task given to oneself, which includes a form that names no handler.
  if (task.userId !== me.id) tell(company, [task.userId], toDoNotice('workTasksCreate', me, task))
  return new Said('新增成功', task.id)
}

const finish = (isComplete: 0 | 1) => (call: StaffCall) => {
  const task = find(call)
  // The author has no say here unless the author is the handler as well.
  if (task.userId !== call.me.id) throw new Refusal(500, '只有处理人可以完成任务')
  task.isComplete = isComplete
  return new Said(isComplete ? '任务已完成' : '任务已重新打开')
}

export const workTaskRoutes: Routes = {
  'GET /system/workTasks/myUnFinishCount': call =>
    tasksOf(call.company).filter(task => mine(call)(task) && !task.isComplete).length,
  'POST /system/workTasks/myPage': list(mine),
  'POST /system/workTasks/page': list(all),
  'POST /system/workTasks/attentionPage': list(
    ({ me }) =>
      task =>
        follows(task, me.id),
  ),
  'POST /system/workTasks/createPage': list(
    ({ me }) =>
      task =>
        task.creator === me.id,
  ),
  'POST /system/workTasks/myAllocationPage': list(
    ({ me }) =>
      task =>
        task.creator === me.id && task.userId !== me.id,
  ),
  'POST /system/workTasks': add,
  'GET /system/workTasks/complete/:id': finish(1),
  'GET /system/workTasks/cancelComplete/:id': finish(0),
  'GET /system/workTasks/:id': find,
}
