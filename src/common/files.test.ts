import { beforeEach, describe, expect, it, vi } from 'vitest'
import { appConfig } from '@/config/app'
import { feedback } from '@/shell/feedback'
import { overlays } from '@/shell/overlays'
import { phone } from '@/shell/phone'
import { previewFile } from './preview'
import { holdFile } from './protectedFile'
import { fileCallback, uploadFile, uploadImg } from './upload'
import { signIn } from '@/util/signIns'

const { BASE_API } = appConfig
const refusal = JSON.stringify({ code: 401, success: 1, msg: '登录过期' })

let requests: { address: string; header: Record<string, string> }[]

function answer(content: string, { status = 200, type = 'application/pdf' } = {}) {
  vi.stubGlobal('fetch', async (address: string, { headers }: { headers: Record<string, string> }) => {
    requests.push({ address, header: headers })
    return new Response(content, { status, headers: { 'Content-Type': type } })
  })
}

beforeEach(() => {
  requests = []
  signIn('staff', 'T')
  vi.spyOn(phone, 'openDocument').mockResolvedValue()
})

it('shows pictures in the viewer and hands documents to the phone', async () => {
  answer('content')
  await previewFile({ id: '7', fileName: 'a.PNG' }, 'staff')
  expect(overlays.viewer?.images).toEqual([`${BASE_API}/system/files/preview/accessory/7`])

  await previewFile({ id: '8', fileName: 'a.docx' }, 'staff')
  expect(phone.openDocument).toHaveBeenCalledWith(expect.any(Blob), 'a.docx')

  vi.mocked(phone.openDocument).mockRejectedValue(new Error('no viewer'))
  await previewFile({ id: '8', fileName: 'a.docx' }, 'staff')
  expect(feedback).toMatchObject({ toast: { text: '打开文件失败请重试' }, masks: [] })
})

it('fetches a protected picture once for all who show it, until the last has gone', async () => {
  answer('picture')
  const revoke = vi.spyOn(URL, 'revokeObjectURL')
  const source = `${BASE_API}/system/files/preview/img?path=a.png`
  const first = holdFile(source, 'staff')
  const second = holdFile(`${source}&Authorization=old`, 'staff')
  const address = await first.address
  expect(await second.address).toBe(address)
  expect(requests).toHaveLength(1)

  first.release()
  first.release()
  await first.address
  expect(revoke).not.toHaveBeenCalled()
  second.release()
  await vi.waitFor(() => expect(revoke).toHaveBeenCalledWith(address))

  expect(await holdFile('https://cdn.test/a.png', 'staff').address).toBe('https://cdn.test/a.png')
  expect(requests).toHaveLength(1)
})

describe('uploads', () => {
  /** Stands in for the browser's upload. */
  class Upload {
    static reply: string | null
    static sent: { address: string; header: Record<string, string>; fields: Record<string, unknown> }
    upload = {}
    responseText = ''
    onload = () => undefined
    onerror = () => undefined
    open(_method: string, address: string) {
      Upload.sent = { address, header: {}, fields: {} }
    }
    setRequestHeader(name: string, value: string) {
      Upload.sent.header[name] = value
    }
    send(form: FormData) {
      Upload.sent.fields = Object.fromEntries(form)
      this.responseText = Upload.reply ?? ''
      setTimeout(Upload.reply === null ? this.onerror : this.onload)
    }
  }
  const stored = JSON.stringify({ code: 200, success: 0, data: '2024/a.png' })
  const file = new File(['x'], 'a.png')

  beforeEach(() => {
    Upload.reply = stored
    vi.stubGlobal('XMLHttpRequest', Upload)
  })

  it('sends the file with the sign-in alone, and answers what the screen keeps', async () => {
    expect(await uploadFile({ filePath: file, header: { Other: 'x' } }, 'staff')).toBe('2024/a.png')
    expect(Upload.sent).toEqual({
      address: `${BASE_API}/system/files/accessory`,
      header: { 'Login-Client': 'App', Authorization: 'T' },
      fields: { file: expect.objectContaining({ name: 'a.png' }) },
    })

    expect(await uploadImg({ filePath: file, formData: { isWatermark: true } }, 'staff')).toBe(
      `${BASE_API}/system/files/preview/img?path=2024/a.png`,
    )
    expect(Upload.sent).toMatchObject({
      address: `${BASE_API}/system/files`,
      fields: { isWatermark: 'true' },
    })
  })

  it('serves the portal with its own sign-in', async () => {
    signIn('member', 'M')
    expect(await uploadImg({ filePath: file }, 'member')).toBe('2024/a.png')
    expect(Upload.sent).toMatchObject({
      address: `${BASE_API}/system/member/files`,
      header: { MemberAuthorization: 'M' },
    })
    expect(Upload.sent.header).not.toHaveProperty('Authorization')
  })

  it.each([
    ['a refusal', refusal, '登录过期'],
    ['a refusal without words', '{"code":500,"msg":""}', '图片上传失败'],
    ['a reply that is no JSON', '<html>', '图片上传失败'],
    ['no reply', null, '图片上传失败'],
  ])('rejects after %s, and leaves no mask', async (_case, reply, toast) => {
    Upload.reply = reply
    await expect(uploadImg({ filePath: file }, 'staff')).rejects.toThrow()
    expect(feedback).toMatchObject({ toast: { text: toast, icon: 'none' }, masks: [] })
  })

  it('sends pictures three at a time, and tells in the end of one that failed among them', async () => {
    let underWay = 0
    const crowds: number[] = []
    class Slow extends Upload {
      override send(form: FormData) {
        Upload.reply = crowds.push(++underWay) === 4 ? '{"code":500,"msg":"图片过大"}' : stored
        const { onload } = this
        this.onload = () => void (underWay--, onload())
        super.send(form)
      }
    }
    vi.stubGlobal('XMLHttpRequest', Slow)
    const uploads = Array.from({ length: 9 }, () => uploadImg({ filePath: file }, 'staff'))
    const ends = await Promise.allSettled(uploads)
    expect([ends.filter(({ status }) => status === 'fulfilled').length, Math.max(...crowds)]).toEqual([8, 3])
    expect(feedback).toMatchObject({ toast: { text: '图片过大' }, masks: [] })
  })

  it('hands a field only the files that were stored', () => {
    const onDone = vi.fn()
    fileCallback({ type: 'success', responseText: refusal, file }, onDone)
    fileCallback({ type: 'fail', file }, onDone)
    expect(onDone).not.toHaveBeenCalled()
    fileCallback({ type: 'success', responseText: stored, file }, onDone)
    expect(onDone).toHaveBeenCalledWith('2024/a.png', { id: '2024/a.png', name: 'a.png', size: 1 })
  })
})
