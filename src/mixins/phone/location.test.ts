import { beforeEach, describe, expect, it, vi } from 'vitest'
import { memberApi } from '@/api/member'
import { systemApi } from '@/api/system'
import { getLocationH5, getLocationWx, loadBaiduMap, NO_SIGNAL } from '@/common/webMap'
import { phone } from '@/shell/phone'
import { bd09ToGcj02, toBd09Point } from '@/util/map'
import { getLocation } from './location'

it('converts between the two maps, there and back', () => {
  const point = { lng: 116.404, lat: 39.915 }
  const shifted = toBd09Point(point)
  expect(shifted.lng).toBeCloseTo(116.41037, 5)
  expect(shifted.lat).toBeCloseTo(39.92134, 5)
  const back = bd09ToGcj02(shifted)
  expect(back.lng).toBeCloseTo(point.lng, 6)
  expect(back.lat).toBeCloseTo(point.lat, 6)
})

describe('getLocation', () => {
  it('asks the server for the address of the place', async () => {
    vi.spyOn(phone, 'getPosition').mockResolvedValue({ longitude: 121.5, latitude: 31.2 })
    const ask = vi.spyOn(systemApi, 'getAddress')
    ask.mockResolvedValueOnce({ code: 200, data: { formatted_address: '浦东新区' } })
    expect(await getLocation('staff')).toMatchObject({ longitude: 121.5, address: '浦东新区' })
    expect(ask).toHaveBeenCalledWith({ lng: 121.5, lat: 31.2 })

    vi.spyOn(memberApi, 'getAddress').mockRejectedValueOnce(new Error('offline'))
    expect(await getLocation('member')).toMatchObject({ longitude: 121.5, address: '' })
    expect(ask).toHaveBeenCalledOnce()
  })

  it.each([
    ['NotAllowedError', '拒绝授权位置信息'],
    ['NetworkError', NO_SIGNAL],
    ['NotSupportedError', '位置获取失败'],
  ])('tells why there is no position: %s', async (name, address) => {
    vi.spyOn(phone, 'getPosition').mockRejectedValue(new DOMException('', name))
    expect(await getLocation('staff')).toMatchObject({ longitude: 0, latitude: 0, address })
  })
})

describe('web maps', () => {
  beforeEach(() => vi.unstubAllGlobals())

  it('names the first of the nearest places', async () => {
    const place = (title: string, lng: number) => ({ title, point: { lng, lat: 39 } })
    class Geocoder {
      getLocation(at: { lng: number }, done: (result: object) => void) {
        const surroundingPois = [
          place('far', at.lng + 2),
          place('east', at.lng + 1),
          place('east too', at.lng + 1),
        ]
        done({
          address: '某路',
          addressComponents: { city: '北京市', street: '某路', streetNumber: '1号' },
          surroundingPois,
        })
      }
    }
    class Point {
      constructor(
        readonly lng: number,
        readonly lat: number,
      ) {}
    }
    vi.stubGlobal('BMapGL', { Geocoder, Point })
    expect(await getLocationWx({ coord: [116.4, 39] })).toMatchObject({
      longitude: 116.4,
      name: 'east',
      address: '某路',
      addressSimplify: '北京市某路1号',
    })
  })

  it('rejects what it can not understand, and tells when there is no map', async () => {
    await expect(getLocationWx({ coord: [116.4] })).rejects.toThrow('coord 必须是 [lng, lat]')
    await expect(getLocationH5({ provider: 'google' })).rejects.toThrow('未知 provider: google')
    expect((await getLocationH5()).address).toBe('定位失败：未检测到百度地图 SDK')
  })

  it('loads one script for all who wait, and tries again after a failure', async () => {
    const scripts: HTMLScriptElement[] = []
    vi.spyOn(document.head, 'append').mockImplementation(
      script => void scripts.push(script as HTMLScriptElement),
    )
    const failed = Promise.allSettled([loadBaiduMap('key'), loadBaiduMap('key')])
    expect(scripts).toHaveLength(1)
    scripts[0]!.onerror!('')
    expect(await failed).toMatchObject([{ status: 'rejected' }, { status: 'rejected' }])

    const loaded = loadBaiduMap('key')
    const map = { Map: class {} }
    vi.stubGlobal('BMap', map)
    const callback = new URL(scripts[1]!.src).searchParams.get('callback')!
    ;(globalThis as unknown as Record<string, () => void>)[callback]!()
    scripts[1]!.dispatchEvent(new Event('load'))
    expect(await loaded).toBe(map)
  })
})
