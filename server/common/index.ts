/** Services that forms and pickers share: records of any kind, phone calls, the business registry, formulas. */
import type { Area } from '../admission.ts'
import { textOf, type Fields, type StaffCall } from '../call.ts'
import { fieldOf } from '../crm/forms.ts'
import { listPage } from '../crm/lists.ts'
import { isWithin } from '../crm/related.ts'
import { tableOf } from '../crm/tables.ts'
import { calculate } from './formula.ts'
import { toPage } from '../paging.ts'
import { markOf } from '../random.ts'
import { friendsPage } from '../wecom/friends.ts'
import { Refusal, Said } from '../reply.ts'
import { brands, places, provinces } from './seeds.ts'

/** Somebody looks after each of them. */
const owned = ['customer', 'contacts', 'clue', 'opportunity', 'quotation', 'contract']
const modules = [...owned, 'agent', 'deputy']

/** Tickets and plans may be about anybody's records, other forms only about what the user's lists hold. */
const pickRecords = (isOpen: boolean) => (call: StaffCall) => {
  const modular = textOf(call.fields.modular)
  if (modular.endsWith('friends')) return friendsPage(call, modular === 'friends' ? 'corp' : 'wx')
  const isPool = modular === 'cluePool'
  const table = tableOf(isPool ? 'clue' : modular)
  if (!table) return toPage([], call)
  const { customerIdList, removeSonId, neId, ...filters } = call.fields
  const top = call.company.store.rows.get(textOf(removeSonId))
  return listPage(
    { ...call, fields: { ...filters, customerId: customerIdList } },
    table.name,
    isPool ? 'poolPage' : isOpen || !owned.includes(table.name) ? 'formPage' : 'page',
    ({ id }) => id !== neId && !(top && isWithin(call.company.store, top, id)),
  )
}

/** The number behind a masked one. */
function wholeNumber({ company: { store }, query }: StaffCall): string {
  const row = store.find(query.objectId)
  const numbers = (store.formOf(row)?.fields ?? [])
    .filter(
      field => field.formType === 'phone' && (!query.systemField || field.systemField === query.systemField),
    )
    .map(field => row.values[field.id] ?? '')
  const number = numbers.find(number => number.endsWith(query.phone?.slice(-4) ?? ''))
  if (!number) throw new Refusal(500, '未找到完整号码')
  return number
}

/** The registry answers with JSON text. */
function searchRegistry({ query: { word = '' } }: StaffCall): string {
  const isWhole = word.endsWith('公司')
  const names = isWhole ? [word] : places.map((place, index) => `${place}${word}${brands[index]}有限公司`)
  const items = names.map(name => {
    // however it is found, a company stays the same
    const mark = markOf(name)
    const number = String(mark).padStart(10, '0')
    const orgNumber = `MA${number.slice(-7)}`
    return {
      id: number,
      type: 1,
      name,
      creditCode: `91330100${orgNumber}X`,
      orgNumber,
      regNumber: `33010${number}`,
      legalPersonName: ['吴建华', '朱文静', '沈立新', '钱思远', '周明辉', '许海燕'][mark % 6],
      regCapital: `${((mark % 7) + 1) * 500} 万人民币`,
      base: provinces[places.findIndex(place => name.startsWith(place))] ?? '',
      estiblishTime: `${2008 + (mark % 12)}-05-16 00:00:00`,
    }
  })
  return JSON.stringify(
    word.length < 2 ? { reason: '无数据', result: { items: [] } } : { reason: 'ok', result: { items } },
  )
}

/** Works out formula fields in the order given; each may read those before it. */
function calculateFields({ company: { store }, fields }: StaffCall) {
  const type = textOf(fields.editObject)
  const form = store.forms[tableOf(type)?.type ?? type]
  const values = { ...(fields.masterDataMap as Fields) }
  const wanted = ((fields.formCalculateField as Fields)?.[type] ?? []) as { field: string }[]
  const results = wanted.map(({ field }) => {
    const definition = form && fieldOf(form, field)
    if (definition) values[field] = calculate(form, definition, values)
    return [field, values[field]]
  })
  return { [type]: Object.fromEntries(results) }
}

/** How people sign in at a place. */
const signInRules = () => ({ isLocScope: 1, isLocPhoto: 0 })

const called = () => new Said('呼叫已发起，请留意来电')

export const common: Area = {
  staff: {
    'GET /system/common/modular': () => [
      ...modules.map(value => ({ value, name: tableOf(value)!.label })),
      { value: 'cluePool', name: tableOf('pool')!.label },
    ],
    'POST /system/common/modular/dataList': pickRecords(true),
    'POST /crm/common/modular/dataList': pickRecords(false),
    'POST /ticket/common/modular/dataList': pickRecords(true),
    'POST /system/user/page': call => {
      const q = textOf(call.fields.q)
      return toPage(
        call.company.users.filter(user => (user.name + user.nameLower).includes(q)),
        call,
      )
    },
    'GET /system/common/call': called,
    'GET /system/common/callByMasked': called,
    'GET /system/common/getPhoneByMasked': wholeNumber,
    'GET /crm/tyc/search': searchRegistry,
    'POST /system/common/formula/batchCalculate': calculateFields,
    'GET /app/call/config/myUser/list': ({ me }) =>
      ['zcytx', 'dlyh'].map((channel, index) => ({ id: String(BigInt(me.id) + BigInt(index + 1)), channel })),
    'GET /system/company/scheduleDetail': signInRules,
    'GET /system/workTime/isInWorkTime': () => true,
  },
  members: { 'GET /system/member/company/scheduleDetail': signInRules },
}
