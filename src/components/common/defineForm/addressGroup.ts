/** The parts of an address, which fill each other: its levels, the text below them, and the point on the map. */
import { computed } from 'vue'
import { apiFor } from '@/api/asker'
import type { MapAddress, RegionNode } from '@/api/types'
import { findRegion, namesOf, useAddressLevels, type ChosenLevels } from '@/mixins/forms/addressLevels'
import type { FormEntry } from '@/mixins/forms/definedForm'
import { useObjection, useSavesWaitFor } from '@/mixins/server/unfinished'
import { showModal } from '@/shell/feedback'
import { useNonReactiveDataStore } from '@/store/nonReactiveData'
import { useAsker, type Asker } from '@/util/asker'
import { addressLevels, type AddressLevel } from '@/util/defineForm/model'
import { latestOnly, orNothing } from '@/util/requests'
import { useEditor } from './editor'

/** A place as the location field hands it over. */
export interface PlacePoint {
  lat?: string | number
  lng?: string | number
  address?: string
  name?: string
  /** Longitude and latitude, with a comma between them or as a list. */
  location?: string | (string | number)[]
  /** Codes of the district, of the province and, outside China, of the country. */
  adcode?: string
  pcode?: string
  countrycode?: string
}

/** A place that a search by text has found. */
interface FoundPlace extends PlacePoint {
  pname?: string
  cityname?: string
  adname?: string
}

const CHINA = '100000'

const coordinates = ({ location = '' }: PlacePoint) => [location].flat().join(',').split(',')

export function useAddressGroup(entries: () => FormEntry[]) {
  const { form, recalculate } = useEditor()
  const savesWaitFor = useSavesWaitFor()
  const stopSave = useObjection()
  const store = useNonReactiveDataStore()
  const asker = useAsker()
  const { withNames } = useAddressLevels()

  const entryOf = (formType: string) => entries().find(entry => entry.formType === formType)
  /** Those among the given fields that are still to come are not missing. */
  const awaited = <Value>(formTypes: readonly string[], work: Promise<Value>): Promise<Value> =>
    savesWaitFor(
      form.expect(
        formTypes.flatMap(formType => entryOf(formType) ?? []),
        work,
      ),
    )
  const levels = computed(() =>
    addressLevels.filter(level => {
      const entry = entryOf(level)
      return entry && entry.show !== false
    }),
  )
  const regionName = computed(
    () =>
      levels.value
        .map(level => entryOf(level)!.filedData)
        .map(({ oldName, name }) => oldName || name)
        .join('/') || '国家/省/市/区',
  )
  /** The record came with the names of what it holds, unless it holds bare codes. */
  function regionIn(entry: FormEntry): Partial<RegionNode> {
    const adcode = String(form.countedValue(entry))
    const { stored, storedName } = entry
    return String(stored) === adcode && storedName !== adcode ? { adcode, name: storedName } : { adcode }
  }
  const chosen = computed(() =>
    withNames(Object.fromEntries(levels.value.map(level => [level, regionIn(entryOf(level)!)]))),
  )

  function setLevels(regions: ChosenLevels): void {
    for (const level of levels.value) form.setValue(entryOf(level)!, regions[level]?.adcode ?? '')
    void recalculate()
  }

  function setLocation(place: object): void {
    const entry = entryOf('location')
    if (entry) form.setValue(entry, place)
  }

  /** The levels in which a point lies, as far as they are known. */
  async function levelsAt(point: PlacePoint): Promise<ChosenLevels> {
    const country = findRegion(store.regions, point.countrycode || CHINA)
    const province = findRegion(country?.district, point.pcode)
    const city = province?.district?.find(({ district }) => findRegion(district, point.adcode))
    const district = findRegion(city?.district, point.adcode)
    const street =
      district && levels.value.includes('street') ? await streetAt(point, district.adcode) : undefined
    return { country, province, city, district, street }
  }

  async function streetAt(point: PlacePoint, district: string) {
    const [lng, lat] = coordinates(point)
    const [streets, { success, data }] = await Promise.all([
      store.getStreetListByDistrictcode(district, asker),
      apiFor(asker).getAddress<MapAddress>({ lng, lat }),
    ])
    return success === 0 ? streets.find(({ name }) => name === data?.addressComponent?.township) : undefined
  }

  const newPick = latestOnly()

  /** Levels that were chosen otherwise are overwritten only when the user agrees. */
  async function moveLevels(point: PlacePoint): Promise<void> {
    const isLatest = newPick()
    const found = await awaited(levels.value, levelsAt(point))
    if (!isLatest()) return
    const differs = (level: AddressLevel) => {
      const [held, other] = [chosen.value[level]?.adcode, found[level]?.adcode]
      return Boolean(held && other && held !== other)
    }
    const isOther = levels.value.some(differs)
    // a save that is under way would be ahead of the answer
    if (isOther) stopSave('请确认地址后再提交')
    const agreed =
      !isOther ||
      (await showModal({
        title: '提示',
        content: `是否用详细地址覆盖${regionName.value}？`,
        confirmText: '确定',
        cancelText: '取消',
      }))
    const known = Object.fromEntries(Object.entries(found).filter(([, region]) => region))
    if (agreed) setLevels({ ...chosen.value, ...known })
  }

  /** A place was chosen on the map. */
  function takePlace(point: PlacePoint): void {
    if (!point.lat) return
    const { address = '', name = '' } = point
    const text = entryOf('text')
    const written = address === name ? address : address + name
    if (text && written) form.setValue(text, written)
    if (point.location) {
      void orNothing(moveLevels(point))
      const [lng = '', lat = ''] = coordinates(point)
      setLocation({ lng, lat, address, name })
    }
    void recalculate()
  }

  const newSearch = latestOnly()

  /** The user has written the detailed address: the point follows it, within China. */
  async function locateText(): Promise<void> {
    const text = entryOf('text')?.defineFormContent
    const { adcode = '' } = chosen.value.country ?? {}
    if (text && (!adcode || adcode === CHINA)) {
      const isLatest = newSearch()
      const place = await searchPlace([...namesOf(chosen.value), text].join(''), asker).catch(error =>
        console.error('地址联想查询失败:', error),
      )
      if (place && isLatest()) setLocation(place)
    }
    void recalculate()
  }

  return {
    levels,
    regionName,
    chosen,
    setLevels,
    takePlace,
    locateText: () => awaited(['location'], locateText()),
  }
}

/** Nothing when the search failed, an empty place when it found none. */
async function searchPlace(keywords: string, asker: Asker): Promise<object | undefined> {
  const { success, data } = await apiFor(asker).getMapPlaceText<FoundPlace[]>({ keywords })
  if (success !== 0) return undefined
  const found = data?.find(({ location }) => typeof location === 'string' && location.includes(','))
  if (!found) return {}
  const { pname = '', cityname = '', adname = '', address = '', name = '' } = found
  const [lng, lat] = coordinates(found)
  return { lng, lat, address: pname + cityname + adname + (address === adname ? '' : address), name }
}
