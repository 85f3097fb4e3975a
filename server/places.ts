/** Regions, and what the server knows of a point on the map. */
import type { Routes } from './call.ts'
import { countries, streetsOf, type PlaceSeed } from './seeds/places.ts'

const names = new Map<string, string>()
function learn(places: PlaceSeed[]) {
  for (const { adcode, name, district = [] } of places) {
    names.set(adcode, name)
    learn(district)
  }
}
learn(countries)

export const regionName = (adcode: string): string =>
  names.get(adcode) ?? streetsOf(adcode.slice(0, 6)).find(street => street.adcode === adcode)?.name ?? ''

const landmarks = [
  {
    name: '青屿自动化',
    location: '120.212,30.208',
    adname: '滨江区',
    address: '江陵路 1760 号',
    adcode: '330108',
  },
  {
    name: '江陵路地铁站',
    location: '120.216,30.205',
    adname: '滨江区',
    address: '江陵路与江南大道交叉口',
    adcode: '330108',
  },
  {
    name: '钱塘智造园',
    location: '120.351,30.299',
    adname: '钱塘区',
    address: '文渊北路 88 号',
    adcode: '330114',
  },
  {
    name: '萧山科创中心',
    location: '120.266,30.184',
    adname: '萧山区',
    address: '市心北路 857 号',
    adcode: '330109',
  },
].map(place => ({ ...place, pname: '浙江省', cityname: '杭州市', pcode: '330000' }))

export const placeRoutes: Routes = {
  'GET /system/district/listDistrictTree': () => countries,
  'GET /system/district/streetListByDistrictcode': ({ query }) => streetsOf(query.districtcode ?? ''),
  'GET /system/common/getGaoDeKey': () => ({ mapType: 'gaode', h5Key: '', appKey: '' }),
  'GET /system/common/getAddress': () => ({
    formatted_address: '浙江省杭州市滨江区江陵路 1760 号',
    formatted_address_poi: '浙江省杭州市滨江区江陵路 1760 号青屿自动化',
    addressComponent: {
      province: '浙江省',
      city: '杭州市',
      district: '滨江区',
      township: '城东街道',
      adcode: '330108',
    },
  }),
  'GET /system/common/placeText': ({ query: { keywords = '' } }) => {
    const found = landmarks.filter(
      ({ name, address }) => keywords.includes(name) || (name + address).includes(keywords),
    )
    return found.length ? found : landmarks
  },
}
