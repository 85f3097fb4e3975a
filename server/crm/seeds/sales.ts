/** Fills the books of a company: whom it sells to, what is being dealt, and how far it has got. */
import { textOf } from '../../call.ts'
import type { Person, User } from '../../company.ts'
import { fieldOf, type Form } from '../forms.ts'
import type { Row, Store } from '../store.ts'
import { boxKinds } from '../values.ts'
import { ageOf, daysSince, openBooks, writeFollow, type Books } from './books.ts'
import { writeDeal } from './deals.ts'
import { writeReviews } from './reviews.ts'
import { showEveryEvent } from './journey.ts'
import { friendTags } from '../../wecom/seeds/tags.ts'
import { writePlans } from '../../toDo/planSeeds.ts'
import { writeTickets } from '../../tickets/seeds/tickets.ts'
import { writePhoneRecords } from '../../phone/seeds/records.ts'
import { catalogue, vocabulary } from './vocabulary.ts'
import * as words from './words.ts'

function writeVocabulary({ store, write, day }: Books) {
  const clerk = store.company.users[0]!
  // older than all that it is used in
  const createTime = `${day(800)} 09:00:00`
  for (const [table, entries] of Object.entries(vocabulary))
    for (const entry of entries) write(table, clerk, { createTime, ...entry })
  const types: Record<string, string> = {}
  for (const [path, products] of Object.entries(catalogue)) {
    const [name = '', above = ''] = path.split('/').reverse()
    const type = write('productType', clerk, { createTime, name, parentId: types[above] ?? '0', sort: 1 })
    types[name] = type.id
    for (const [product, number, price, unit] of products)
      write(
        'product',
        clerk,
        { createTime, typeId: type.id, typeName: name, productTypeId: type.id },
        { name: product, number, price, unit },
      )
  }
}

const addressParts = ['country', 'province', 'city', 'district', 'address']

/** As a form has it. */
const addressOf = (
  { codes: [province, city, district], road }: (typeof words.locations)[number],
  door: number,
) => ({
  country: '100000',
  province,
  city,
  district,
  address: `${road} ${door} 号`,
})

/** Customers, by their numbers, whose first contact signs in to the portal. They have been served for long. */
const memberCustomers = [8, 34]

/** What the customer's form will say of it. */
function completionOf({ fields }: Form, { values }: Row): number {
  // only one of the sources asks for a note, and no sample customer has it
  const asked = fields.filter(
    ({ formType, systemField }) => !boxKinds.includes(formType) && systemField !== 'sourceNote',
  )
  return Math.round((asked.filter(({ id }) => values[id]).length / asked.length) * 100)
}

