/** What is done to a record for a colleague, who is chosen first. */
import { shallowReactive } from 'vue'
import type { RecordActions, RecordOperation } from '@/mixins/server/recordActions'

export interface Colleague {
  id: string
  name: string
}

export function useHandOver(start: RecordActions['start']) {
  let wanted: RecordOperation<Colleague> | undefined

  const picking = shallowReactive({
    show: false,
    title: '',
    /** Stands when the picker opens again. */
    colleague: undefined as Colleague | undefined,
    close: () => void (picking.show = false),
    choose(id: string, name: string): void {
      picking.close()
      picking.colleague = { id, name }
      if (wanted) void start(wanted, picking.colleague)
    },
  })

  function handOver(title: string, operation: RecordOperation<Colleague>): void {
    wanted = operation
    Object.assign(picking, { title, show: true })
  }

  return { picking, handOver }
}
