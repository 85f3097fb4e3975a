/** What is being dealt with a customer: opportunity, quotation, order, payments and invoice. */
import { textOf } from '../../call.ts'
import type { User } from '../../company.ts'
import { fieldOf } from '../forms.ts'
import { WAITING } from '../review.ts'
import type { Columns, Row } from '../store.ts'
import { ageOf, valuesFrom, writeFollow, type Books } from './books.ts'
import { companyAccounts } from './vocabulary.ts'
import { followNotes, projects } from './words.ts'

/** Lines of products, with what they come to in thousandths. */
function productLines({ store, random }: Books) {
  const products = store.all('product')
  const price = fieldOf(store.forms.product!, 'price')!.id
  // A random start and a stride of two, wrapped at the end of the list: with 5 products and a
  // start of 3 the lines take products 3, 0 and 2. With 1, 2 or 4 products three lines can repeat
  // one.
  const first = random.between(0, products.length - 1)
  const lines = Array.from({ length: random.between(1, 3) }, (_, index) => {
    const product = products[(first + index * 2) % products.length]!
    const unitPrice = Number(product.values[price])
    // Stored prices are in thousandths, so the limit is 20,000 yuan: cheaper goods sell by the
    // dozen, dearer ones singly or by twos and threes.
    const count = unitPrice < 20_000_000 ? random.between(6, 40) : random.between(1, 3)
    return {
      id: store.company.newId(),
      productId: product.id,
      unitPrice,
      count,
      totalPrice: unitPrice * count,
    }
  })
  // The total stays in thousandths. Entries given to write are in yuan, hence the divisions by
  // 1000 further down: 8 pieces at 12,500,000 make 100,000,000, entered as 100,000 yuan and stored
  // by valuesFrom as 100000000 again.
  return { lines, total: lines.reduce((sum, line) => sum + line.totalPrice, 0) }
}

const rival = {
  name: '苏州衡致智能装备',
  advantage: '本地有服务站，响应快。',
  disadvantage: '视觉算法外购，改型周期长。',
  strategy: '安排客户参观同行业产线，突出换型时间。',
}

/**
 * Writes the chain of one deal in the order in which its parts refer to each other: opportunity,
 * talk, rival, quotation with its lines, then perhaps a contract. The stage drawn at the start
 * decides how far it goes. The first contact is used without a check, so contacts must not be
 * empty.
 */
export function writeDeal(books: Books, customer: Row, contacts: Row[], by: User): void {
  const { store, random, write, past, since, day } = books
  const stages = store.all('process').filter(stage => stage.columns.type === 'opportunity')
  const { lines, total } = productLines(books)
  const project = random.pick(projects)
  const stage = random.pick(stages)
  // The factor of 0.7 leaves room for the earlier steps. For a customer 60 days old this is at
  // most 42; the opportunity then dates from 55 days ago, the quotation from 48 and the contract
  // from 42. Even 0.7 × 1.3 is below 1, so the opportunity does not reach back before the
  // customer.
  const daysAgo = random.between(0, Math.floor(ageOf(customer) * 0.7))
  const common = { customerId: customer.id, userId: by.id }
  const shortName = store.nameOf(customer).slice(2, 4)
  const opportunity = write(
    'opportunity',
    by,
    {
      ...common,
      createTime: past(Math.round(daysAgo * 1.3)),
      processId: stage.id,
      // some are sold without a process
      processBoostId: store.all('opportunity').length % 3 === 1 ? '' : store.all('processBoost')[0]!.id,
      contactsIdList: [contacts[0]!.id],
      opportunityProductList: lines,
    },
    {
      name: `${shortName}${project}项目`,
      money: total / 1000,
      odds: random.between(2, 9) * 10,
      dealDate: day(-random.between(5, 90)),
    },
  )
  // At most six days ago, yet not before the opportunity was made. A lost deal ends at this same
  // time.
  const talkTime = since(opportunity, Math.min(daysAgo, 6))
  writeFollow(store, opportunity, by, {
    at: talkTime,
    contact: contacts[0],
    type: store.all('followType')[1]!,
    note: followNotes[store.all('opportunity').length % followNotes.length]!,
  })
  // A deal drawn as won gets no rival; open and lost ones do, dated like the opportunity.
  if (!stage.columns.isTrade) {
    const { createTime } = opportunity.columns
    write('rival', by, { ...rival, opportunityId: opportunity.id, createTime })
  }
  const quotation = write(
    'quotation',
    by,
    { ...common, opportunityId: opportunity.id, createTime: past(Math.round(daysAgo * 1.15)) },
    { name: `${project}报价`, validUntil: day(-30), payment: '预付三成', quote_amount: total / 1000 },
  )
  // One row for each product line, converted to yuan. The tax is rounded while still in
  // thousandths, which keeps stray binary fractions out of the amount.
  for (const { productId, unitPrice, count, totalPrice } of lines)
    write(
      'quotationParticular',
      by,
      { ...common, quotationId: quotation.id, productId, createTime: past(Math.round(daysAgo * 1.15)) },
      {
        selling_price: unitPrice / 1000,
        discount: 100,
        price: unitPrice / 1000,
        quantity: count,
        money: totalPrice / 1000,
        taxMoney: Math.round(totalPrice * 1.13) / 1000,
      },
    )
  // A lost deal stops at its quotation and gets no contract.
  if (stage.columns.isLose) return end(books, opportunity, by, false, talkTime)
  // Of the deals still open about six in ten stop here as well; the rest go on to a contract.
  if (!stage.columns.isTrade && random.chance(0.6)) return
  const origin = { opportunityId: opportunity.id, quotationId: quotation.id }
  const contract = writeContract(
    books,
    customer,
    contacts,
    { ...common, contactsIdList: [contacts[0]!.id] },
    by,
    {
      origin,
      project,
      lines,
      total,
      daysAgo,
    },
  )
  // A contract that is still waiting leaves an open opportunity at its stage. With any other
  // status, or a stage that was won from the start, the deal is closed as won at the time the
  // contract was made.
  if (stage.columns.isTrade || contract.columns.status !== WAITING)
    end(books, opportunity, by, true, textOf(contract.columns.createTime))
}

