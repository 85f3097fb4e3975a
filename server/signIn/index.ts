/** Signing in and out, and choosing a company. */
import type { Area } from '../admission.ts'
import { textOf, type Call, type PersonCall, type Routes, type StaffCall } from '../call.ts'
import { addMember, createCompany, type Company, type User } from '../company.ts'
import { remember } from '../memory.ts'
import { PASSWORD, samplePeople, SMS_CODE } from '../people.ts'
import { Refusal, Said } from '../reply.ts'
import { issueToken, publicKeyText, readSecret } from '../secrets.ts'
import { foundedCompany } from '../staff/seeds/companies.ts'
import type { World } from '../world.ts'
import { checkPuzzle, newPuzzle, spendSolved } from './captcha.ts'
import { oldRegistration } from './oldRegistration.ts'

const LOCK_TIME = 120_000

/** What staff and customers find at the door: the same checks, each with accounts of their own. */
interface Door {
  /** The staff have one for all their companies, a customer has one for each portal. */
  accountOf(call: Call, phone: string): string | undefined
  admit(call: Call, phone: string, company?: Company): string
  /** SMS codes that were sent, by phone number. */
  codes(world: World): Map<string, string>
  /** By account; whoever is not in it has the common one. */
  passwords(world: World): Map<string, string>
}

const newDoor = (): Pick<Door, 'codes' | 'passwords'> => ({
  codes: remember(() => new Map()),
  passwords: remember(() => new Map()),
})

function refuseStrangeDevice(phone: string) {
  if (phone === samplePeople.strangeDevice) throw new Refusal(41, '当前设备不在白名单内，请联系管理员')
}

function enter(user: User): string {
  if (user.phone === samplePeople.nightOwl) user.lockedUntil = Date.now() + LOCK_TIME
  return issueToken(user.id)
}

function enterCompany(world: World, user: User): string {
  if (world.companyOf(user).status === 2) throw new Refusal(500, '该企业已到期，请联系管理员续费')
  refuseStrangeDevice(user.phone)
  return enter(user)
}

const staffDoor: Door = {
  ...newDoor(),
  accountOf: ({ world }, phone) => world.usersOf(phone)[0]?.id,
  /** Whoever works for several companies, and names none, gets a token that is good for nothing but choosing one. */
  admit({ world }, phone, company) {
    const users = world.usersOf(phone)
    const named = users.find(({ companyId }) => companyId === company?.id)
    if (named) return enterCompany(world, named)
    refuseStrangeDevice(phone)
    return users.length === 1 ? enter(users[0]!) : issueToken(phone)
  },
}

/** The company whose portal it is. */
function portalOf({ world, fields }: Call): Company {
  const company = world.companies.find(({ identity }) => identity === fields.adminIdentity)
  if (!company) throw new Refusal(500, '企业不存在，请从企业提供的链接进入')
  return company
}

const memberOf = (call: Call, phone: string) => portalOf(call).members.find(member => member.phone === phone)

const portalDoor: Door = {
  ...newDoor(),
  accountOf: (call, phone) => memberOf(call, phone)?.id,
  admit: (call, phone) => issueToken(memberOf(call, phone)!.id),
}

async function sendCode(call: Call, { accountOf, codes }: Door, mustExist: boolean) {
  if (!spendSolved(call.world, textOf(call.fields.captchaVerification)))
    throw new Refusal(500, '请先完成安全验证')
  const phone = await readSecret(call.fields.phone)
  const exists = Boolean(accountOf(call, phone))
  if (mustExist && !exists) throw new Refusal(500, '该手机号尚未注册')
  if (!mustExist && exists) throw new Refusal(500, '该手机号已注册，请直接登录')
  codes(call.world).set(phone, SMS_CODE)
}

function spendCode({ world }: Call, { codes }: Door, phone: string, code: string) {
  if (!code || codes(world).get(phone) !== code) throw new Refusal(500, '验证码错误或已失效')
  codes(world).delete(phone)
}

async function passwordSignIn(call: Call, { accountOf, passwords, admit }: Door) {
  if (!spendSolved(call.world, textOf(call.fields.captchaVerification)))
    throw new Refusal(500, '请先完成安全验证')
  const phone = await readSecret(call.fields.phone)
  const password = await readSecret(call.fields.password)
  const account = accountOf(call, phone)
  if (!account || password !== (passwords(call.world).get(account) ?? PASSWORD))
    throw new Refusal(500, '手机号或密码错误')
  return admit(call, phone)
}

/** The company may be left out. */
function namedCompany({ world, fields }: Call): Company | undefined {
  const company = world.companies.find(({ identity }) => identity === fields.identity)
  if (fields.identity && !company) throw new Refusal(500, '公司ID不存在')
  return company
}

async function codeSignIn(call: Call, door: Door) {
  const company = namedCompany(call)
  const phone = await readSecret(call.fields.phone)
  spendCode(call, door, phone, await readSecret(call.fields.code))
  return door.admit(call, phone, company)
}