function writeCustomer(
  { store, random, sellers, write, past, future, day, phone, brand }: Books,
  number: number,
): Row {
  const industry = random.pick(Object.keys(words.trades))
  const { trade, detail } = random.pick(words.trades[industry]!)
  const location = random.pick(words.locations)
  const { city } = location
  const isPooled = number % 6 === 5
  const owner = sellers[number % 4 === 0 ? 0 : number % sellers.length]!
  const daysAgo = memberCustomers.includes(number) ? 160 : Math.round((number - 1) ** 1.45)
  const name = `${city}${brand(number)}${trade}有限公司`
  const grade = random.pick(['A级', 'B级', 'B级', 'C级'])
  const createTime = past(daysAgo)
  const abandonTime = isPooled ? past(Math.min(Math.floor(daysAgo / 2), 9)) : undefined
  // with some nothing was ever dealt
  const isMake = random.chance(0.35) && number % 4 !== 1 ? 1 : 0
  const nextContactTime = random.chance(0.5) ? future(random.between(0, 12)) : undefined
  const website = random.chance(0.4) ? `www.customer${number}.test` : ''
  const creditCode = `9133${String(random.between(0, 99_999_999_999)).padStart(11, '0')}X8L`
  const legalPersonName = random.pick(words.surnames) + random.pick(words.givenNames)
  const regCapital = `${random.between(2, 60) * 100} 万人民币`
  const foundedOn = day(random.between(1500, 7000))
  const customer = write(
    'customer',
    owner,
    {
      createTime,
      userId: isPooled ? '' : owner.id,
      isAssign: isPooled ? 0 : 1,
      abandonTime,
      isMake,
      isShareEdit: 1,
      nextContactTime: isPooled ? undefined : nextContactTime,
      entryMode: 'tyc',
      businessMsg: {
        name,
        type: 1,
        creditCode,
        legalPersonName,
        regCapital,
        base: city,
        estiblishTime: foundedOn,
      },
    },
    {
      name,
      type: random.pick(['终端客户', '终端客户', '系统集成商', '经销商']),
      grade,
      industry,
      subIndustry: detail,
      needs: [random.pick(['视觉检测', '输送分拣']), random.pick(['自动包装', '机器人工作站'])],
      source: random.pick(['展会', '老客户介绍', '官网咨询', '电话开发']),
      phone: phone(),
      ...addressOf(location, random.between(8, 960)),
      staffCount: random.between(4, 90) * 10,
      revenue: random.between(8, 900) * 1_000_000,
      // not everybody asks for it
      foundedOn: random.chance(0.8) ? foundedOn : '',
      share: random.between(5, 60),
      website,
    },
  )
  customer.columns.informationCompletion = completionOf(store.forms.customer!, customer)
  if (abandonTime)
    store.record(customer, 'abandon', owner, { at: abandonTime, content: { reason: '长期无法联系' } })
  return customer
}

function writeContacts(
  { store, random, write, phone, person }: Books,
  customer: Row,
  by: User,
  member?: Person,
): Row[] {
  return Array.from({ length: random.between(1, 3) }, (_, index) =>
    write(
      'contacts',
      by,
      {
        createTime: customer.columns.createTime,
        customerId: customer.id,
        userId: customer.columns.userId,
        isLegalPerson: index === 2 ? 1 : 0,
      },
      {
        name: person(),
        role: words.roles[index],
        mobile: phone(),
        phone: random.chance(0.5) ? `0571-8${random.between(1_000_000, 9_999_999)}` : '',
        privatePhone: random.chance(0.3) ? phone() : '',
        email: `purchase${random.between(10, 99)}@${store.company.domain.replace(/^\w+/, 'customer')}`,
        department: random.pick(['设备部', '采购部', '生产部', '总经办']),
        position: random.pick(words.titles),
        ...(index === 0 && member && { name: member.name, mobile: member.provenPhone }),
      },
    ),
  )
}

/** Some of what was said. */
function writeFollows({ store, random, since, future }: Books, customer: Row, contacts: Row[], by: User) {
  const types = store.all('followType').filter(type => type.columns.type === 'follow')
  const age = ageOf(customer)
  // nobody calls those who were given up
  const { abandonTime } = customer.columns
  const last = abandonTime ? Math.min(daysSince(abandonTime) + 2, age) : 0
  const share = age ? (age - last) / age : 0
  const times = Array.from({ length: random.between(1, 5) }, () =>
    since(customer, last + Math.round(random.between(0, age) * share)),
  )
  for (const at of times.sort())
    writeFollow(store, customer, by, {
      at,
      contact: random.pick(contacts),
      type: random.pick(types),
      note: random.pick(words.followNotes),
      nextContactTime: random.chance(0.4) ? future(random.between(1, 14)) : '',
    })
}

const advertised = ['feiyu', 'baidu', 'tengxun']

/** How a clue came in; advertising brings its own record along. */
function clueOrigin(number: number) {
  const source = ['pc', ...advertised, 'app', 'imp'][number % 6]!
  if (!advertised.includes(source)) return { source }
  const receptionResourceDetailVo = {
    advId: '179001',
    advName: '青屿视觉检测推广',
    planId: '4410087',
    planName: '食品行业秋季投放',
    unitId: '7718',
    unitName: '视觉检测-华东',
    appName: source === 'tengxun' ? 'WECHAT_CANVAS' : '信息流',
    keyword: '外观检测设备',
    clueType: 0,
    clueSource: 7,
    externalUrl: 'https://landing.customer.test/vision',
    midInfo: JSON.stringify({ titleId: '88120', videoId: '', imageId: '88127' }),
  }
  return { source, receptionResourceDetailVo }
}

