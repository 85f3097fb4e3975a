import { beforeEach, describe, expect, it, vi } from 'vitest'
import { appConfig } from '@/config/app'
import { feedback } from '@/shell/feedback'
import { phone } from '@/shell/phone'
import { downloadfile, type DownloadFile } from './downloads'
import { signIn } from '@/util/signIns'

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
  signIn('staff', 'T', { person: '1/5' })
  vi.spyOn(phone, 'saveFile').mockResolvedValue('downloads/a.pdf')
})

describe('downloadfile', () => {
  it.each<[DownloadFile, string]>([
    [{ id: '7' }, '/system/files/accessoryDownload?id=7'],
    [{ id: '7', toPdf: true }, '/system/files/watermarkDownload?id=7'],
    [{ id: '7', filePath: '/crm/export?id=9' }, '/crm/export?id=9'],
    [{ filePath: '/crm/export', params: { q: 'A&B', none: '' } }, '/crm/export?q=A%26B'],
  ])('asks for %j at %s, with the token in the header', async (file, address) => {
    answer('content')
    await downloadfile({ fileName: '../a.pdf', ...file }, 'staff')
    expect(requests).toEqual([
      { address: appConfig.BASE_API + address, header: { 'Login-Client': 'App', Authorization: 'T' } },
    ])
    expect(phone.saveFile).toHaveBeenCalledWith(expect.any(Blob), 'a.pdf', 'downloads@1/5')
    expect(feedback.toast?.text).toContain('下载成功')
  })

  it.each([
    ['a missing file', () => answer('', { status: 404 }), '下载失败-02'],
    ['a refusal in place of the file', () => answer(refusal, { type: 'application/json' }), '下载失败-02'],
    ['no line', () => vi.stubGlobal('fetch', () => Promise.reject(new Error('offline'))), '更新失败-03'],
  ])('saves nothing after %s', async (_case, prepare, toast) => {
    prepare()
    await downloadfile({ id: '7', fileName: 'a.pdf' }, 'staff')
    expect(phone.saveFile).not.toHaveBeenCalled()
    expect(feedback).toMatchObject({ toast: { text: toast }, masks: [] })
  })

  it('keeps it for whoever has asked, though somebody else is here when it has come', async () => {
    answer('content')
    const download = downloadfile({ id: '7', fileName: 'a.pdf' }, 'staff')
    await Promise.resolve()
    signIn('staff', 'U', { person: '1/6' })
    await download
    expect(phone.saveFile).toHaveBeenCalledWith(expect.any(Blob), 'a.pdf', 'downloads@1/5')
  })
})
