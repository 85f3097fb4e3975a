/** Choosing a place: where the pin stands, what is found there, and which of it is wanted. */
import { shallowReactive } from 'vue'
import { onReturn } from '@/mixins/server/loaded'
import { phone } from '@/shell/phone'
import { latestOnly, orNothing, type LoadState } from '@/util/requests'
import type { MapPosition } from './mapItems'
import { usePlaces, type FoundPlace } from './places'

/** The place to begin with. */
export interface StartPlace extends Partial<MapPosition> {
  address?: string
  name?: string
  /** Where the phone had found the user, to which the map can return. */
  latitudeInitialize?: number | string
  longitudeInitialize?: number | string
  /** Searched for while there is no position. */
  addressInitialize?: string
}

export interface PickerSettings {
  start: StartPlace
  /** Looks for names everywhere, not first around the pin. */
  searchAll: boolean
}

interface PickerState {
  /** Under the pin. */
  centre?: MapPosition
  places: FoundPlace[]
  chosen?: FoundPlace
  progress: LoadState
}

const LOCATING_TIME = 5000

export function usePointPicker({ start, searchAll }: PickerSettings) {
  const { searchPlaces, placesAround, placeAt } = usePlaces()
  const state = shallowReactive<PickerState>({ places: [], progress: 'loading' })

  const newRequest = latestOnly()
  let repeat = () => {}

  /** Lists what is found, unless the user has gone on to something else. */
  async function list(find: () => Promise<FoundPlace[]>, then: (places: FoundPlace[]) => void = () => {}) {
    const isLatest = newRequest()
    repeat = () => void list(find, then)
    state.progress = 'loading'
    const places = await orNothing(find())
    if (!isLatest()) return
    state.progress = places ? 'ready' : 'failed'
    state.places = places ?? []
    if (places) then(places)
  }

  function choose(place?: FoundPlace): void {
    state.chosen = place
    state.centre = place ?? state.centre
  }

  /** The point itself comes first, then what lies around it. */
  function moveTo(position: MapPosition): void {
    const point = { lng: Number(position.longitude), lat: Number(position.latitude) }
    state.centre = position
    state.chosen = undefined
    void list(
      async () => {
        const nearby = orNothing(placesAround(point))
        const here = await placeAt(point)
        return [here, ...((await nearby) ?? []).filter(({ name }) => name !== here.name)]
      },
      ([here]) => (state.chosen = here),
    )
  }

  async function find(keywords: string): Promise<FoundPlace[]> {
    const { longitude, latitude } = state.centre ?? {}
    const near =
      searchAll || !latitude
        ? []
        : await placesAround({ lng: Number(longitude), lat: Number(latitude) }, keywords)
    return near.length ? near : searchPlaces(keywords)
  }

  function search(keywords: string): void {
    if (keywords)
      void list(
        () => find(keywords),
        ([first]) => choose(first),
      )
    else if (state.centre) moveTo(state.centre)
  }

  async function locate(): Promise<void> {
    const isLatest = newRequest()
    const position = await orNothing(phone.getPosition(LOCATING_TIME))
    if (!isLatest()) return
    if (position) moveTo(position)
    else state.progress = 'ready'
  }

  /** Back to where the user was found. */
  function reset(): void {
    const { latitudeInitialize, longitudeInitialize, latitude, longitude } = start
    if (latitudeInitialize && longitudeInitialize)
      moveTo({ latitude: latitudeInitialize, longitude: longitudeInitialize })
    else if (latitude && longitude) moveTo({ latitude, longitude })
    else void locate()
  }

  function begin(): void {
    const { latitude, longitude, addressInitialize } = start
    if (latitude && longitude) moveTo({ latitude, longitude })
    else if (addressInitialize)
      void list(
        () => searchPlaces(addressInitialize),
        ([first]) => (first ? choose(first) : void locate()),
      )
    else void locate()
  }
  begin()
  // what lies around was lost, or there is nothing: nobody has chosen from it
  onReturn(() => state.places.length < 2 && repeat())

  return { state, choose, moveTo, search, reset, retry: () => repeat() }
}
