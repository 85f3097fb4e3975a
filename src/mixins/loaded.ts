/** What a screen shows of the server: loaded on opening, and anew each time the user comes back to it. */
import { shallowReactive } from 'vue'
import type { Envelope, HttpReply } from '@/common/reply'
import { onShow } from '@/shell/screen'

export type Reply<Data = unknown> = HttpReply<Data> | Envelope<Data>

export const bodyOf = <Data>(reply: Reply<Data>): Envelope<Data> =>
  reply.statusCode === undefined ? reply : reply.data

export function loadOnShow(load: () => unknown): void {
  let isOpening = true
  onShow(() => {
    if (!isOpening) void load()
    isOpening = false
  })
  void load()
}

export interface Loaded<Data> {
  /** The latest that arrived. It stands while more recent data is on its way. */
  data: Data | undefined
  state: 'loading' | 'ready' | 'failed'
  load: () => Promise<void>
}

/** Only the reply to the latest request counts. `keeps`: after a failure, what stands goes on to count. */
export function useLoaded<Data>(request: () => Promise<Reply<Data>>, { keeps = false } = {}): Loaded<Data> {
  let latest = 0

  const loaded: Loaded<Data> = shallowReactive({
    data: undefined,
    state: 'loading',
    async load() {
      const own = ++latest
      if (loaded.state === 'failed') loaded.state = 'loading'
      // the client tells of a lost line
      const body = await request().then(bodyOf, () => null)
      if (own !== latest) return
      if (body?.code === 200) {
        loaded.data = body.data ?? undefined
        loaded.state = 'ready'
      } else if (!keeps || !loaded.data) loaded.state = 'failed'
    },
  })
  loadOnShow(loaded.load)
  return loaded
}
