/** A company with its staff. A person who works for two companies is two users, with one phone number. */
import { createStore, type Store } from './crm/store.ts'
import { tellOfEnd, tellOfTask } from './notices/index.ts'
import { createIds, createRandom, type Random } from './random.ts'
import type { CompanySeed } from './staff/seeds/companies.ts'
import { fillBooks } from './crm/seeds/sales.ts'

/** Somebody who signs in. */
export interface Person {
  id: string
  companyId: string
  name: string
  phone: string
  email: string
  /** Path of the picture. */
  head: string
  /** Of a customer: the number that a code has proven, whatever they enter later. */
  provenPhone?: string
  /** The contact that was found by it: that one may get another number, too. */
  contactId?: string
}

export interface User extends Person {
  nameLower: string
  branchId: string
  branchName: string
  roleId: string
  roleName: string
  rights: string[]
  /** Whose records the user sees. */
  scope: string
  /** The user's own settings, as the app keeps them. */
  config: Record<string, unknown>
  /** The user is locked out until then. */
  lockedUntil?: number
}

export interface Branch {
  id: string
  name: string
  parentId: string
  sort: number
}

export interface Company {
  id: string
  name: string
  shortName: string
  /** Of the mailboxes. */
  domain: string
  /** What addresses call it: those of its login screen, and of its portal. */
  identity: string
  colour: string
  /** 1: in force, 2: expired. */
  status: 1 | 2
  branches: Branch[]
  users: User[]
  /** Customers who sign in to the portal. The contact with their proven number tells whose. */
  members: Person[]
  /** 1 when on. */
  crmConfig: Record<string, number>
  newId: () => string
  random: Random
  /** Written when it is first asked for. */
  readonly store: Store
}

const phoneNumber = (random: Random) =>
  random.pick(['135', '138', '139', '150', '158', '186', '188', '199']) +
  String(random.between(0, 99_999_999)).padStart(8, '0')

export function createCompany(seed: CompanySeed, series: number): Company {
  const newId = createIds(series)
  const random = createRandom(series)
  const id = newId()

  const branches: Branch[] = []
  for (const [name, parent] of Object.entries(seed.branches)) {
    const parentId = branches.find(branch => branch.name === parent)?.id ?? '0'
    branches.push({ id: newId(), name, parentId, sort: branches.length + 1 })
  }
  const roleIds = Object.fromEntries(Object.keys(seed.roles).map(role => [role, newId()]))

  const users = seed.staff.map(([name, mailbox, branchName, roleKey, phone]): User => {
    const role = seed.roles[roleKey]!
    const userId = newId()
    return {
      id: userId,
      companyId: id,
      name,
      nameLower: mailbox,
      phone: phone ?? phoneNumber(random),
      email: `${mailbox}@${seed.domain}`,
      head: `avatar/${userId}.svg`,
      branchId: branches.find(branch => branch.name === branchName)!.id,
      branchName,
      roleId: roleIds[roleKey]!,
      roleName: role.name,
      rights: [...role.rights],
      scope: role.scope,
      config: {
        id: newId(),
        enableSystem: 'crm,ticket,flowable,corp,phone,socket',
        isWatermarke: 0,
        watermarkText: `${seed.shortName} ${name}`,
        viewConfigJson: {},
      },
    }
  })

  let store: Store | undefined
  const company: Company = {
    id,
    name: seed.name,
    shortName: seed.shortName,
    domain: seed.domain,
    identity: seed.domain.split('.')[0]!,
    colour: seed.colour,
    status: seed.status,
    branches,
    users,
    members: [],
    crmConfig: {
      isContactsCustomer: 1,
      isOpportunityProduct: 1,
      isCustomerBoundWx: 1,
      isCustomerBoundCorp: 1,
    },
    newId,
    random,
    get store() {
      if (!store) {
        store = fillBooks(createStore(company), seed.customers, known)
        // what is in the books already is no news
        store.flow.listen({
          waits: (...task) => tellOfTask(company, ...task),
          ends: (...end) => tellOfEnd(company, ...end),
        })
      }
      return store
    },
  }
  const known = (seed.members ?? []).map(([name, phone]) => addMember(company, name, phone))
  return company
}

export function addMember(company: Company, name: string, phone: string): Person {
  const id = company.newId()
  const member: Person = {
    id,
    companyId: company.id,
    name,
    phone,
    email: '',
    head: `avatar/${id}.svg`,
    provenPhone: phone,
  }
  company.members.push(member)
  return member
}
