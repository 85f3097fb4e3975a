import { constants, generateKeyPairSync, privateDecrypt } from 'node:crypto'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { coreApi } from '@/api/core'
import { encryption } from '@/mixins/signIn/encryption'
import { feedback } from '@/shell/feedback'
import { simulator } from '@/shell/phone'
import { callPhone } from './callPhone'

describe('callPhone', () => {
  const field = { defineFormVo: {}, systemField: 'phone' }
  const context = { detailId: '1', objectType: 'customer' }
  const masked = '138****8000'
  const sent = { objectId: '1', objectType: 'customer', systemField: 'phone' }
  const placed = { code: 200, success: 0, msg: '拨打成功' }

  beforeEach(() => {
    simulator.log.length = 0
    feedback.toast = null
    vi.spyOn(coreApi, 'commonCallPhone').mockResolvedValue(placed)
    vi.spyOn(coreApi, 'commonCallByMasked').mockResolvedValue(placed)
    vi.spyOn(coreApi, 'getPhoneByMasked').mockResolvedValue({ code: 200, data: '13800138000' })
  })

  it('lets the centre call when a line is chosen', async () => {
    const onDone = vi.fn()
    await callPhone('10086', field, { ...context, channel: 'c' }, onDone)
    await callPhone(masked, field, { ...context, channel: 'c' }, onDone)
    expect(coreApi.commonCallPhone).toHaveBeenCalledWith({ ...sent, phone: '10086', channel: 'c' })
    expect(coreApi.commonCallByMasked).toHaveBeenCalledWith({ ...sent, phone: masked, channel: 'c' })
    expect(onDone.mock.calls).toEqual([[placed], [placed]])
    expect(simulator.log).toEqual([])
  })

  it.each([
    ['a plain number', '10086', field, 'call', '10086'],
    ['the number behind a masked one', masked, field, 'call', '13800138000'],
    ['a number outside of forms, through the dialler', '*#06#', null, 'dial', '*#06#'],
  ])('calls %s', async (_case, number, formField, name, detail) => {
    await callPhone(number, formField, context)
    expect(simulator.log).toEqual([{ name, detail }])
  })

  it.each([
    ['a command to the network', '#31#10086', field],
    ['no number', '', field],
    ['no number outside of forms', undefined, null],
  ])('refuses %s', async (_case, number, formField) => {
    await callPhone(number, formField, context)
    expect(simulator.log).toEqual([])
    expect(feedback).toMatchObject({ toast: { text: '未获取到手机号，请重试' }, masks: [] })
  })

  it('does not pass for a call when nobody knows the number behind a masked one', async () => {
    vi.mocked(coreApi.getPhoneByMasked).mockResolvedValue({ code: 200, success: 0, data: '' })
    const onDone = vi.fn()
    await callPhone(masked, field, context, onDone)
    expect(onDone).toHaveBeenCalledWith(expect.objectContaining({ success: 1 }))
    expect(feedback.toast?.text).toBe('未获取到手机号，请重试')
  })

  it('ends quietly, with no mask left, when the request failed', async () => {
    vi.mocked(coreApi.getPhoneByMasked).mockRejectedValue(new Error('offline'))
    const onDone = vi.fn()
    await callPhone(masked, field, context, onDone)
    expect(onDone).not.toHaveBeenCalled()
    expect(feedback.masks).toEqual([])
  })
})

describe('encryption', () => {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', {
    modulusLength: 1024,
    publicKeyEncoding: { type: 'spki', format: 'pem' },
    privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  })
  const key = publicKey.replace(/-----[^-]+-----|\n/g, '')

  /** Node refuses to take this padding off itself. */
  function decrypt(text: string): string {
    const padded = privateDecrypt(
      { key: privateKey, padding: constants.RSA_NO_PADDING },
      Buffer.from(text, 'base64'),
    )
    return padded.subarray(padded.indexOf(0, 2) + 1).toString()
  }

  beforeEach(() => {
    vi.useFakeTimers()
    return () => {
      vi.runAllTimers()
      vi.useRealTimers()
    }
  })

  it('gives the server what it can read, and asks for the key once in half a minute', async () => {
    const getKey = vi.spyOn(coreApi, 'getPublicKey').mockResolvedValue({ code: 200, data: key })
    expect(decrypt(await encryption('林晓', ''))).toBe('林晓')
    const { username, password } = await encryption('lin', 'p@ss')
    expect([decrypt(username), decrypt(password)]).toEqual(['lin', 'p@ss'])
    expect(getKey).toHaveBeenCalledTimes(1)

    vi.advanceTimersByTime(30_000)
    await encryption('lin')
    expect(getKey).toHaveBeenCalledTimes(2)
  })

  it.each([
    ['there is no key', { code: 500 }, 'lin', '网络错误'],
    ['the text is too long', { code: 200, data: key }, '销'.repeat(40), '内容过长，无法加密'],
  ])('sends nothing when %s', async (_case, reply, text, toast) => {
    vi.spyOn(coreApi, 'getPublicKey').mockResolvedValue(reply)
    await expect(encryption(text)).rejects.toThrow(toast)
    expect(feedback.toast?.text).toBe(toast)
  })
})
