/*
 * Holds `toPayload` to its choice of kind, scene and record for a notice. The table goes through
 * the rules and their precedence, and the last test covers absent scenes and records.
 */
import { expect, it } from 'vitest'
import { toPayload, type Notice } from './notices'

// A row without a fourth entry expects its own scene back. The row without a scene must spell out
// the empty text.
it.each<[scene: string | undefined, associateType: string, type: string, passedOn?: string]>([
  ['ticketReply', 'ticket', 'ticket'],
  ['pendingApproval', 'crm', 'pending'],
  // the category outweighs the later rules
  ['customerTransfer', 'flowable', 'pending'],
  ['commonNotice', 'crm', 'customer'],
  ['approvalFollowPrompt', 'crm', 'invoice'],
  ['scheduleComplete', 'system', 'schedule'],
  ['customerFollow', 'crm', 'follow'],
  ['customerNextFollow', 'crm', 'customerNextFollow'],
  ['cluePoolCreate', 'crm', 'cluePoolCreate'],
  ['taskReminder', 'flowable', 'pending', 'processor'],
  ['taskReminder', 'crm', 'follow', 'processor'],
  [undefined, 'system', '', ''],
])('a notice of %s in %s is about a %s', (scene, associateType, type, passedOn = scene) => {
  // As text, the category also shows that `toPayload` converts it before comparing.
  const jsonStr = { id: '7', taskCategory: '2' }
  const notice: Notice = { id: '1', isRead: 0, scene, associateType, jsonStr }
  // `toEqual` passes over the undefined `allotUserId`.
  expect(toPayload(notice)).toEqual({ type, scene: passedOn, data: jsonStr })
})

it('reminds of other tasks without a scene, and bears a notice without a record', () => {
  expect(toPayload({ id: '1', isRead: 0, scene: 'taskReminder', jsonStr: null })).toEqual({
    type: 'follow',
    scene: '',
    data: {},
  })
})
