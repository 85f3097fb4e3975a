/** Whom a staff picker offers, by department. */
import type { Branch, UserRow } from '@/api/types'
import { filterOrganize, type PeopleFilter } from '@/mixins/people/filterOrganize'
import { findTreeNodeById, listToTreePC, type Tree } from '@/util/tree'

export type BranchNode = Tree<Branch>

export interface Colleague extends UserRow {
  /** A second form of the name, to search by. */
  nameLower?: string
}

export interface Staff {
  /** The departments at the top, with those below them. */
  tree: BranchNode[]
  /** Every department, also one that hangs under none of the tree. */
  branches: Branch[]
  /** Everybody who can be chosen, once. */
  users: Colleague[]
}

export const nobody: Staff = { tree: [], branches: [], users: [] }

/** Members without a record to show are nobody to choose. */
export const membersOf = (branches: Branch[]): Colleague[] =>
  branches
    .flatMap(({ userBranchVoList }) => userBranchVoList ?? [])
    .flatMap(({ userId, userFormValueVo }) => (userFormValueVo ? { ...userFormValueVo, id: userId } : []))

const once = (users: Colleague[]): Colleague[] => [...new Map(users.map(user => [user.id, user])).values()]

export const staffOf = (branches: Branch[], users = once(membersOf(branches))): Staff => ({
  tree: listToTreePC(branches) ?? [],
  branches,
  users,
})

export const isLimited = ({ user, branch, role }: PeopleFilter): boolean =>
  [user, branch, role].some(ids => ids?.length)

/** The part of the staff that a limit names; its departments stand side by side. */
export function limitedStaff(branches: Branch[], limit: PeopleFilter): Staff {
  const offered = filterOrganize(branches, limit)
  return { tree: offered, branches: offered, users: once(membersOf(offered)) }
}

export const findBranch = ({ tree, branches }: Staff, id: string): BranchNode | undefined =>
  findTreeNodeById(tree, id) ?? branches.find(branch => branch.id === id)

/** The members of a department and of all below it, level by level. */
export function idsBelow(branch: BranchNode): string[] {
  const branches = [branch]
  // the list grows while it is walked along
  for (const { children = [] } of branches) branches.push(...children)
  return membersOf(branches).map(({ id }) => id)
}

/**
 * What a picker reports. Of one: the id, the name, and the department that was opened last or "all". Of
 * several: the ids in the order in which they were chosen, the joined names, and the records.
 */
export type StaffChoice<Multiple extends boolean> = [
  id: Multiple extends true ? string[] : string,
  name: string,
  detail: Multiple extends true ? UserRow[] : string,
]
