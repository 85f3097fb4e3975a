// @vitest-environment node
import { constants, createPublicKey, publicEncrypt } from 'node:crypto'
import { expect, it } from 'vitest'
import { PASSWORD, sampleMembers, samplePeople, SMS_CODE } from '../people.ts'
import { encryptAes } from '../secrets.ts'
import { openClient } from '../testClient.ts'

function openSignIn() {
  const { call, carry, become } = openClient()

  /** As the app's own encryptor does it. */
  const encrypt = async (text: string) => {
    const { data } = await call<string>('GET', '/auth/getPublicKey')
    const key = createPublicKey({ key: Buffer.from(data, 'base64'), type: 'spki', format: 'der' })
    return publicEncrypt({ key, padding: constants.RSA_PKCS1_PADDING }, Buffer.from(text)).toString('base64')
  }

  /** Puts the piece at `x`; tells whether it was taken, and what the next request has to show. */
  const solve = async (x: number | null = 200) => {
    await call('POST', '/__test/captcha', { x: 200 })
    const picture = await call('POST', '/auth/captcha/get', { captchaType: 'blockPuzzle', clientUid: '' })
    const { token, secretKey } = (picture as unknown as { repData: { token: string; secretKey: string } })
      .repData
    const point = JSON.stringify({ x, y: 5 })
    const checked = await call('POST', '/auth/captcha/check', {
      pointJson: encryptAes(point, secretKey),
      token,
    })
    return {
      passed: (checked as unknown as { repCode: string }).repCode === '0000',
      captchaVerification: encryptAes(`${token}---${point}`, secretKey),
    }
  }

  const signIn = async (phone: string, password = PASSWORD) => {
    const { captchaVerification } = await solve()
    const secrets = { phone: await encrypt(phone), password: await encrypt(password) }
    return call<string>('POST', '/auth/login', { username: phone, ...secrets, captchaVerification })
  }

  return { call, carry, become, encrypt, solve, signIn }
}

it.each([
  [194, true],
  [206, true],
  [193, false],
  [207.5, false],
  [null, false],
])('takes a piece put at %s: %s', async (x, passed) => {
  expect((await openSignIn().solve(x)).passed).toBe(passed)
})

it.each([
  ['the right password', samplePeople.salesperson, PASSWORD, 200],
  ['a wrong password', samplePeople.salesperson, 'Pellarin2025', 500],
  ['an unknown number', '13900000000', PASSWORD, 500],
  ['a device that is not on the list', samplePeople.strangeDevice, PASSWORD, 41],
])('answers %s', async (_, phone, password, code) => {
  expect(await openSignIn().signIn(phone, password)).toMatchObject({ code, success: code === 200 ? 0 : 1 })
})

it('takes a solved slider check and an SMS code only once', async () => {
  const { call, encrypt, solve } = openSignIn()
  const { captchaVerification } = await solve()
  const phone = await encrypt(samplePeople.salesperson)
  const send = () => call('POST', '/auth/sendLoginCode', { phone, captchaVerification })
  expect([(await send()).code, (await send()).code]).toEqual([200, 500])

  const code = await encrypt(SMS_CODE)
  const enter = () => call('POST', '/auth/phoneLogin', { phone, code })
  expect([(await enter()).code, (await enter()).code]).toEqual([200, 500])
})

it('asks for a company first when there are several, and keeps the sign-ins apart', async () => {
  const { call, carry, signIn } = openSignIn()
  carry((await signIn(samplePeople.manager)).data)
  expect((await call('GET', '/auth/getAuth')).code).toBe(432)

  const companies = (await call<{ id: string }[]>('GET', '/auth/myCompany')).data
  const tokens: string[] = []
  for (const { id } of companies)
    tokens.push((await call<string>('POST', '/auth/selectCompanyLogin', { userId: id })).data)
  const names: string[] = []
  for (const token of tokens) {
    carry(token)
    names.push((await call<{ companyName: string }>('GET', '/system/user/getMyInfo')).data.companyName)
  }
  expect(names).toEqual(['杭州青屿自动化设备有限公司', '苏州禾舟包装机械有限公司'])

  await call('GET', '/auth/logout')
  expect((await call('GET', '/auth/getAuth')).code).toBe(401)
  carry(tokens[0]!)
  expect((await call('GET', '/auth/getAuth')).code).toBe(200)
})

it('signs in to the company whose identity comes with the SMS code', async () => {
  const { call, carry, encrypt, solve } = openSignIn()
  const phone = await encrypt(samplePeople.manager)
  await call('POST', '/auth/sendLoginCode', { phone, ...(await solve()) })
  const code = await encrypt(SMS_CODE)
  carry((await call<string>('POST', '/auth/phoneLogin', { phone, code, identity: 'hezhou' })).data)
  const { data } = await call('GET', '/system/user/getMyInfo')
  expect(data).toMatchObject({ companyName: '苏州禾舟包装机械有限公司' })
})

