/** What the work phones recorded. */
import type { Row } from '../../crm/store.ts'
import { sampleFiles } from '../../files/seeds.ts'
import { ageOf, type Books } from '../../crm/seeds/books.ts'

const messages = [
  '您好，样件已寄出，请注意查收。',
  '王工，布局图发您邮箱了，麻烦确认一下输送线高度。',
  '收到，周四上午十点到厂，麻烦登记一下车牌。',
  '发票已开具，请查收电子版。',
  '好的，价格我再申请一下，下午给您回复。',
]

/**
 * All calls share this one file. The samples must include a .wav, since the id is read for each
 * connected call.
 */
const recording = sampleFiles.find(file => file.fileName.endsWith('.wav'))!

/** One call and now and then a message with each contact. */
export function writePhoneRecords(
  { store, random, write, since, phone }: Books,
  customer: Row,
  contacts: Row[],
) {
  // Whoever created the customer makes the calls, and must still be among the users.
  const owner = store.company.users.find(user => user.id === customer.columns.creator)!
  for (const contact of contacts) {
    const crmEventVoList = [customer, contact].map(row => ({
      objectType: row.table.type,
      objectId: row.id,
      objectName: store.nameOf(row),
    }))
    // Capped at the age of the customer, so that no call comes before it: at age 10, a draw of 25
    // becomes 10.
    const at = since(customer, Math.min(random.between(0, 40), ageOf(customer)))
    // Type 2 fills three of the six places, so about half of the calls get it.
    const type = random.pick([1, 2, 2, 2, 3, 5])
    // Types 3 and 5 last 0, and therefore get no recording, no transcript and status 0.
    const duration = type < 3 ? random.between(12, 900) : 0
    const common = { createTime: at, phoneNumber: phone(), crmEventVoList }
    write('call', owner, {
      ...common,
      type,
      duration,
      status: duration > 60 ? 1 : 0,
      startDate: at,
      fileId: duration ? recording.id : '',
      isTrans: duration && random.chance(0.3) ? 3 : 0,
      isAiQuality: 0,
      channel: random.pick(['', 'zcytx']),
    })
    // About every second contact also gets a message, with the time and number of the call.
    if (random.chance(0.5))
      write('sms', owner, { ...common, type: random.pick([1, 2]), date: at, smsBody: random.pick(messages) })
  }
}
