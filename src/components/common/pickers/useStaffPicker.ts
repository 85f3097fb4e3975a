/** What a staff picker shows and what is chosen in it, from one opening to the next. */
import { computed, shallowRef } from 'vue'
import { findBranch, idsBelow, membersOf, nobody, type BranchNode, type Colleague, type Staff } from './staff'
import { useSelection } from './useSelection'

export interface StaffPickerOptions {
  /** The ids that the host holds. */
  given: readonly string[]
  multiple?: boolean
  /** Everybody stands at the top from the start, beside the departments. */
  listsEverybody?: boolean
  /** Departments can be searched too, and people by the second form of their name. */
  searchesBranches?: boolean
}

/** The department of those who were found among everybody. */
const EVERYWHERE = 'all'

export function useStaffPicker(options: () => StaffPickerOptions) {
  const staff = shallowRef<Staff>(nobody)
  const { ids, records, names, isChosen, choose, restore } = useSelection({
    items: () => staff.value.users,
    given: () => options().given,
    multiple: () => Boolean(options().multiple),
  })

  const search = shallowRef('')
  /** The departments that were opened, from the top down. */
  const path = shallowRef<BranchNode[]>([])
  const branch = computed(() => path.value.at(-1))
  /** Opened last; going back up does not change it. */
  const branchId = shallowRef(EVERYWHERE)
  const hasReturned = shallowRef(false)

  function isFound({ name, nameLower }: Colleague): boolean {
    const texts = options().searchesBranches ? [name, nameLower] : [name]
    return texts.some(text => text?.includes(search.value))
  }

  const branches = computed(() => {
    const level = branch.value ? (branch.value.children ?? []) : staff.value.tree
    return options().searchesBranches ? level.filter(({ name }) => name?.includes(search.value)) : level
  })

  const users = computed(() => {
    if (branch.value) return membersOf([branch.value]).filter(isFound)
    // the departments may not have come
    const isFlat = options().listsEverybody || !staff.value.tree.length
    const hasEverybody = isFlat || hasReturned.value || search.value
    return hasEverybody ? staff.value.users.filter(isFound) : []
  })

  /** Begins with what the host holds. */
  function start(ownBranch = ''): void {
    restore()
    hasReturned.value = false
    path.value = []
    branchId.value = ownBranch || EVERYWHERE
  }

  /** Shows the staff, from the department where the chosen one was found. */
  function offer(offered: Staff): void {
    staff.value = offered
    const own = branchId.value !== EVERYWHERE && findBranch(offered, branchId.value)
    path.value = own ? [own] : []
  }

  function openBranch(opened: BranchNode): void {
    path.value = [...path.value, opened]
    branchId.value = opened.id
  }

  /** False at the top, where going back leaves the picker. */
  function goUp(): boolean {
    if (!branch.value) return false
    path.value = path.value.slice(0, -1)
    hasReturned.value = true
    return true
  }

  function stateOf(node: BranchNode): 'none' | 'part' | 'all' {
    const below = idsBelow(node)
    const count = below.filter(isChosen).length
    if (!count) return 'none'
    return count === below.length ? 'all' : 'part'
  }

  const remove = (removed: readonly string[]) => {
    ids.value = ids.value.filter(id => !removed.includes(id))
  }

  /** Takes out a department whose people are all chosen, and puts in any other. */
  function toggleBranch(node: BranchNode): void {
    if (stateOf(node) === 'all') remove(idsBelow(node))
    else ids.value = [...new Set([...ids.value, ...idsBelow(node)])]
  }

  const isEverybodyChosen = computed(
    () => ids.value.length > 0 && ids.value.length === staff.value.users.length,
  )

  function toggleEverybody(): void {
    ids.value = isEverybodyChosen.value ? [] : staff.value.users.map(({ id }) => id)
  }

  return {
    staff,
    ids,
    records,
    names,
    isChosen,
    choose,
    remove,
    search,
    branch,
    branchId,
    branches,
    users,
    start,
    offer,
    openBranch,
    goUp,
    stateOf,
    toggleBranch,
    isEverybodyChosen,
    toggleEverybody,
  }
}
