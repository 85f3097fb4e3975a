import { beforeEach, describe, expect, it, vi } from 'vitest'
import { phone } from '@/shell/phone'
import { storage } from '@/shell/storage'
import { AppManager, chooseUpdate, type AppVersion, type PackageType } from './appManager'

const version = (versionNum: string, type: PackageType, more: Partial<AppVersion> = {}): AppVersion => ({
  file: `${type}-${versionNum}`,
  versionNum,
  type,
  ...more,
})

describe('which version is offered', () => {
  it.each<[what: string, listed: AppVersion[], type: PackageType, chosen: string | undefined]>([
    ['the first listed, not the newest', [version('2.2', 'apk'), version('2.3', 'apk')], 'apk', '2.2'],
    ['a package before new screens', [version('2.2', 'wgt'), version('2.1.5', 'apk')], 'apk', '2.1.5'],
    ['new screens where no package fits', [version('2.3', 'apk'), version('2.2', 'wgt')], 'ipa', '2.2'],
    ['no older one', [version('1.9.9', 'apk'), version('2.1', 'apk')], 'apk', undefined],
    ['none for another phone', [version('3.0', 'apk')], 'ipa', undefined],
  ])('%s', (_, listed, type, chosen) => {
    expect(chooseUpdate(listed, '2.1.0', type)?.version).toBe(chosen)
  })

  // The installed version is 2.1.0. In these rows a listed way of 3 becomes 2 when `forceVersion`
  // equals it; with 2.0.9, below it, the type decides: 1 for apk, 0 for wgt. Without a
  // `forceVersion` 3 stays 3. The text '0' becomes the number 0, while '' and null give no way at
  // all.
  it.each<
    [forceWay: AppVersion['forceWay'], forceVersion: string, type: PackageType, way: number | undefined]
  >([
    [3, '2.1.0', 'apk', 2],
    [3, '2.0.9', 'apk', 1],
    [3, '2.0.9', 'wgt', 0],
    [3, '', 'wgt', 3],
    ['0', '', 'apk', 0],
    ['', '', 'apk', undefined],
    [null, '', 'apk', undefined],
  ])('forced %o up to "%s": %s is offered as %o', (forceWay, forceVersion, type, way) => {
    const listed = [version('2.2', type, { forceWay, forceVersion })]
    expect(chooseUpdate(listed, '2.1.0', type)?.forceWay).toBe(way)
  })

  it('asks for the package by its id, whatever stands in it', () => {
    // Put into the address unescaped, `&` would begin a second parameter and `#` would cut the
    // query off.
    const [listed] = [version('9', 'apk', { file: '7&x=../#' })]
    const address = new URL(chooseUpdate([listed], '1', 'apk')!.file)
    expect(address.pathname).toBe('/api/system/files/apkDownload')
    expect([...address.searchParams]).toEqual([['id', '7&x=../#']])
  })
})

describe('a package that was fetched earlier', () => {
  beforeEach(() => {
    vi.spyOn(phone, 'installPackage').mockResolvedValue()
    vi.spyOn(phone, 'restart').mockReturnValue()
    // The body of a Response can be read only once, so each test gets a new one.
    vi.stubGlobal('fetch', vi.fn().mockResolvedValue(Response.json({ code: 200, success: 0, data: [] })))
    storage.set('KEY_LOCAL_WGT', 'packages/1')
  })

  it('is installed in place of asking the server', async () => {
    storage.set('KEY_LOCAL_VERSION', '99.0')
    await AppManager.update()
    expect(phone.installPackage).toHaveBeenCalledWith('packages/1')
    expect(phone.restart).toHaveBeenCalled()
    expect(fetch).not.toHaveBeenCalled()
    expect(storage.get('KEY_LOCAL_WGT')).toBeUndefined()
  })

  it('is dropped when the app has become newer by other means', async () => {
    storage.set('KEY_LOCAL_VERSION', '1.0')
    await AppManager.update()
    expect(phone.installPackage).not.toHaveBeenCalled()
    expect(fetch).toHaveBeenCalledOnce()
  })
})

describe('a package', () => {
  it.each([
    ['from our own server', `${location.origin}/api/system/files/apkDownload?id=1`, 200, true],
    ['from elsewhere, after a redirect', 'https://elsewhere.test/app.wgt', 200, false],
    ['that the server refuses', `${location.origin}/api/system/files/apkDownload?id=1`, 404, false],
  ])('%s', async (_, url, status, accepted) => {
    // A constructed Response has an empty `url` that cannot be assigned, so an own property hides
    // it. After a redirect a real one holds the final address, which the second row imitates with
    // a status of 200.
    const response = Object.defineProperty(new Response('package', { status }), 'url', { value: url })
    vi.stubGlobal('fetch', vi.fn().mockResolvedValue(response))
    const { download } = await import('./appPackage')
    const outcome = download(`${location.origin}/api/system/files/apkDownload?id=1`)
    if (accepted) await expect(outcome).resolves.toMatch(/^packages\//)
    else await expect(outcome).rejects.toThrow('refused')
  })
})
