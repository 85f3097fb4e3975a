/** Calls and text messages of the work phones. */
import type { Area } from '../admission.ts'
import { textOf, type StaffCall } from '../call.ts'
import { shown } from '../crm/view.ts'
import { passes, toPage } from '../paging.ts'
import { positionRoutes } from './positions.ts'
import { Refusal } from '../reply.ts'
import { aiFindings } from './seeds/aiFindings.ts'
import { sentences } from './seeds/sentences.ts'
import { usersInScope } from '../staff/index.ts'

/**
 * Filters and sorts the whole table, newest first, before a page is cut, so that the total counts
 * each match.
 */
function records(call: StaffCall, table: 'call' | 'sms') {
  // These four are kept from `passes`, which looks for a column of the same name and an equal
  // value. `startDuration` is a bound and no column, and a part of a phone number is enough here.
  const { phoneNumber, isConnect, startDuration, endDuration, ...filters } = call.fields
  const users = usersInScope(call)
  const rows = call.company.store
    .all(table)
    .filter(({ columns }) => {
      // A message has no duration, which makes this NaN. Each comparison with NaN is false, so a
      // bound on the duration leaves out all messages, and asking for connected ones does too.
      const duration = Number(columns.duration)
      return (
        users.has(textOf(columns.userId)) &&
        textOf(columns.phoneNumber).includes(textOf(phoneNumber)) &&
        (!textOf(isConnect) || duration > 0 === (textOf(isConnect) === '1')) &&
        (!textOf(startDuration) || duration >= Number(startDuration)) &&
        (!textOf(endDuration) || duration <= Number(endDuration)) &&
        passes(columns, filters)
      )
    })
    .sort((a, b) => (textOf(a.columns.createTime) < textOf(b.columns.createTime) ? 1 : -1))
  // Only the rows of the requested page are prepared for display.
  const page = toPage(rows, call)
  return { ...page, records: page.records.map(row => shown(call, row)) }
}

/**
 * With 2, the first two reads still report state 2, and the third reports 3.
 */
const READS_UNTIL_DONE = 2

/** A recording that is being turned into text is done when its state has been read a few times. */
function readCall(call: StaffCall) {
  const row = call.company.store.find(call.path.id)
  const { columns } = row
  if (columns.isTrans === 2) {
    // The count is kept on the stored row, so it carries on from one request to the next. It is
    // raised before the row is shown, so the read that completes the work already reports it done.
    columns.reads = Number(columns.reads ?? 0) + 1
    if (Number(columns.reads) > READS_UNTIL_DONE) columns.isTrans = 3
  }
  return shown(call, row)
}

function transcribe({ company, query }: StaffCall) {
  const { columns } = company.store.find(query.id)
  // Only a finished recording is refused. Asking again while one is in progress sets the same
  // state and leaves the count of reads alone.
  if (columns.isTrans === 3) throw new Refusal(12105, '该录音已转换')
  // Nothing else happens here: it is reading the call that moves it on to 3.
  columns.isTrans = 2
}

/**
 * Calls come wrapped in `page`, messages do not. A transcript is the same for each recording, and
 * its `content` is JSON in a text, which the receiver has to parse once more.
 */
export const phone: Area = {
  staff: {
    'POST /phone/call/page': call => ({ page: records(call, 'call') }),
    'POST /phone/call/allPage': call => ({ page: records(call, 'call') }),
    'POST /phone/sms/page': call => records(call, 'sms'),
    'POST /phone/sms/allPage': call => records(call, 'sms'),
    'GET /phone/call/trans': transcribe,
    'GET /phone/call/transResult': () => ({ content: JSON.stringify({ Sentences: sentences }) }),
    'GET /app/aiQualityResult/findByObjectIdAndObjectType': () => aiFindings,
    'POST /phone/call/updateRemark': ({ company, fields }) =>
      void (company.store.find(fields.id).columns.remark = fields.remark),
    'GET /phone/call/:id': readCall,
    ...positionRoutes,
    'GET /phone/sms/:id': call => shown(call, call.company.store.find(call.path.id)),
  },
}
