/** An older way for customers to register, with codes of its own for what went well. */
import { textOf, type Call, type Routes } from '../call.ts'
import { addMember } from '../company.ts'
import { remember } from '../memory.ts'
import { SMS_CODE } from '../people.ts'
import type { World } from '../world.ts'

/** Phone numbers that a code was sent to. */
const askedOf = remember<World, Set<string>>(() => new Set())

const say = (code: number, message: string) => Response.json({ code, msg: message, message, data: null })

function sendCode({ world, fields }: Call) {
  askedOf(world).add(textOf(fields.mobile))
  return say(1009, '验证码已发送')
}

const isProven = ({ world, fields }: Call) =>
  fields.verify_code === SMS_CODE && askedOf(world).has(textOf(fields.orvane_mobile))

function signUp(call: Call, passwords: Passwords) {
  const { world, fields } = call
  const company = world.companies.find(({ identity }) => identity === fields.orvane_identity)
  if (!isProven(call)) return say(0, '验证码错误或已失效')
  if (!company) return say(0, '公司ID不存在')
  const phone = textOf(fields.orvane_mobile)
  if (company.members.some(member => member.phone === phone)) return say(0, '该手机号已注册，请直接登录')
  const { id } = addMember(company, textOf(fields.orvane_name), phone)
  passwords(world).set(id, textOf(fields.orvane_password))
  return say(1002, '注册成功')
}

type Passwords = (world: World) => Map<string, string>

export const oldRegistration = (passwords: Passwords): Routes<Call> => ({
  'POST /orvane/public/sms_verify_code/register': sendCode,
  'POST /member/sms_verification': call =>
    isProven(call) ? say(1, '验证通过') : say(0, '验证码错误或已失效'),
  'POST /member/sign-up': call => signUp(call, passwords),
})
