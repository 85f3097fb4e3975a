import type { Branch, BranchMember } from '@/api/types'

/** Ids of what a people picker offers. */
export interface PeopleFilter {
  branch?: string[]
  user?: string[]
  role?: string[]
}

export interface NamedMember extends BranchMember {
  name: string
}

export interface OfferedBranch extends Branch {
  userBranchVoList: NamedMember[]
}

/**
 * The departments that a people picker offers: those of the filter with all their members, of the others the
 * members that the filter names, by person or by role. Without a filter, everybody.
 */
export function filterOrganize(
  branches: Branch[],
  { branch = [], user = [], role = [] }: PeopleFilter,
): OfferedBranch[] {
  const isOpen = !branch.length && !user.length && !role.length
  const isNamed = ({ userId, userFormValueVo }: BranchMember) =>
    user.includes(userId) || role.includes(userFormValueVo.roleId ?? '')

  return branches.flatMap(department => {
    const isWhole = isOpen || branch.includes(department.id)
    const members = (department.userBranchVoList ?? [])
      .filter(member => isWhole || isNamed(member))
      .map(member => ({ ...member, name: member.userFormValueVo.name }))
    return isWhole || members.length ? [{ ...department, userBranchVoList: members }] : []
  })
}
