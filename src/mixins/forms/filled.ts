/** What a form needs from the server before it can be shown. */
import { shallowRef } from 'vue'
import { bodyOf, type Reply } from '@/mixins/server/loaded'

export type FormState = 'loading' | 'ready' | 'failed'

/** `fill` takes over what came. Without a request, as for a new record, the form is ready at once. */
export function useFilled<Data>(request: (() => Promise<Reply<Data>>) | '', fill: (data: Data) => unknown) {
  const state = shallowRef<FormState>(request ? 'loading' : 'ready')

  async function load(): Promise<void> {
    if (!request) return
    state.value = 'loading'
    try {
      const { data } = bodyOf(await request())
      if (!data) throw new Error('The form did not come')
      await fill(data)
      state.value = 'ready'
    } catch {
      // the client has told the user, who may try again
      state.value = 'failed'
    }
  }
  void load()

  return { state, load }
}
