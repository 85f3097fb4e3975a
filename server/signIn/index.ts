/** Signing in and out, and choosing a company. */
import type { Area } from '../admission.ts'
import { textOf, type Call, type Fields, type StaffCall } from '../call.ts'
import { createCompany, type User } from '../company.ts'
import { remember } from '../memory.ts'
import { PASSWORD, samplePeople, SMS_CODE } from '../people.ts'
import { Refusal, Said } from '../reply.ts'
import { issueToken, publicKeyText, readSecret } from '../secrets.ts'
import { foundedCompany } from '../staff/seeds/companies.ts'
import type { World } from '../world.ts'
import { checkPuzzle, newPuzzle, spendSolved } from './captcha.ts'

const LOCK_TIME = 120_000

/** SMS codes that were sent, by phone number. */
const codesOf = remember<World, Map<string, string>>(() => new Map())

/** By phone number; whoever is not in it has the common one. */
const passwordsOf = remember<World, Map<string, string>>(() => new Map())

function spendCaptcha({ world, fields }: Call) {
  if (!spendSolved(world, textOf(fields.captchaVerification))) throw new Refusal(500, '请先完成安全验证')
}

function refuseStrangeDevice(phone: string) {
  if (phone === samplePeople.strangeDevice) throw new Refusal(41, '当前设备不在白名单内，请联系管理员')
}

function enter(user: User): string {
  if (user.phone === samplePeople.nightOwl) user.lockedUntil = Date.now() + LOCK_TIME
  return issueToken(user.id)
}

/** Whoever works for several companies gets a token that is good for nothing but choosing one. */
function admit({ world }: Call, phone: string): string {
  refuseStrangeDevice(phone)
  const users = world.usersOf(phone)
  return users.length === 1 ? enter(users[0]!) : issueToken(phone)
}

async function sendCode(call: Call, mustExist: boolean) {
  spendCaptcha(call)
  const phone = await readSecret(call.fields.phone)
  const exists = call.world.usersOf(phone).length > 0
  if (mustExist && !exists) throw new Refusal(500, '该手机号尚未注册')
  if (!mustExist && exists) throw new Refusal(500, '该手机号已注册，请直接登录')
  codesOf(call.world).set(phone, SMS_CODE)
}

function spendCode({ world }: Call, phone: string, code: string) {
  if (!code || codesOf(world).get(phone) !== code) throw new Refusal(500, '验证码错误或已失效')
  codesOf(world).delete(phone)
}

async function passwordSignIn(call: Call) {
  spendCaptcha(call)
  const phone = await readSecret(call.fields.phone)
  const password = await readSecret(call.fields.password)
  const isRight =
    call.world.usersOf(phone).length > 0 && password === (passwordsOf(call.world).get(phone) ?? PASSWORD)
  if (!isRight) throw new Refusal(500, '手机号或密码错误')
  return admit(call, phone)
}

async function codeSignIn(call: Call) {
  const phone = await readSecret(call.fields.phone)
  spendCode(call, phone, await readSecret(call.fields.code))
  return admit(call, phone)
}

async function register(call: Call) {
  const read = (field: string) => readSecret(call.fields[field])
  const phone = await read('phone')
  spendCode(call, phone, await read('code'))
  const seed = foundedCompany(await read('companyName'), await read('name'), phone)
  const company = createCompany(seed, call.world.companies.length + 1)
  call.world.companies.push(company)
  return new Said('注册成功', enter(company.users[0]!))
}

/** The phone number behind a token, whether a company has been chosen or not. */
const phoneOf = ({ world, holder }: Call) => world.users.find(user => user.id === holder)?.phone ?? holder

const myCompanies = (call: Call) =>
  call.world.usersOf(phoneOf(call)).map(user => {
    const { id: companyId, name: companyName, status: companyStatus } = call.world.companyOf(user)
    return { id: user.id, companyId, companyName, companyStatus }
  })

function chooseCompany(call: Call) {
  const phone = phoneOf(call)
  const user = call.world.usersOf(phone).find(({ id }) => id === call.fields.userId)
  if (!user) throw new Refusal(500, '您不属于该企业')
  if (call.world.companyOf(user).status === 2) throw new Refusal(500, '该企业已到期，请联系管理员续费')
  refuseStrangeDevice(phone)
  return enter(user)
}

const endToken = ({ world, token }: Call) => void world.endedTokens.add(token)

const otherClient = () => {
  throw new Refusal(500, '授权码无效，请使用手机号登录')
}

const PASSWORD_CLASSES = [/[A-Z]/, /[a-z]/, /\d/, /[^A-Za-z\d]/]

const isGoodPassword = (password: string) =>
  password.length >= 8 &&
  password.length <= 16 &&
  PASSWORD_CLASSES.filter(characters => characters.test(password)).length >= 3

function changePassword(call: StaffCall) {
  const { code, newPassword, renewPassword } = call.fields as Fields
  const password = textOf(newPassword)
  if (!isGoodPassword(password) || password !== renewPassword) throw new Refusal(500, '密码格式不正确')
  spendCode(call, call.me.phone, textOf(code))
  passwordsOf(call.world).set(call.me.phone, password)
  return new Said('密码修改成功')
}

/** Cancels the account in every company. */
function signOut(call: StaffCall) {
  endToken(call)
  for (const company of call.world.companies)
    company.users = company.users.filter(user => user.phone !== call.me.phone)
}

export const signIn: Area = {
  everybody: {
    'GET /auth/getPublicKey': publicKeyText,
    'POST /auth/captcha/get': ({ world }) => Response.json(newPuzzle(world)),
    'POST /auth/captcha/check': ({ world, fields }) => Response.json(checkPuzzle(world, fields)),
    'POST /auth/sendLoginCode': call => sendCode(call, true),
    'POST /auth/sendRegisterCode': call => sendCode(call, false),
    'POST /auth/login': passwordSignIn,
    'POST /auth/phoneLogin': codeSignIn,
    'POST /auth/weChat/pwLogin': passwordSignIn,
    'POST /auth/weChat/phoneLogin': codeSignIn,
    'POST /auth/register': register,
    'POST /auth/weChat/login': otherClient,
    'POST /auth/work/login': otherClient,
    'POST /auth/corpThirdApp/login': otherClient,
  },
  signedIn: {
    'GET /auth/myCompany': myCompanies,
    'GET /auth/getCompany': myCompanies,
    'POST /auth/selectCompanyLogin': chooseCompany,
    'GET /auth/logout': endToken,
  },
  staff: {
    'GET /auth/getAuth': ({ me }) => me.rights,
    'GET /auth/ping': () => 'pong',
    'POST /system/user/sendMyPasswordCode': ({ world, me }) => void codesOf(world).set(me.phone, SMS_CODE),
    'POST /system/user/upPassword': changePassword,
    'GET /system/user/signOut': signOut,
  },
}
