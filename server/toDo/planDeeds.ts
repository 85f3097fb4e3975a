/** What is done with a plan: ticked off, visited, told of and talked about. */
import dayjs from 'dayjs'
import { textOf, type Fields, type Routes, type StaffCall } from '../call.ts'
import { now } from '../crm/store.ts'
import { Refusal, Said } from '../reply.ts'
import { attached, note, planOf, type Plan, type Result } from './plans.ts'

/** Of those who take part. */
function sharedPlan(call: StaffCall): Plan {
  const plan = planOf(call)
  const { creator, playersList } = plan.vo
  if (![creator, ...playersList].includes(call.me.id)) throw new Refusal(500, '您没有参与该计划')
  return plan
}

function complete(call: StaffCall, plan: Plan) {
  if (plan.vo.isComplete) return
  plan.vo.isComplete = 1
  note(call, plan, { eventType: 'complete' })
}

function write(call: StaffCall, { vo }: Plan, type: Result['type'], content: Fields): void {
  const { me, company } = call
  vo.resultVoList.push({
    type,
    content: '',
    isComplete: 0,
    ...attached(call, content),
    id: company.newId(),
    creator: me.id,
    creatName: me.name,
    createTime: now(),
  } as Result)
}

function saveResult(call: StaffCall) {
  const plan = sharedPlan(call)
  write(call, plan, 1, call.fields)
  if (call.fields.isComplete) complete(call, plan)
  return new Said('提交成功')
}

function changeResult(call: StaffCall) {
  const { id, content, isComplete, fileIdList } = call.fields
  const plan = sharedPlan(call)
  const result = plan.vo.resultVoList.find(result => result.id === id)
  if (!result) throw new Refusal(500, '结果不存在或已被删除')
  Object.assign(result, attached(call, { content, fileIdList }), isComplete && { isComplete })
  if (isComplete) complete(call, plan)
  return new Said('修改成功')
}

const wordsOf = ({ scheduleResultBo }: Fields) => (scheduleResultBo ?? {}) as Fields

function signIn(call: StaffCall) {
  const plan = sharedPlan(call)
  if (plan.vo.signInTime) throw new Refusal(500, '该计划已签到')
  const { lat, lng, signInLoc } = call.fields
  Object.assign(plan.vo, { lat, lng, signInLoc, signInTime: now() })
  write(call, plan, 2, wordsOf(call.fields))
  return new Said('签到成功')
}

/** The visit is over, and the plan with it. */
function signOut(call: StaffCall) {
  const plan = sharedPlan(call)
  const { signInTime, signOutTime } = plan.vo
  if (!signInTime || signOutTime) throw new Refusal(500, signInTime ? '该计划已签退' : '请先签到')
  const { signOutLat, signOutLng, signOutLoc } = call.fields
  const outNumber = dayjs().diff(signInTime, 'second')
  Object.assign(plan.vo, { signOutLat, signOutLng, signOutLoc, signOutTime: now(), outNumber })
  write(call, plan, 3, wordsOf(call.fields))
  complete(call, plan)
  return new Said('签退成功')
}

/** Marks a plan for the user, or takes the mark back. */
const mark = (marks: 'likes' | 'collectors', eventType: string, isOn: boolean) => (call: StaffCall) => {
  const plan = planOf(call)
  if (plan[marks].has(call.me.id) === isOn) return
  if (isOn) plan[marks].add(call.me.id)
  else plan[marks].delete(call.me.id)
  note(call, plan, { eventType })
}

function reply(call: StaffCall) {
  const { content, replyId } = call.fields
  if (!textOf(content)) throw new Refusal(500, '请输入评论内容')
  note(call, planOf(call), { content, replyId: replyId || '0' })
  return new Said('评论成功')
}

export const planDeedRoutes: Routes = {
  'POST /system/schedule/complete': call => complete(call, sharedPlan(call)),
  'POST /system/schedule/incomplete': call => void (sharedPlan(call).vo.isComplete = 0),
  'POST /system/schedule/saveSummary': saveResult,
  'PUT /system/schedule/updateSummary': changeResult,
  'POST /system/schedule/listResult': call => planOf(call).vo.resultVoList,
  'POST /system/schedule/signIn': signIn,
  'POST /system/schedule/signOut': signOut,
  'POST /system/schedule/like/:id': mark('likes', 'like', true),
  'POST /system/schedule/unlike/:id': mark('likes', 'un_like', false),
  'POST /system/schedule/collect/:id': mark('collectors', 'collect', true),
  'POST /system/schedule/uncollect/:id': mark('collectors', 'un_collect', false),
  'POST /system/schedule/reply': reply,
  'GET /system/schedule/replyList': call => planOf(call).talk.toReversed(),
}
