// @vitest-environment node
import { describe, expect, it } from 'vitest'
import { defineValidate } from '@/util/defineForm/validate'
import { getDefineFormContent } from '@/util/defineForm/values'
import { isEmail, isPhone } from '@/util/patterns'
import { createWorlds } from '../../world.ts'
import { fieldOf } from '../forms.ts'
import { moneyOf, total, under } from '../figures.ts'
import { WAITING } from '../review.ts'
import type { Row } from '../store.ts'

const companies = createWorlds()
  .of('')
  .companies.filter(({ status }) => status === 1)

describe.each(companies)('the books of $shortName', ({ store }) => {
  const told = (row: Row) => `${row.table.name} ${store.nameOf(row)}`
  const valueOf = (row: Row, name: string) => row.values[fieldOf(store.formOf(row)!, name)!.id]
  const timeOf = ({ columns }: Row) => String(columns.createTime)
  /** Those that are not as they should be. */
  const wrong = (table: string, isRight: (row: Row) => boolean) =>
    store
      .all(table)
      .filter(row => !isRight(row))
      .map(told)
  const orders = store.all('contract')

  it('hold nothing that is older than what it came from, nor was done before it was there', () => {
    const rows = [...store.rows.values()]
    const early = rows.filter(row => store.above(row).some(id => timeOf(store.find(id)) > timeOf(row)))
    expect(early.filter(({ table }) => table.name !== 'clue').map(told)).toEqual([])
    const events = store.events.filter(({ objectId, createTime }) => {
      const row = store.rows.get(objectId)
      return row && createTime < timeOf(row)
    })
    expect(events.map(({ type, objectName }) => `${type} ${objectName}`)).toEqual([])
  })

  it('say of each deal and customer what their orders say', () => {
    const agreed = orders.filter(({ columns }) => columns.status !== WAITING)
    expect(agreed.length).toBeGreaterThan(0)
    const deals = agreed.map(({ columns }) => store.find(columns.opportunityId))
    expect(deals.map(({ columns }) => store.find(columns.processId).columns.name)).toEqual(
      deals.map(() => '赢单'),
    )
    const buyers = orders.map(({ columns }) => store.find(columns.customerId))
    expect(buyers.filter(({ columns }) => columns.isMake !== 1).map(told)).toEqual([])
    expect(
      wrong('clue', ({ columns }) => (columns.status === 1) === (columns.lastFollowTime === undefined)),
    ).toEqual([])
  })

  it('could be saved as they are: each record has what its form asks for', () => {
    const complaints = [...store.rows.values()].map(row => {
      const entries = (store.formOf(row)?.fields ?? []).map(field => {
        const stored = row.values[field.id]
        const content = getDefineFormContent(stored ? { defineFormContent: stored } : undefined, field)
        return { defineFormContent: content, filedData: field }
      })
      return defineValidate(entries) && `${told(row)}: ${defineValidate(entries)}`
    })
    expect(complaints.filter(Boolean)).toEqual([])
    expect(
      wrong(
        'invoiceRecipients',
        ({ columns: { email, phone } }) => isEmail(`${email}`) && isPhone(`${phone}`),
      ),
    ).toEqual([])
    const reviewers = store.all('makeInvoice').map(({ columns }) => columns.flowTaskIn)
    expect(reviewers).toEqual(reviewers.map(() => ({ invoice_approve: expect.any(String) })))
  })

  it('add up', () => {
    const lines = (row: Row) =>
      store.all('quotationParticular').filter(line => line.columns.quotationId === row.id)
    expect(
      wrong('quotation', row => total(store, lines(row)) === Number(valueOf(row, 'quote_amount'))),
    ).toEqual([])
    const planned = orders.filter(({ id }) => under(store, 'arrivalPlan', id).length)
    expect(planned.map(({ id }) => total(store, under(store, 'arrivalPlan', id)))).toEqual(
      planned.map(order => moneyOf(store, order)),
    )
    expect(
      wrong('makeInvoice', ({ columns }) => (columns.makeStatus === 2) === Boolean(columns.makeNum)),
    ).toEqual([])
  })
})
