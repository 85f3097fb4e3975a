/** Regions, and what the server knows of a point on the map. */
import type { Area } from '../admission.ts'
import { textOf, type Call, type Routes } from '../call.ts'
import { countries, landmarks, streetsOf, type PlaceSeed } from './seeds.ts'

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

type Landmark = (typeof landmarks)[number]

/** Good enough within a city. */
function distance(from: string, to: string): number {
  const [east, north] = [0, 1].map(axis => Number(from.split(',')[axis]) - Number(to.split(',')[axis]))
  return Math.hypot(east! * 0.86, north!)
}

const nearest = (location: string): Landmark[] =>
  [...landmarks].sort((a, b) => distance(location, a.location) - distance(location, b.location))

/** By a part of its name or address, or by a whole address that holds its street. */
const search = (keywords: string, places: Landmark[] = landmarks): Landmark[] =>
  places.filter(
    ({ name, address }) =>
      (name + address).includes(keywords) ||
      keywords.includes(name) ||
      keywords.includes(address.split(' ')[0]!),
  )

function describe({ query }: Call) {
  const [{ name, address, pname, cityname, adname, adcode }] = nearest(`${query.lng},${query.lat}`) as [
    Landmark,
  ]
  const formatted_address = pname + cityname + adname + address
  return {
    formatted_address,
    formatted_address_poi: formatted_address + name,
    addressComponent: { province: pname, city: cityname, district: adname, township: '城东街道', adcode },
  }
}

const NEARBY = 5

/** The portal asks under a path of its own. */
const routes = (path: string): Routes<Call> => ({
  [`GET ${path}/district/listDistrictTree`]: () => countries,
  [`GET ${path}/district/streetListByDistrictcode`]: ({ query }) => streetsOf(query.districtcode ?? ''),
  [`GET ${path}/common/getGaoDeKey`]: () => ({ mapType: 'gaode', h5Key: '', appKey: '' }),
  [`GET ${path}/common/getAddress`]: describe,
  [`GET ${path}/common/placeText`]: ({ query }) => search(query.keywords ?? ''),
  [`POST ${path}/common/around`]: ({ fields }) =>
    search(textOf(fields.keywords), nearest(textOf(fields.location))).slice(0, NEARBY),
})

export const places: Area = { staff: routes('/system'), members: routes('/system/member') }
