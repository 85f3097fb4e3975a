/** What the roles of a company may do. A right is a menu, or a menu with an operation. */
const operations = (menu: string, names: string) => [menu, ...names.split(' ').map(name => `${menu}:${name}`)]

const customers = [
  'crm',
  'crm/customer',
  ...operations('crm/customer/customer', 'add update trans abandon deal del'),
  ...operations('crm/customer/customerPool', 'get trans'),
  ...operations('crm/customer/contacter', 'add update trans del'),
  ...operations('crm/customer/opportunity', 'add update del'),
  ...operations('crm/customer/quotation', 'add update del'),
  ...operations('crm/customer/quotationParticular', 'add update del'),
]

const clues = [
  'crm/clue',
  ...operations('crm/clue/clue', 'add update trans turn giveup merge del'),
  ...operations('crm/clue/pool', 'get assign update del'),
]

const channels = [
  'crm/channel',
  ...operations('crm/channel/agent', 'add update del'),
  ...operations('crm/channel/deputy', 'add edit del'),
]

const contracts = [
  ...operations('crm/contract', 'add update invalid del'),
  'crm/contract/template:add',
  ...operations('crm/rival/rival', 'add edit del'),
]

const finance = [
  ...operations('crm/finance', 'bind unbind'),
  ...operations('crm/finance/collection', 'add edit del'),
  ...operations('crm/finance/plan', 'add batchAdd edit collection del'),
  ...operations('crm/finance/invoice', 'add update invoicing del'),
  ...operations('crm/finance/invoiceInfo', 'add update delete'),
]

const contactRecords = [
  'crm/production',
  ...operations('crm/production/follow', 'add'),
  ...operations('crm/production/call', 'voiceToText'),
  'crm/production/sms',
]

const approvals = [...operations('crm/checkmenu', 'update reply del'), 'review', 'review/pending']

const toDo = [
  'schedule',
  'review/task',
  ...operations('review/schedule', 'add'),
  ...operations('review/workTasks', 'add'),
]

const tickets = ['ticket', ...operations('ticket/ticketList', 'add edit transfer urgent')]

const apps = [
  'corp',
  'corp/customerGroup',
  'corp/customerGroup/friendsList',
  'corp/customerGroup/groupOf',
  'phone',
  'phone/production/call',
  'phone/production/sms',
  'phone/wx/friend',
  'phone/wx/groupOf',
  'phone/orientation/realTimePosition',
  'knowledge',
]

/** They stand on the tab of apps. */
const study = [
  'app',
  'study',
  'study/curriculum',
  'study/studyManage/online',
  'study/studyManage/record',
  'study/exam/online',
  'study/exam/record',
]

const isDeletion = (right: string) => /:(del|delete|merge|assign)$/.test(right)

const sales = [
  ...customers,
  ...clues,
  ...contracts,
  ...finance,
  ...contactRecords,
  'crm/checkmenu:add',
  ...approvals,
  ...toDo,
]

export const rights = {
  everything: [...sales, ...channels, ...tickets, ...apps, ...study, 'study/exam/reviewPaper'],
  selling: [...sales, ...study].filter(right => !isDeletion(right)),
  service: ['crm', 'crm/customer/customer', ...tickets, ...approvals, ...toDo, 'knowledge'],
  advising: [...customers, ...contactRecords].filter(right => !isDeletion(right)),
  learning: study,
  nothing: [],
} satisfies Record<string, string[]>
