/** The staff by their ids. Asked for when nobody has yet; a name that does not come is left out. */
import { useRootStore } from '@/store/root'
import { orNothing } from '@/util/requests'

export function useColleagues() {
  const root = useRootStore()
  const ready = orNothing(root.needUsers())
  const find = (id?: string) => root.userAllList.find(user => user.id === id)

  return { ready, find, nameOf: (id?: string): string => find(id)?.name ?? '' }
}
