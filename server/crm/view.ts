/** A record as it is sent: with the names of all that it refers to. */
import type { PersonCall } from '../call.ts'
import { friendTags } from '../wecom/seeds/tags.ts'
import { mayChange } from './access.ts'
import { figuresOf } from './figures.ts'
import { shareStatus } from './shares.ts'
import type { Row, Store } from './store.ts'
import { references } from './tables.ts'
import { detailList, sentValue } from './values.ts'

/**
 * Turns stored rows into the objects that are sent: shown builds the common shape, and
 * productLines and linesUnder call it again for the rows they gather. shownWhole adds what detail
 * screens want, picking extras by table name. People are sought among users first, then among
 * members, who get an empty branch list; an id found in neither gives undefined, which callers
 * have to bear.
 */
function person({ company }: Store, id: unknown) {
  const user = company.users.find(user => user.id === id)
  if (user) return { id: user.id, name: user.name, head: user.head, branchList: [{ name: user.branchName }] }
  const member = company.members.find(member => member.id === id)
  return member && { id: member.id, name: member.name, head: member.head, branchList: [] }
}

/** 1: followed by me, 2: by somebody else. */
function attention({ followers }: Store, row: Row, me: string): number {
  const users = followers.get(row.id)
  // My own following outweighs that of others: a row followed by me and two colleagues gives 1, by
  // the colleagues alone 2, and by nobody 0.
  return users?.has(me) ? 1 : users?.size ? 2 : 0
}

export function shown(call: PersonCall, row: Row, withFields = true) {
  const { store } = call.company
  const { columns, table } = row
  // Each reference found adds two keys. The last two letters of the column make way for Name, so
  // ownerId would give ownerName, while the Vo key comes from the target. A reference without a
  // row adds neither.
  const names = Object.entries(references).flatMap(([column, target]) => {
    const other = store.rows.get(String(columns[column] ?? ''))
    return other
      ? [
          [`${column.slice(0, -2)}Name`, store.nameOf(other)],
          [`${target}Vo`, { id: other.id, name: store.nameOf(other) }],
        ]
      : []
  })
  const form = store.formOf(row)
  const owner = person(store, columns.userId)
  const creator = person(store, columns.creator)
  const parent = store.rows.get(String(columns.parentId ?? ''))
  // Later keys win, so the order matters: the row's own columns replace looked-up names and the
  // computed name, while figures, the id and the keys below replace columns.
  return {
    ...Object.fromEntries(names),
    name: store.nameOf(row),
    ...columns,
    ...figuresOf(store, row),
    id: row.id,
    parentName: parent && store.nameOf(parent),
    userName: owner?.name ?? '',
    userVo: owner,
    userBranchName: owner?.branchList[0]?.name ?? '',
    creatorName: creator?.name ?? '',
    creatorUser: creator,
    creatorUserVo: creator,
    lastFollowUserVo: person(store, columns.lastFollowUserId),
    attentionStatus: attention(store, row, call.me.id),
    shareStatus: shareStatus(call, row),
    isEdit: mayChange(call, row) ? 1 : 0,
    ...(form && {
      [`${table.name}DetailVoList`]: detailList(store, row, withFields),
      detailMap: Object.fromEntries(
        form.fields
          .filter(({ id }) => row.values[id])
          .map(field => [field.id, sentValue(store, field, row.values[field.id])]),
      ),
    }),
  }
}

/** Lines of products stand on the record itself; each is sent with its product. */
export const productLines = (call: PersonCall, { columns }: Row, name: string) =>
  ((columns[name] ?? []) as { productId: string }[]).map(line => ({
    ...line,
    productVo: shown(call, call.company.store.find(line.productId)),
  }))

const allTags = friendTags.flatMap(({ tags }) => tags)

/**
 * Compares every quotationParticular row with the quotation's id, so the cost grows with the whole
 * table.
 */
const linesUnder = (call: PersonCall, { id }: Row) =>
  call.company.store
    .all('quotationParticular')
    .filter(({ columns }) => columns.quotationId === id)
    .map(line => shown(call, line))

/** An invoice is written by what its contract says. */
function termsOf({ company: { store } }: PersonCall, { columns }: Row) {
  // Without its contract the detail list is undefined, but the fields of the contract form are
  // sent all the same.
  const contract = store.rows.get(String(columns.contractId))
  return {
    contractDetailVoList: contract && detailList(store, contract, false),
    defineFormVoList: store.forms.contract!.fields,
  }
}

/** What consent is asked for, where that is about a contract. */
function askedFor(call: PersonCall, { columns }: Row) {
  const { store } = call.company
  const contract = store.rows.get(String(columns.askedForId))
  return {
    approvalContractVo: contract && {
      contractDetailVoList: detailList(store, contract, true),
      contractProductVoList: productLines(call, contract, 'contractProductList'),
      uploadFileList: contract.columns.uploadFileList ?? [],
    },
  }
}

/** What only the detail screen of a kind shows. */
const more: Partial<Record<string, (call: PersonCall, row: Row) => object>> = {
  // Keys are table names; a kind without an entry adds nothing in shownWhole.
  quotation: (call, row) => ({ quotationParticularVoList: linesUnder(call, row) }),
  makeInvoice: termsOf,
  approval: askedFor,
  // A contract must have a form, or reading its style throws.
  contract: ({ company: { store } }, row) => ({
    user: person(store, row.columns.userId),
    formStyleList: [store.formOf(row)!.style],
  }),
}

/** With the layout of its form and with its products, as the detail screens want it. */
export function shownWhole(call: PersonCall, row: Row) {
  // A row without a form gets no layout keys. Below, tagIdList may hold one id or a list, since
  // wrapping and flattening make both a list. Extras are spread last and so win over equal keys.
  const form = call.company.store.formOf(row)
  return {
    ...shown(call, row),
    ...(form && { formStyleVo: form.style, formSetVo: form.set }),
    tagVoList: allTags.filter(({ id }) => [row.columns.tagIdList].flat().includes(id)),
    crmOpportunityProductVoList: productLines(call, row, 'opportunityProductList'),
    contractProductVoList: productLines(call, row, 'contractProductList'),
    ...more[row.table.name]?.(call, row),
  }
}
