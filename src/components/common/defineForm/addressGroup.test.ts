/*
 * Runs the address group inside a bare host component, with a small region tree in the store and
 * the map service mocked. Tests hand it a place, levels or a text, and read the outcome from the
 * form that it shares through the editor. The setup fills the store and the form before mounting,
 * because the group is created during the mount.
 */
import { createApp } from 'vue'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { systemApi } from '@/api/system'
import type { RegionNode } from '@/api/types'
import { useDefinedForm, type DefinedForm } from '@/mixins/forms/definedForm'
import { feedback } from '@/shell/feedback'
import { useNonReactiveDataStore } from '@/store/nonReactiveData'
import { useAddressGroup } from './addressGroup'
import { editorKey } from './editor'

/**
 * A region without children gets an empty list, as the rest parameter is then empty.
 */
const region = (adcode: string, name: string, ...district: RegionNode[]): RegionNode => ({
  adcode,
  name,
  district,
})
const regions = [
  region(
    '100000',
    '中国',
    region('330000', '浙江', region('330100', '杭州', region('330108', '滨江')), region('330200', '宁波')),
    region('320000', '江苏'),
  ),
  region('900002', '德国'),
]

const kinds = ['country', 'province', 'city', 'district', 'street', 'text', 'location']
/**
 * The group takes an answer as good only when `success` is 0.
 */
const reply = (data: unknown) => ({ code: 200, success: 0, data }) as never
/**
 * A timeout runs after the pending promise steps, so chains of mocked answers are through by then.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))

let form: DefinedForm
let group: ReturnType<typeof useAddressGroup>
const recalculate = vi.fn()

beforeEach(async () => {
  const store = useNonReactiveDataStore()
  store.SET_COUNTRIES(regions)
  store.SET_STREET({ districtcode: '330108', data: [region('1', '长河街道'), region('2', '浦沿街道')] })
  vi.spyOn(systemApi, 'getAddress').mockResolvedValue(reply({ addressComponent: { township: '浦沿街道' } }))
  form = useDefinedForm()
  form.fill({
    defineFormList: kinds.map(kind => ({ id: kind, identification: kind, name: kind, formType: kind })),
  })
  // The group injects the editor, so it must be created within a component's setup. `void` keeps
  // setup from returning it as state.
  createApp({ setup: () => void (group = useAddressGroup(() => form.entries.value)), render: () => null })
    .provide(editorKey, { form, recalculate, options: { validateIndex: '', checkRequire: true } })
    .mount(document.createElement('div'))
})

const values = () => kinds.map(form.valueOf)
/**
 * Without a country code China is assumed. The city is found as the one with district 330108 below
 * it, which is 330100.
 */
const point = {
  lat: '30.2',
  lng: '120.2',
  location: '120.2,30.2',
  address: '江陵路 1 号',
  name: '智造园',
  pcode: '330000',
  adcode: '330108',
}
const place = { lng: '120.2', lat: '30.2', address: '江陵路 1 号', name: '智造园' }

describe('a place chosen on the map', () => {
  it('fills the levels, the text and the point', async () => {
    group.takePlace(point)
    await settled()
    // The street is 2 because its name equals the mocked township. The text is the address
    // followed by the name, as the two differ.
    expect(values()).toEqual(['100000', '330000', '330100', '330108', '2', '江陵路 1 号智造园', place])
    expect(recalculate).toHaveBeenCalled()
  })

  it('asks before it replaces other levels, and sets the point at once', async () => {
    // Only the province differs, 320000 against 330000, and one such level is enough to ask.
    group.setLevels({ country: { adcode: '100000' }, province: { adcode: '320000' } })
    group.takePlace(point)
    await settled()
    // The point does not wait for the answer; only the levels do.
    expect(form.valueOf('location')).toEqual(place)
    expect(feedback.modals[0]!.content).toBe('是否用详细地址覆盖country/province/city/district/street？')
    feedback.modals[0]!.answer(false)
    await settled()
    expect(form.valueOf('province')).toBe('320000')
  })

  it('keeps the levels that it does not know', async () => {
    group.setLevels({ city: { adcode: '330200' } })
    // No city contains 999999, so only country and province are found. The city held before stays,
    // and as an unknown level is no conflict, nothing is asked.
    group.takePlace({ ...point, adcode: '999999' })
    await settled()
    expect(values().slice(0, 4)).toEqual(['100000', '330000', '330200', ''])
  })
})

describe('a written address', () => {
  it('moves the point to the first place that has one', async () => {
    // The first result has a list without coordinates as its location and is passed over.
    const search = vi.spyOn(systemApi, 'getMapPlaceText').mockResolvedValue(
      reply([
        { name: '无坐标', location: [] },
        {
          pname: '浙江',
          cityname: '杭州',
          adname: '滨江',
          address: '滨江',
          name: '园区',
          location: '120,30',
        },
      ]),
    )
    group.setLevels({ country: { adcode: '100000' }, province: { adcode: '330000' } })
    form.setValue(form.entryById('text')!, '江陵路')
    await group.locateText()
    // The names of the chosen levels come first, from the top down, then the text, with nothing
    // between them.
    expect(search).toHaveBeenCalledWith({ keywords: '中国浙江江陵路' })
    // The address equals the district's name, so it is not added a second time.
    expect(form.valueOf('location')).toEqual({ lng: '120', lat: '30', address: '浙江杭州滨江', name: '园区' })

    search.mockResolvedValue(reply([]))
    await group.locateText()
    // A search that succeeds but finds nothing empties the point instead of keeping the old one.
    expect(form.valueOf('location')).toEqual({})
  })

  it('is not looked for in other countries', async () => {
    const search = vi.spyOn(systemApi, 'getMapPlaceText')
    group.setLevels({ country: { adcode: '900002' } })
    form.setValue(form.entryById('text')!, 'Hauptstraße 1')
    await group.locateText()
    expect(search).not.toHaveBeenCalled()
  })
})
