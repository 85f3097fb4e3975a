/** One customer to whom everything happened that a journey can tell of. */
import { accountIdOf, friendIdOf, phoneIdOf } from '../../wecom/seeds/friends.ts'
import type { User } from '../../company.ts'
import type { Row } from '../store.ts'
import { keepPlan } from '../../toDo/plans.ts'
import { sampleFiles } from '../../files/seeds.ts'
import type { Books } from './books.ts'

const change = (systemField: string, name: string, formType: string, from: unknown, to: unknown) => ({
  systemField,
  systemFieldName: name,
  defineFormSystemField: systemField,
  formType,
  content: typeof from === 'string' ? from : JSON.stringify(from),
  updateContent: typeof to === 'string' ? to : JSON.stringify(to),
})

export function showEveryEvent(
  { store, sellers, past, future, day, phone, write }: Books,
  customer: Row,
  contacts: Row[],
  by: User,
) {
  const { newId } = store.company
  const colleague = sellers.find(user => user !== by)!
  const contact = contacts[0]!
  const contactsName = store.nameOf(contact)
  const ofContact = { objectType: 'contacts', objectId: contact.id, objectName: contactsName }
  const deal = store.all('opportunity').find(({ columns }) => columns.customerId === customer.id)!
  const ofDeal = { objectType: 'opportunity', objectId: deal.id, objectName: store.nameOf(deal) }
  const stages = { content: '需求确认', updateContent: '方案报价' }
  const owners = (from: string, to: string) => [change('userId', '负责人', 'user', from, to)]
  const recording = sampleFiles.find(file => file.fileName.endsWith('.wav'))!
  const attachment = ({ id, fileName }: { id: string; fileName: string }, type: string) => ({
    id,
    fileName,
    fileSize: 48_230,
    type,
  })
  /** What the journey tells of a call is the record of the call itself: its transcription comes later. */
  const call = (member: string, clock: string, more: object = {}) => {
    const at = `${day(7)} ${clock}:00`
    const { id, columns } = write('call', by, {
      createTime: at,
      startDate: at,
      type: 2,
      caller: by.phone,
      callee: phone(),
      phoneNumber: phone(),
      userName: by.name,
      channel: 'zcytx',
      duration: 86,
      fileId: recording.id,
      isTrans: 0,
      isAiQuality: 1,
      crmEventVoList: [ofContact],
      ...more,
    })
    return { at, [member]: Object.assign(columns, { id }) }
  }
  const friendId = friendIdOf(contact.id)
  const friend = { associateId: friendId, associateName: contactsName }

  const visited = past(9)
  const plan = keepPlan(
    store,
    by,
    {
      title: '到厂确认产线布局',
      content: '<p>带上 <b>三号车间</b> 的图纸，确认输送段标高。</p>',
      startTime: `${visited.slice(0, 10)} 09:00:00`,
      endTime: `${visited.slice(0, 10)} 11:00:00`,
      playersList: [by.id],
      modularList: [{ modularType: 'customer', modularId: customer.id }],
      isComplete: 1,
      uploadFileList: [attachment(sampleFiles[0]!, '')],
      resultVoList: [
        {
          id: newId(),
          type: 1,
          creator: by.id,
          creatName: by.name,
          content: '<p>已确认，标高 850 mm。</p>',
          createTime: `${visited.slice(0, 10)} 11:05:00`,
          uploadFileList: [],
        },
      ],
    },
    past(10),
  )

  const events: [type: string, user: User, more: object][] = [
    ['imp', colleague, {}],
    ['assign', colleague, { content: owners('', by.name) }],
    ['abandon', colleague, { content: { reason: '长期无法联系' } }],
    ['draw', by, {}],
    ['attention', by, {}],
    ['bound_friends', by, { content: contactsName }],
    ['bound_wx_friends', by, { content: contactsName }],
    ['un_bound_wx_friends', by, { content: contactsName }],
    ['corp_message', by, friend],
    ['wx_message', by, { ...friend, associateId: phoneIdOf(friendId), wxId: accountIdOf(by.id) }],
    ['phone_follow', by, { ...ofContact, ...call('phoneCallVo', '09:20') }],
    [
      'phone_follow',
      by,
      { ...ofContact, ...call('phoneCallVo', '10:05', { type: 1, channel: '', duration: 0, fileId: '' }) },
    ],
    [
      'call_center_follow',
      by,
      { ...ofContact, ...call('callRecordApiVo', '15:40', { channel: 'dlyh', isTrans: 3 }) },
    ],
    [
      'sms_follow',
      by,
      {
        phoneSmsVo: {
          phoneNumber: phone(),
          type: 1,
          smsBody: '您好，样件已寄出，顺丰单号稍后发您，请注意查收。',
        },
      },
    ],
    ['create_schedule', by, { scheduleVo: plan.vo, at: plan.vo.createTime }],
    [
      'modify',
      by,
      {
        content: [
          change('grade', '客户等级', 'radio', 'B级', 'A级'),
          change('needs', '关注产品', 'checkbox', ['视觉检测'], ['视觉检测', '自动包装']),
          change('revenue', '年产值', 'amount', '', '86000000000'),
          change('frame', '框架协议期限', 'date_range', '', ['2026-01-01', '2027-12-31']),
          change('files', '资料附件', 'upload', '', [attachment(sampleFiles[1]!, '')]),
        ],
      },
    ],
    ['update_process', by, { ...ofDeal, content: stages }],
    ['losed', by, { ...ofDeal, content: { content: stages, reason: '客户预算冻结' } }],
    ['restart', by, { ...ofDeal, content: stages }],
    ['merge', by, { content: '合并了重复的客户资料' }],
    ['update_status', colleague, { updateStatus: 2 }],
    ['transfer', colleague, { content: owners(colleague.name, by.name) }],
    ['trade', by, {}],
    [
      'follow',
      by,
      {
        followVo: {
          content: '<p>总经理拍板了，按 <b>双线方案</b> 走，下周签合同。价格 &lt; 同行，交期是关键。</p>',
          contactsId: contact.id,
          contactsName,
          followTypeId: store.all('followType')[1]!.id,
          followTypeName: '上门拜访',
          nextContactTime: future(3),
          processName: '商务谈判',
          uploadFileVoList: [attachment(sampleFiles[1]!, 'quote'), attachment(sampleFiles[0]!, 'print')],
        },
      },
    ],
  ]
  events.forEach(([type, user, more], index) =>
    store.record(customer, type, user, { at: past((events.length - index) / 2), ...more }),
  )

  const last = store.events.at(-1)!
  Object.assign(customer.columns, { lastFollowTime: last.createTime, lastFollowUserId: by.id })
  last.likes.add(colleague.id)
  last.comments.push({
    id: newId(),
    creatorName: colleague.name,
    content: '<p>辛苦了，合同我来催法务。</p>',
    createTime: past(0),
  })
}
