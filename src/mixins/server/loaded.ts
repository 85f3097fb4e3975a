/** What a screen shows of the server: loaded on opening, and anew each time the user comes back to it. */
import {
  computed,
  inject,
  nextTick,
  onMounted,
  shallowReactive,
  shallowRef,
  watch,
  type Ref,
  type WatchSource,
} from 'vue'
import { bodyOf, hasWorked, isAnswer, isKeptOut, Refused, type Envelope, type Reply } from '@/common/reply'
import { t } from '@/config/i18n'
import { onShow, screenKey } from '@/shell/screen'
import { runHooks, waitOnTop } from '@/shell/stack'
import { jurisdiction } from '@/store/rights'
import { latestOnly, orNothing, type LoadState } from '@/util/requests'
import { showRefusal } from '@/util/toasts'
import { isBeforeRemoval, isBeforeWriting, moment } from './moments'

/** For whoever can't do without it: a refusal is no empty answer. */
export function dataOf<Data>(reply: Reply<Data>): Data | undefined {
  const body = bodyOf(reply)
  if (!hasWorked(body)) throw new Refused(body.msg)
  return body.data ?? undefined
}

/** The rows of a reply, each as the screen needs it. */
export async function readRows<Sent, Row>(
  request: Promise<Reply<Sent[]>>,
  read: (row: Sent) => Row,
): Promise<Envelope<Row[]>> {
  const { data, ...envelope } = bodyOf(await request)
  return { ...envelope, data: data?.map(read) }
}

/** Runs each time the user comes back to the screen, not when it opens. */
export function onReturn(hook: () => unknown): void {
  let isOpening = true
  onShow(() => {
    if (!isOpening) void hook()
    isOpening = false
  })
  // a login may have covered it before it was ever seen
  onMounted(() => nextTick(() => (isOpening = false)))
}

/** Asks again for what has failed. */
export const retryOnReturn = (loaded: () => Loaded<unknown>): void =>
  onReturn(() => loaded().state === 'failed' && loaded().load())

export function loadOnShow(load: () => unknown): void {
  onReturn(load)
  void load()
}

/** Loads all of it anew, as if the user had come back to the screen. */
export function useReload(): () => void {
  const screen = inject(screenKey)!
  return () => void runHooks(screen, 'show')
}

export interface Loaded<Data> {
  /** The latest that arrived. It stands while more recent data is on its way. */
  data: Data | undefined
  state: LoadState
  /** Why the server refused it, in its own words. */
  refusal?: string
  load: () => Promise<void>
}

/** Knows how old it is. */
export interface Loadable<Data> extends Loaded<Data> {
  /** The moment at which that was asked for which stands. */
  askedAt: number
  /**
   * As it is now, for whoever changes it: where something was written since it was asked for, it is read anew under
   * the mask. Nothing when that fails, and the user is told; nor once another screen has come to the top.
   */
  now: () => Promise<Data | undefined>
}

interface LoadOptions {
  /** After a failure, what stands goes on to count, unless it has gone with a record that was removed. */
  keeps?: boolean
  /** How the endpoint tells that it worked; where it has a way of its own. */
  succeeded?: (body: Envelope) => boolean
}

interface ShowOptions extends Pick<LoadOptions, 'succeeded'> {
  /** Not anew once it has come: whoever changes it tells. */
  once?: boolean
  /** A right that the user needs; it may become known after the screen has opened. */
  right?: string
}

