/** The signed-in user, the colleagues, and the settings of user and company. */
import type { Area } from '../admission.ts'
import { textOf, type Call, type PersonCall, type StaffCall } from '../call.ts'
import type { Branch, Company, Person, User } from '../company.ts'
import { wantedValues } from '../paging.ts'
import { Refusal, Said } from '../reply.ts'

const asRow = ({ id, name, nameLower, head, phone, branchId, branchName, roleId, roleName }: User) => ({
  id,
  name,
  nameLower,
  head,
  phone,
  branchId,
  branchName,
  roleId,
  roleName,
})

/** Customers do not learn their numbers. */
const colleagues = ({ users, members }: Company, me: Person) =>
  users.map(user => ({ ...asRow(user), ...(members.includes(me) && { phone: '' }) }))

type Colleague = ReturnType<typeof asRow>

const withMembers = (users: Colleague[], branches: Branch[]) =>
  branches.map(branch => ({
    ...branch,
    userBranchVoList: users
      .filter(user => user.branchId === branch.id)
      .map(user => ({ userId: user.id, userFormValueVo: user })),
  }))

const myInfo = ({ me, company }: StaffCall) => ({
  ...asRow(me),
  email: me.email,
  companyId: company.id,
  companyName: company.name,
  companyLogo: `logo/${company.id}.svg`,
  notShowEmployee: 0,
  auth: { language: ['zh-cn', 'en-us'] },
})

/** All accounts with the same number are one person's, who signs in to them with it. */
function updateMyInfo({ me, fields }: PersonCall, accounts: Person[]) {
  const phone = textOf(fields.phone) || me.phone
  const own = accounts.filter(account => account.phone === me.phone)
  if (accounts.some(account => account.phone === phone && !own.includes(account)))
    throw new Refusal(500, '该手机号已注册')
  for (const account of own) account.phone = phone
  for (const field of ['name', 'email', 'head'] as const)
    if (typeof fields[field] === 'string') me[field] = fields[field]
  return new Said('保存成功')
}

/** A branch with all that belong to it. */
const subtree = (branches: Branch[], id: string): string[] => [
  id,
  ...branches.filter(branch => branch.parentId === id).flatMap(branch => subtree(branches, branch.id)),
]

/** The ids of all whom a scope takes in, as a user sees it. */
export function usersOf({ me, company }: Pick<StaffCall, 'me' | 'company'>, scope = me.scope): Set<string> {
  const branches =
    scope === 'branch'
      ? [me.branchId]
      : scope === 'branchandsub'
        ? subtree(company.branches, me.branchId)
        : []
  const isIn = (user: User) => scope === 'all' || user === me || branches.includes(user.branchId)
  return new Set(company.users.filter(isIn).map(user => user.id))
}

/** The colleagues who were chosen beside the scope of a list. */
export const chosenUsers = ({ query, fields }: Call): string[] =>
  wantedValues(textOf(query.dataPermissions || fields.dataPermissions).split(','))

/**
 * The ids of the users whose records a list or a figure takes in: what was asked for, and never more than the
 * user's own scope.
 */
export function usersInScope(call: StaffCall): Set<string> {
  const { query, fields } = call
  const asked = ['dataPermission', 'typeDataPermission'].map(name => textOf(query[name] || fields[name]))
  const scopes = asked.filter(Boolean).map(scope => usersOf(call, scope))
  const chosen = chosenUsers(call)
  const isAskedFor = (id: string) =>
    scopes.every(users => users.has(id)) && (chosen.length === 0 || chosen.includes(id))
  return new Set([...usersOf(call)].filter(isAskedFor))
}

/** The branches with those members whom the scope takes in, and all that lead to them. */
function branchesInScope(call: StaffCall) {
  const { branches, users } = call.company
  const inScope = usersOf(call, call.query.dataPermission || call.me.scope)
  const members = users.filter(user => inScope.has(user.id))
  const leadsToMember = ({ id }: Branch) => {
    const below = subtree(branches, id)
    return members.some(member => below.includes(member.branchId))
  }
  return withMembers(members.map(asRow), branches.filter(leadsToMember))
}

/** What was sent lies over what is kept. Filters and columns of lists come as text and are read as maps. */
function updateConfig({ me, fields }: StaffCall) {
  Object.assign(me.config, fields)
  for (const [key, value] of Object.entries(fields))
    if (/(Query|Page)$/.test(key) && typeof value === 'string')
      me.config[`${key}Map`] = JSON.parse(value || '{}')
  return new Said('设置成功')
}

const clock = (time: number) => new Date(time).toTimeString().slice(0, 8)

const workTime = ({ me }: StaffCall) => ({
  isWorkday: 1,
  isHoliday: 0,
  reason: '今日',
  timeRanges: me.lockedUntil ? [{ start: clock(me.lockedUntil), end: '23:59:59' }] : [],
  isUserTimeLock: isLocked(me),
})

export const isLocked = (user: User) => (user.lockedUntil ?? 0) > Date.now()

function adminSetting({ world, query }: Call) {
  const company = world.companies.find(({ identity }) => identity === query.tag)
  const logo = company ? `logo/${company.id}.svg` : 'logo/pellarin.svg'
  return {
    id: company?.id ?? '1870000000000000001',
    name: company?.shortName ?? 'Pellarin',
    tname: company?.name ?? 'Pellarin 客户管理',
    logo,
    mobileLogo: logo,
    loadingLogo: logo,
    isRegister: 1,
    isMobileSmsLogin: 1,
    isSample: 1,
  }
}

export const staff: Area = {
  everybody: {
    'GET /system/admin/setting/get': adminSetting,
  },
  atAnyHour: {
    'GET /system/userConfig/getUserNotInWorkTime': workTime,
  },
  staff: {
    'GET /system/user/getMyInfo': myInfo,
    'PUT /system/user/updateMyInfo': call => updateMyInfo(call, call.world.users),
    'GET /system/user/my/dataPermission': ({ me }) => me.scope,
    'GET /system/user/my/dataPermission/formList': branchesInScope,
    'GET /system/branch/list': ({ company }) => company.branches,
    'GET /system/userConfig/getMyConfig': ({ me }) => me.config,
    'PUT /system/userConfig': updateConfig,
    'GET /crm/config/findConfig': ({ company }) => company.crmConfig,
  },
  // whoever files a ticket may name who handles it
  people: {
    'GET /system/user/formList': ({ company, me }) => colleagues(company, me),
    'GET /system/branch/formList': ({ company, me }) =>
      withMembers(colleagues(company, me), company.branches),
  },
  members: {
    'GET /system/member/user/getMyInfo': ({ me }) => me,
    'PUT /system/member/user/updateMyInfo': call => updateMyInfo(call, call.company.members),
  },
}