/** What a clue has become: the first customer after it whom nobody else has found. */
const customerFrom = (store: Store, owner: User, after: string) =>
  store
    .all('customer')
    .find(
      ({ id, columns }) =>
        columns.creator === owner.id &&
        textOf(columns.createTime) > after &&
        !store.all('clue').some(clue => clue.columns.customerId === id),
    )

/** What the clue says of those with whom it has led to business. */
function entriesFrom(store: Store, customer: Row) {
  const contact = store.all('contacts').find(({ columns }) => columns.customerId === customer.id)!
  const valueOf = (row: Row, name: string) => row.values[fieldOf(store.formOf(row)!, name)!.id]
  const contactsName = valueOf(contact, 'name')
  return {
    name: `${store.nameOf(customer)} ${contactsName}`,
    contactsName,
    mobile: valueOf(contact, 'mobile'),
    ...Object.fromEntries(addressParts.map(part => [part, valueOf(customer, part)])),
  }
}

function writeClue({ store, random, sellers, write, past, phone, person, brand }: Books, number: number) {
  const pools = store.all('pool')
  const isPooled = number % 3 === 2
  const owner = sellers[number % 4 === 0 ? 0 : number % sellers.length]!
  const stages = store.all('process').filter(stage => stage.columns.type === 'clue')
  const location = random.pick(words.locations)
  const name = person()
  const daysAgo = Math.round((number - 1) ** 1.3)
  const [fresh, contacted, converted, invalid] = [stages[0]!, stages[1]!, stages[3]!, stages[4]!]
  const createTime = past(daysAgo + 2)
  const movedTime = past(daysAgo)
  const talkTime = random.chance(0.6) ? past(daysAgo) : movedTime
  // whoever takes a clue speaks with it then; whoever gives one up has spoken with it before
  const [earlier = '', later = ''] = [movedTime, talkTime].sort()
  const fate = random.pick([1, 1, 2, 2, 2, 3])
  const customer = fate === 3 && !isPooled ? customerFrom(store, owner, later) : undefined
  const status = customer || fate < 3 ? fate : 2
  const stage = random.pick(stages.slice(0, 3))
  const clue = write(
    'clue',
    owner,
    {
      createTime,
      userId: isPooled ? '' : owner.id,
      isAssign: isPooled ? 0 : 1,
      isCanDraw: isPooled ? 1 : 0,
      isCanAssign: isPooled ? 1 : 0,
      poolId: isPooled ? pools[Math.floor(number / 6) % pools.length]!.id : '',
      drawTime: isPooled ? undefined : earlier,
      abandonTime: isPooled ? later : undefined,
      status,
      isMake: customer ? 1 : 0,
      processId: (customer ? converted : status === 1 ? fresh : stage).id,
      processBoostId: number % 2 ? '' : store.all('processBoost')[2]!.id,
      tagIdList: number % 5 ? [] : [friendTags[0]!.tags[0]!.id],
      ...clueOrigin(number),
    },
    {
      name: `${location.city}${brand(number + 80)}${random.pick(['机械', '食品', '电子', '包装'])} ${name}`,
      contactsName: name,
      mobile: phone(),
      source: random.pick(['展会', '官网咨询', '电话开发']),
      needs: [random.pick(['视觉检测', '自动包装', '机器人工作站'])],
      budget: random.between(5, 80) * 10_000,
      demand: random.pick(words.demands),
      ...addressOf(location, number * 7 + 8),
      ...(customer && entriesFrom(store, customer)),
    },
  )
  if (status > 1)
    writeFollow(store, clue, owner, {
      at: isPooled ? earlier : later,
      type: store.all('followType')[0]!,
      note: clue.values[fieldOf(store.forms.clue!, 'demand')!.id]!,
    })
  if (customer) {
    clue.columns.customerId = customer.id
    store.record(clue, 'transform', owner, { at: textOf(customer.columns.createTime) })
  }
  // its owner gave it up
  else if (number === 4)
    Object.assign(clue.columns, {
      processId: invalid.id,
      validBeforeProcessId: contacted.id,
      validCauseName: '没有需求',
    })
}