/** Data that is loaded when told to. Only the reply to the latest request counts. */
export function loadable<Data>(
  request: () => Promise<Reply<Data>>,
  { keeps, succeeded = hasWorked }: LoadOptions = {},
): Loadable<Data> {
  const newRequest = latestOnly()
  /** The latest one, until its answer has come. */
  let reading: { askedAt: number; end: Promise<void> } | undefined
  let refused: Envelope | undefined

  async function read(askedAt: number): Promise<void> {
    const isLatest = newRequest()
    if (loaded.state === 'failed') loaded.state = 'loading'
    // the client tells of a lost connection
    const body = await orNothing(request().then(bodyOf))
    if (!isLatest()) return
    reading = undefined
    refused = undefined
    if (body && succeeded(body)) {
      Object.assign(loaded, { data: body.data ?? undefined, state: 'ready', askedAt })
      return
    }
    refused = body
    const isGone = body && isAnswer(body) && !isKeptOut(body) && isBeforeRemoval(loaded.askedAt)
    if (keeps && loaded.state === 'ready' && !isGone) return
    if (isGone) loaded.data = undefined
    loaded.refusal = body?.msg
    loaded.state = 'failed'
  }

  const isNow = () => loaded.state === 'ready' && !isBeforeWriting(loaded.askedAt)

  async function catchUp(): Promise<void> {
    if (!reading || isBeforeWriting(reading.askedAt)) void loaded.load()
    // the screen may ask once more meanwhile
    while (reading) await reading.end
  }

  const loaded: Loadable<Data> = shallowReactive({
    data: undefined,
    state: 'loading',
    askedAt: 0,
    load() {
      const askedAt = moment()
      reading = { askedAt, end: read(askedAt) }
      return reading.end
    },
    async now() {
      if (isNow()) return loaded.data
      if (!(await waitOnTop(t('common.loading'), catchUp))) return undefined
      if (isNow()) return loaded.data
      if (refused) showRefusal(refused)
      return undefined
    },
  })
  return loaded
}

/**
 * Loaded whenever the screen is shown, unless told otherwise. The question stays the same, and so what stands goes
 * on to count when asking again fails.
 */
export function useLoaded<Data>(
  request: () => Promise<Reply<Data>>,
  { once, right = '', ...options }: ShowOptions = {},
): Loadable<Data> {
  const isAllowed = () => !right || jurisdiction(right)
  const loaded = loadable(request, { ...options, keeps: true })
  const load = () => isAllowed() && loaded.load()
  void load()
  if (once) retryOnReturn(() => loaded)
  else onReturn(load)
  watch(isAllowed, allowed => allowed && loaded.load())
  return loaded
}

/** Asked for whenever `question` changes: only what answered the same one stands while it is asked again. */
export function useAnswer<Data>(
  question: WatchSource<unknown> | WatchSource<unknown>[],
  request: () => Promise<Reply<Data>>,
  { isOpen = true }: { /** The first question is there already. */ isOpen?: boolean } = {},
): Loaded<Data> {
  const loaded = loadable(request, { keeps: true })
  watch(
    question,
    () => {
      Object.assign(loaded, { data: undefined, state: 'loading' })
      void loaded.load()
    },
    { immediate: isOpen },
  )
  return loaded
}

/** For what a store keeps once it has come. `ask` leaves alone what is there, and fails where nothing was told. */
export function useKept(isKnown: () => boolean, ask: () => Promise<unknown>) {
  const asked = shallowRef<LoadState>('loading')
  const state = computed((): LoadState => (isKnown() ? 'ready' : asked.value))

  async function load(): Promise<void> {
    asked.value = 'loading'
    const hasCome = await orNothing(ask().then(() => true))
    asked.value = hasCome ? 'ready' : 'failed'
  }

  return { state, load }
}

/** What counts of a list: nothing, once it could not be loaded. */
export const rowsOf = <Row>({ state, data }: Loaded<Row[]>): Row[] => (state === 'ready' && data ? data : [])

/** What the server has no more leaves the list at once, also where it can't be read anew. */
export function dropRow<Row>(list: Loaded<Row[]>, isGone: (row: Row) => boolean): void {
  list.data = list.data?.filter(row => !isGone(row))
}

/** Nothing while it is not known. */
export const countOf = (list: Loaded<unknown[]>): number | undefined =>
  list.state === 'ready' ? rowsOf(list).length : undefined

/**
 * What belongs to a choice: nothing while there is none, and loaded anew with each. A late reply is dropped. Only what
 * has failed is asked for again when the user comes back.
 */
export function useLoadedFor<Data>(
  choice: () => string | undefined,
  request: (id: string) => Promise<Reply<Data>>,
  options?: LoadOptions,
): Readonly<Ref<Loadable<Data>>> {
  const loaded = shallowRef<Loadable<Data>>() as Ref<Loadable<Data>>

  function start(id = ''): void {
    loaded.value = loadable(() => request(id), options)
    if (id) void loaded.value.load()
    else loaded.value.state = 'ready'
  }
  watch(choice, start, { immediate: true, flush: 'sync' })
  retryOnReturn(() => loaded.value)
  return loaded
}