/** With the last word on a deal nothing about it is expected any more. */
function end({ store }: Books, deal: Row, by: User, isWon: boolean, at: string) {
  const stages = store.all('process').filter(({ columns }) => columns.type === 'opportunity')
  // Stages are told by position: the list has to end with the last open stage, the won one and the
  // lost one, in this order. Adding a stage after these would shift all three.
  const before = stages.at(-3)!
  const stage = stages.at(isWon ? -2 : -1)!
  const change = { content: before.columns.name, updateContent: stage.columns.name }
  const loss = { validBeforeProcessId: before.id, validCauseName: '价格过高' }
  Object.assign(deal.columns, { processId: stage.id, processSwitchTime: at, ...(!isWon && loss) })
  // Merges by field id, so odds and dealDate are replaced and the other values stay. The first ten
  // characters of the time are its day.
  Object.assign(
    deal.values,
    valuesFrom(store.forms.opportunity, { odds: isWon ? 100 : 0, dealDate: at.slice(0, 10) }),
  )
  // A win records the change of stage directly; a loss nests the same change beside its reason.
  store.record(deal, isWon ? 'update_process' : 'losed', by, {
    at,
    content: isWon ? change : { content: change, reason: loss.validCauseName },
  })
}

function writeContract(
  { store, random, write, past, since, day, future }: Books,
  customer: Row,
  contacts: Row[],
  common: Columns,
  by: User,
  deal: { origin: Columns; project: string; lines: unknown[]; total: number; daysAgo: number },
): Row {
  const { origin, project, lines, total, daysAgo } = deal
  // The drawn status replaces the default of write, since columns are spread after it. The 2 is
  // listed twice and so comes up twice as often as the others.
  const contract = write(
    'contract',
    by,
    {
      ...common,
      ...origin,
      contractProductList: lines,
      createTime: past(daysAgo),
      status: random.pick([1, 2, 2, 4, 6]),
      isCancelled: 0,
    },
    {
      name: `${project}采购订单`,
      money: total / 1000,
      signDate: day(daysAgo),
      payment: '预付三成',
      period: [day(daysAgo), day(daysAgo - 60)],
    },
  )
  customer.columns.isMake = 1
  // Parts of 30, 60 and 10 percent. They go into columns, not entries, so they stay in thousandths
  // and are not divided: 100,000,000 gives 30,000,000, 60,000,000 and 10,000,000.
  const parts = [0.3, 0.6, 0.1].map(share => Math.round(total * share))
  parts.forEach((money, index) => {
    const isArrival = index === 0
    // The first part is paid already, no earlier than the contract; the others are due in 30 and
    // 60 days.
    const arrivalTime = isArrival ? since(contract, daysAgo) : future(index * 30)
    const payment = {
      ...common,
      contractId: contract.id,
      money,
      arrivalTime,
      createTime: past(daysAgo),
      companyInvoiceId: companyAccounts[0]!.id,
    }
    const plan = write('arrivalPlan', by, { ...payment, periodNum: index + 1, isBound: 1 })
    // Leaves just this round of forEach: later parts have a plan but no arrival.
    if (!isArrival) return
    const arrivalWay = random.pick(['wire', 'online', 'check'])
    plan.columns.arrivalWay = arrivalWay
    write('arrival', by, { ...payment, arrivalPlanId: plan.id, arrivalWay, isBound: 1, source: 'user' })
  })
  const customerName = store.nameOf(customer)
  // Four digits, the last eleven characters of the contract's id and three more make 18, different
  // for contracts whose ids differ in that tail.
  const payTaxesNumber = `9133${contract.id.slice(-11)}X8L`
  const [openingBank, openingAccount] = ['中国工商银行城东支行', '1202 0214 0990']
  const [openingAddress, phone] = ['工业园区兴业路 18 号', '0571-88260011']
  const recipient = {
    name: store.nameOf(contacts[0]!),
    phone: '13800571234',
    email: 'invoice@example.com',
    address: '工业园区兴业路 18 号 财务部',
  }
  const { createTime } = contract.columns
  write('invoice', by, {
    ...common,
    createTime,
    customerName,
    payTaxesNumber,
    openingBank: `${openingBank} ${openingAccount}`,
    openingAddress: `${openingAddress} ${phone}`,
  })
  write('invoiceRecipients', by, { ...common, createTime, ...recipient })
  // With 2 the invoice also gets a number and the day it was really made; with 1 both are left
  // out.
  const makeStatus = random.pick([1, 2])
  const makeTime = day(daysAgo)
  // Invoices the first part, the one that has been paid. The details are copied in, not linked to
  // the invoice row written above.
  write('makeInvoice', by, {
    ...common,
    contractId: contract.id,
    money: parts[0],
    type: 'special',
    invoiceType: 'electronic',
    makeItem: 'equipment',
    makeStatus,
    ...(makeStatus === 2 && { makeNum: contract.id.slice(-8), realityMakeTime: `${makeTime} 00:00:00` }),
    createTime: past(daysAgo),
    makeTime,
    invoice: {
      invoiceRise: customerName,
      payTaxesNumber,
      openingBank,
      openingAccount,
      openingAddress,
      phone,
    },
    invoiceRecipients: recipient,
  })
  return contract
}
