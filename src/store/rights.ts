import { useRootStore } from './root'

/** Whether the signed-in user holds a right, such as `crm` or `crm/clue/clue:add`. */
export function jurisdiction(right: string): boolean {
  const { authList } = useRootStore()
  return authList === 'all' || authList.includes(right)
}
