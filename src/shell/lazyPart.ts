import { defineAsyncComponent, onMounted, type AsyncComponentLoader, type Component } from 'vue'

const RETRY_DELAY = 3000

/**
 * A part of a screen that comes after it, and is asked for again for as long as there is no network. `meanwhile`
 * keeps its place. A part that this browser can't read breaks, for the components above to deal with.
 */
export const lazyPart = <Part extends Component>(
  loader: AsyncComponentLoader<Part>,
  meanwhile?: Component,
): Part =>
  defineAsyncComponent({
    loader,
    loadingComponent: meanwhile,
    delay: 0,
    onError(error, retry, fail) {
      if (error instanceof SyntaxError) return fail()
      setTimeout(retry, RETRY_DELAY)
    },
  })

/** One that is opened later, where there may be no network by then: it comes along with what opens it. */
export function partAtHand<Part extends Component>(
  loader: AsyncComponentLoader<Part>,
  meanwhile?: Component,
): Part {
  onMounted(() => void loader().catch(() => undefined))
  return lazyPart(loader, meanwhile)
}
