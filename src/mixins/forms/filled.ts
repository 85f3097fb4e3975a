/** What a form needs from the server before it can be shown. */
import { provide, shallowRef, type InjectionKey, type ShallowRef } from 'vue'
import { bodyOf, bySuccess, hasWorked, Refused, type Reply } from '@/common/reply'
import { reportMistake, type LoadState } from '@/util/requests'

/** Why the server refused it, in its own words, for the frame of the form. */
export const refusalKey: InjectionKey<ShallowRef<string | undefined>> = Symbol('refusal')

/** A part of a reply without which there is no form. */
export function needed<Part>(part: Part | null | undefined): Part {
  if (!part) throw new Error('The form did not come')
  return part
}

/** `fill` takes over what came. Without a request, as for a new record, the form is ready at once. */
export function useFilled<Data>(request: (() => Promise<Reply<Data>>) | '', fill: (data: Data) => unknown) {
  const state = shallowRef<LoadState>(request ? 'loading' : 'ready')
  const refusal = shallowRef<string>()
  provide(refusalKey, refusal)

  async function load(): Promise<void> {
    if (!request) return
    state.value = 'loading'
    refusal.value = undefined
    try {
      const reply = bodyOf(await request())
      const { data, msg } = reply
      if (!hasWorked(reply) && !bySuccess(reply)) refusal.value = msg
      await fill(needed(data))
      state.value = 'ready'
    } catch (error) {
      if (error instanceof Refused) refusal.value = error.message
      reportMistake(error)
      // the client has told the user, who may try again
      state.value = 'failed'
    }
  }
  void load()

  return { state, refusal, load }
}