it('refuses a company that there is not, and lets in who names none or another one’s', async () => {
  const { call, encrypt, solve } = openSignIn()
  const phone = await encrypt(samplePeople.salesperson)
  const code = await encrypt(SMS_CODE)
  const enter = (identity: string) => call('POST', '/auth/phoneLogin', { phone, code, identity })
  await call('POST', '/auth/sendLoginCode', { phone, ...(await solve()) })
  expect(await enter('nowhere')).toMatchObject({ code: 500, msg: '公司ID不存在' })
  expect((await enter('')).code).toBe(200)
  await call('POST', '/auth/sendLoginCode', { phone, ...(await solve()) })
  expect((await enter('hezhou')).code).toBe(200)
})

it.each(['', 'nobody', '1880000000016777328.abc.forged'])('refuses the token “%s”', async token => {
  const { call, carry } = openSignIn()
  carry(token)
  expect((await call('GET', '/system/user/getMyInfo')).code).toBe(401)
})

it('locks out whoever signs in outside the working hours, and tells until when', async () => {
  const { call, carry, signIn } = openSignIn()
  carry((await signIn(samplePeople.nightOwl)).data)
  expect((await call('GET', '/auth/getAuth')).code).toBe(530)
  const { data } = await call('GET', '/system/userConfig/getUserNotInWorkTime')
  expect(data).toMatchObject({ isUserTimeLock: true, isWorkday: 1, isHoliday: 0 })
})

it('signs in whoever founds a company, with a company of their own', async () => {
  const { call, carry, encrypt, solve } = openSignIn()
  const phone = await encrypt('13712345678')
  await call('POST', '/auth/sendRegisterCode?tag=', { phone, ...(await solve()) })
  const registered = await call<string>('POST', '/auth/register?tag=', {
    phone,
    code: await encrypt(SMS_CODE),
    name: await encrypt('江一舟'),
    companyName: await encrypt('绍兴浅溪纺织有限公司'),
  })
  carry(registered.data)
  const { data } = await call('GET', '/system/user/getMyInfo')
  expect(data).toMatchObject({ name: '江一舟', companyName: '绍兴浅溪纺织有限公司' })
  expect((await call<{ total: number }>('POST', '/crm/customer/page', {})).data.total).toBe(0)
})

it('takes all companies and the password along to a new number, but not to that of somebody else', async () => {
  const { call, carry, become, signIn } = openSignIn()
  await become(samplePeople.manager)
  const [newPassword, phone] = ['Qingyu2026', '13712345678']
  await call('POST', '/system/user/sendMyPasswordCode')
  await call('POST', '/system/user/upPassword', { code: SMS_CODE, newPassword, renewPassword: newPassword })
  const enter = (phone: string) => call('PUT', '/system/user/updateMyInfo', { phone })
  expect(await enter(samplePeople.salesperson)).toMatchObject({ code: 500, msg: '该手机号已注册' })
  expect((await enter(phone)).code).toBe(200)
  carry((await signIn(phone, newPassword)).data)
  expect((await call('GET', '/auth/myCompany')).data).toHaveLength(2)
})

it('keeps the portal apart from the staff, and each company to its own customers', async () => {
  const { call, carry, encrypt, solve } = openSignIn()
  const enter = async (adminIdentity: string, phone: string) =>
    call<string>('POST', '/auth/member/login', {
      phone: await encrypt(phone),
      password: await encrypt(PASSWORD),
      adminIdentity,
      ...(await solve()),
    })
  expect((await enter('hezhou', sampleMembers.purchaser)).code).toBe(500)
  expect((await enter('qingyu', samplePeople.manager)).code).toBe(500)

  carry((await enter('qingyu', sampleMembers.purchaser)).data)
  const myInfo = () => call('GET', '/system/member/user/getMyInfo')
  expect(await myInfo()).toMatchObject({ code: 200, success: 0, data: { name: '叶晓岚' } })
  expect((await call('GET', '/system/user/getMyInfo')).code).toBe(401)
  await call('GET', '/auth/member/logout')
  expect((await myInfo()).code).toBe(401)
})

it('gives a customer who registers a password for that portal alone, and nobody else’s tickets', async () => {
  const { call, carry, encrypt, solve } = openSignIn()
  const phone = sampleMembers.purchaser
  const enter = async (adminIdentity: string, password: string) =>
    call<string>('POST', '/auth/member/login', {
      phone: await encrypt(phone),
      password: await encrypt(password),
      adminIdentity,
      ...(await solve()),
    })
  await call('POST', '/orvane/public/sms_verify_code/register', { mobile: phone })
  const registered = { orvane_identity: 'hezhou', orvane_mobile: phone, orvane_name: '叶晓岚' }
  const proof = { verify_code: SMS_CODE, orvane_password: 'Hezhou2026' }
  expect((await call('POST', '/member/sign-up', { ...registered, ...proof })).code).toBe(1002)
  expect((await enter('qingyu', PASSWORD)).code).toBe(200)
  carry((await enter('hezhou', 'Hezhou2026')).data)
  const tickets = await call<{ total: number }>('POST', '/ticket/member/ticket/page', {})
  expect(tickets.data.total).toBe(0)
})