async function register(call: Call) {
  const read = (field: string) => readSecret(call.fields[field])
  const phone = await read('phone')
  spendCode(call, staffDoor, phone, await read('code'))
  const seed = foundedCompany(await read('companyName'), await read('name'), phone)
  const company = createCompany(seed, call.world.companies.length + 1)
  call.world.companies.push(company)
  return new Said('注册成功', enter(company.users[0]!))
}

async function registerMember(call: Call) {
  const phone = await readSecret(call.fields.phone)
  if (memberOf(call, phone)) throw new Refusal(500, '该手机号已注册，请直接登录')
  spendCode(call, portalDoor, phone, await readSecret(call.fields.code))
  const member = addMember(portalOf(call), await readSecret(call.fields.name), phone)
  return new Said('注册成功', issueToken(member.id))
}

/** The phone number behind a token, whether a company has been chosen or not. */
const phoneOf = ({ world, holder }: Call) => world.users.find(user => user.id === holder)?.phone ?? holder

const myCompanies = (call: Call) =>
  call.world.usersOf(phoneOf(call)).map(user => {
    const { id: companyId, name: companyName, status: companyStatus } = call.world.companyOf(user)
    return { id: user.id, companyId, companyName, companyStatus }
  })

function chooseCompany(call: Call) {
  const user = call.world.usersOf(phoneOf(call)).find(({ id }) => id === call.fields.userId)
  if (!user) throw new Refusal(500, '您不属于该企业')
  return enterCompany(call.world, user)
}

const endToken = ({ world }: Call, token: string) => void world.endedTokens.add(token)

const otherClient = () => {
  throw new Refusal(500, '授权码无效，请使用手机号登录')
}

const PASSWORD_CLASSES = [/[A-Z]/, /[a-z]/, /\d/, /[^A-Za-z\d]/]

const isGoodPassword = (password: string) =>
  password.length >= 8 &&
  password.length <= 16 &&
  PASSWORD_CLASSES.filter(characters => characters.test(password)).length >= 3

function changePassword(call: PersonCall, door: Door, account: string) {
  const { me, world, fields } = call
  const password = textOf(fields.newPassword)
  if (!isGoodPassword(password) || password !== fields.renewPassword) throw new Refusal(500, '密码格式不正确')
  spendCode(call, door, me.phone, textOf(fields.code))
  door.passwords(world).set(account, password)
  return new Said('密码修改成功')
}

const sendPasswordCode = ({ world, me }: PersonCall, { codes }: Door) =>
  void codes(world).set(me.phone, SMS_CODE)

/** Cancels the account in every company. */
function signOut(call: StaffCall) {
  endToken(call, call.token)
  for (const company of call.world.companies)
    company.users = company.users.filter(user => user.phone !== call.me.phone)
}

/** The ways in stand under one name for each door. */
const waysIn = (path: string, door: Door): Routes<Call> => ({
  [`POST ${path}/sendLoginCode`]: call => sendCode(call, door, true),
  [`POST ${path}/sendRegisterCode`]: call => sendCode(call, door, false),
  [`POST ${path}/login`]: call => passwordSignIn(call, door),
  [`POST ${path}/phoneLogin`]: call => codeSignIn(call, door),
  [`POST ${path}/weChat/pwLogin`]: call => passwordSignIn(call, door),
  [`POST ${path}/weChat/phoneLogin`]: call => codeSignIn(call, door),
})

export const signIn: Area = {
  everybody: {
    ...waysIn('/auth', staffDoor),
    ...waysIn('/auth/member', portalDoor),
    ...oldRegistration(portalDoor.passwords),
    'POST /auth/register': register,
    'POST /auth/member/register': registerMember,
    'GET /auth/getPublicKey': publicKeyText,
    'POST /auth/captcha/get': ({ world }) => Response.json(newPuzzle(world)),
    'POST /auth/captcha/check': ({ world, fields }) => Response.json(checkPuzzle(world, fields)),
    'POST /auth/weChat/login': otherClient,
    'POST /auth/work/login': otherClient,
    'POST /auth/corpThirdApp/login': otherClient,
  },
  signedIn: {
    'GET /auth/myCompany': myCompanies,
    'GET /auth/getCompany': myCompanies,
    'POST /auth/selectCompanyLogin': chooseCompany,
    'GET /auth/logout': call => endToken(call, call.token),
  },
  staff: {
    'GET /auth/getAuth': ({ me }) => me.rights,
    'GET /auth/ping': () => 'pong',
    'POST /system/user/sendMyPasswordCode': call => sendPasswordCode(call, staffDoor),
    'POST /system/user/upPassword': call =>
      changePassword(call, staffDoor, staffDoor.accountOf(call, call.me.phone)!),
    'GET /system/user/signOut': signOut,
  },
  members: {
    'GET /auth/member/logout': call => endToken(call, call.memberToken),
    'POST /system/member/user/sendMyPasswordCode': call => sendPasswordCode(call, portalDoor),
    'POST /system/member/user/upPassword': call => changePassword(call, portalDoor, call.me.id),
  },
}
