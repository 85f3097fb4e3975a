/** The password that a login screen fills in for its user. */
import { secureStore } from '@/shell/secureStore'
import type { Asker } from '@/util/asker'

const names: Record<Asker, string> = { staff: 'password', member: 'member-password' }

export const rememberedPassword = (asker: Asker) => ({
  get: () => secureStore.get(names[asker]),
  keep: (password: string) => secureStore.set(names[asker], password),
  /** It has been changed, or the phone number that it belongs to. */
  forget: () => secureStore.remove(names[asker]),
})
