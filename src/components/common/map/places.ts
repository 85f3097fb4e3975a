/** What the server knows of places: what lies at a point, what around it, and what under a name. */
import { apiFor } from '@/api/asker'
import type { Envelope } from '@/common/reply'
import { useAsker } from '@/util/asker'
import type { MapPoint } from '@/util/map'

const textFields = [
  'name',
  'address',
  'location',
  'pname',
  'cityname',
  'adname',
  'pcode',
  'adcode',
  'countrycode',
] as const

type PlaceTexts = Record<(typeof textFields)[number], string>

/** A place on the map. What is not known of it is an empty text. */
export interface FoundPlace extends PlaceTexts {
  /** GCJ-02. */
  longitude: number
  latitude: number
}

type Raw = Partial<Record<string, unknown>>

/** The map service sends an empty list for a text that it lacks. */
const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')

/** The address within its district. */
const streetAddress = ({ pname, cityname, adname }: PlaceTexts, address: string): string =>
  [pname, cityname, adname].reduce(
    (rest, region) => (region && rest.startsWith(region) ? rest.slice(region.length) : rest),
    address,
  )

function toPlace(raw: Raw, { lng, lat }: MapPoint): FoundPlace {
  const texts = Object.fromEntries(textFields.map(field => [field, textOf(raw[field])])) as PlaceTexts
  return { ...texts, address: streetAddress(texts, texts.address), longitude: lng, latitude: lat }
}

/** What stands nowhere is left out. */
const readPlaces = ({ success, data }: Envelope<unknown>): FoundPlace[] =>
  (success === 0 && Array.isArray(data) ? (data as Raw[]) : []).flatMap(raw => {
    const [lng, lat] = textOf(raw.location).split(',').map(Number)
    return lng && lat ? toPlace(raw, { lng, lat }) : []
  })

const locationOf = ({ lng, lat }: MapPoint) => `${lng},${lat}`

export function usePlaces() {
  const api = apiFor(useAsker())

  const searchPlaces = async (keywords: string): Promise<FoundPlace[]> =>
    readPlaces(await api.getMapPlaceText({ keywords }))

  const placesAround = async (point: MapPoint, keywords = ''): Promise<FoundPlace[]> =>
    readPlaces(await api.aroundLocation({ location: locationOf(point), keywords }))

  /** A point of which nothing is known is a place too. */
  async function placeAt(point: MapPoint): Promise<FoundPlace> {
    const { data } = await api.getAddress(point)
    const { formatted_address: address = '', formatted_address_poi = '', addressComponent } = data ?? {}
    const { province, city, district, adcode = '' } = addressComponent ?? {}
    const name = formatted_address_poi.startsWith(address) ? formatted_address_poi.slice(address.length) : ''
    // the first two digits of a district's code are those of its province
    const pcode = adcode && `${adcode.slice(0, 2)}0000`
    const region = { adcode, pcode, pname: province, cityname: city, adname: district }
    return toPlace({ name, address, location: locationOf(point), ...region }, point)
  }

  return { searchPlaces, placesAround, placeAt }
}
