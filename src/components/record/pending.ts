/** Whether the record of a detail screen is still on its way: until then the parts of its card draw their shape. */
import { inject, provide, type InjectionKey } from 'vue'

const pendingKey: InjectionKey<() => boolean> = Symbol('pending')

export const providePending = (isPending: () => boolean): void => provide(pendingKey, isPending)

export const usePending = (): (() => boolean) => inject(pendingKey, () => false)