function writeChannels({ random, sellers, write, past, phone, brand }: Books) {
  for (const table of ['agent', 'deputy']) {
    let parentId = '0'
    for (let number = 0; number < 8; number++) {
      const { city } = words.locations[number]!
      const row = write(
        table,
        sellers[number % sellers.length]!,
        // they were there before the customers that they brought
        { createTime: past(number * 17 + 450), parentId: number % 4 ? parentId : '0' },
        {
          name:
            table === 'agent'
              ? `${city}${brand(number + 140)}自动化设备商行`
              : `${random.pick(words.surnames)}${random.pick(words.givenNames)}（${city}）`,
          grade:
            table === 'agent'
              ? random.pick(['金牌', '银牌', '授权'])
              : random.pick(['城市合伙人', '行业合伙人']),
          phone: phone(),
        },
      )
      if (number % 4 === 0) parentId = row.id
    }
  }
}

/** Some customers came through an agent, some through a partner. */
function bindCustomers(store: Store) {
  const [agents, deputies] = [store.all('agent'), store.all('deputy')]
  for (const [index, { columns }] of store.all('customer').entries()) {
    if (index % 4 === 0) columns.agentId = agents[index % 3]!.id
    if (index % 4 === 2) columns.deputyId = deputies[index % 3]!.id
  }
}

/** Some owners have let a colleague see a customer. */
function shareCustomers({ store, sellers }: Books) {
  const owned = store.all('customer').filter(({ columns }) => columns.userId)
  const { newId } = store.company
  for (const [index, { id, columns }] of owned.entries()) {
    const colleague = sellers[1 + (index % (sellers.length - 1))]!
    if (index % 9 === 0 && colleague.id !== columns.userId)
      store.shares.push({
        id: newId(),
        customerId: id,
        objectType: 'customer',
        objectId: id,
        dataShareId: colleague.id,
      })
  }
}

/** Those without an order have bought before the books began. */
function tellFirstOrder(store: Store, customer: Row, by: User) {
  if (customer.columns.isMake !== 1) return
  const order = store.all('contract').find(({ columns }) => columns.customerId === customer.id)
  store.record(customer, 'trade', by, { at: textOf((order ?? customer).columns.createTime) })
}

/** `customers` tells how many there are; the other books grow with it. `members` are contacts of theirs. */
export function fillBooks(store: Store, customers: number, members: Person[]): Store {
  const books = openBooks(store)
  writeVocabulary(books)
  if (customers === 0) return store

  const { users } = store.company
  // the oldest first, so that ids and numbers grow with time
  for (let number = customers; number > 0; number--) {
    const customer = writeCustomer(books, number)
    const by = users.find(user => user.id === customer.columns.creator)!
    const contacts = writeContacts(books, customer, by, members[memberCustomers.indexOf(number)])
    writeFollows(books, customer, contacts, by)
    writePhoneRecords(books, customer, contacts)
    if (customer.columns.isAssign && number % 4 !== 1) writeDeal(books, customer, contacts, by)
    tellFirstOrder(store, customer, by)
    if (number % 7 === 0) store.followers.set(customer.id, new Set([users[0]!.id]))
    if (number === 8) showEveryEvent(books, customer, contacts, by)
  }
  for (let number = customers; number > 0; number--) writeClue(books, number)
  writeChannels(books)
  bindCustomers(store)
  shareCustomers(books)
  // taken over from the bank: nobody has told yet whose money it is
  books.write('arrival', users[0]!, {
    userId: users[0]!.id,
    createTime: books.past(2),
    arrivalTime: books.past(2),
    arrivalWay: 'wire',
    money: 86_000_000,
    isBound: 0,
    source: 'api',
    impCustomerName: '宁波甬江冷链有限公司',
  })
  writeReviews(books)
  writePlans(store)
  writeTickets(books, Math.round(customers / 2))
  return store
}
