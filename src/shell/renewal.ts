/** A renewed app no longer has the files of the one that runs: then only a fresh start helps. */
import { showModal } from './feedback'

export const isServerThere = (): Promise<boolean> =>
  fetch(location.pathname, { cache: 'no-store' }).then(
    reply => reply.ok,
    () => false,
  )

export async function offerFreshStart(): Promise<void> {
  const agreed = await showModal({
    content: '应用可能已更新，重新打开后才能继续。未保存的内容会丢失。',
    confirmText: '重新打开',
  })
  if (agreed) location.reload()
}

/** Whoever has declined goes on with what is there. */
let wasOffered = false

/** For one part of the app: to be called whenever it did not come. The user is asked once, whatever is missing. */
export function countMisses(): () => Promise<void> {
  let misses = 0
  return async () => {
    if (wasOffered || !(await isServerThere()) || ++misses < 2 || wasOffered) return
    wasOffered = true
    await offerFreshStart()
  }
}
