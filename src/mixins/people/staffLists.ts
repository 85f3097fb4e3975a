/** Everybody in the company, and its departments, as pickers offer them to whoever uses the screen. */
import { shallowReactive } from 'vue'
import { apiFor } from '@/api/asker'
import type { Branch, UserRow } from '@/api/types'
import { dataOf } from '@/mixins/server/loaded'
import { useRootStore } from '@/store/root'
import { useAsker } from '@/util/asker'

export interface StaffLists {
  readonly users: UserRow[]
  readonly branches: Branch[]
  /** Asks for the list unless it is known. Fails where it does not come, and the user is told. */
  loadUsers: () => Promise<void>
  loadBranches: () => Promise<void>
}

/** The staff share one list for the whole app. */
function ofStaff(): StaffLists {
  const root = useRootStore()
  return {
    get users() {
      return root.userAllList
    },
    get branches() {
      return root.branchAllList
    },
    loadUsers: root.needUsers,
    loadBranches: async () => void (root.branchAllList.length || (await root.getAllBranchList())),
  }
}

/** Customers are told less of the staff than colleagues are: what they see stays with the picker. */
function ofCustomers(): StaffLists {
  const api = apiFor('member')
  const lists: StaffLists = shallowReactive({
    users: [],
    branches: [],
    async loadUsers() {
      if (!lists.users.length) Object.assign(lists, { users: dataOf(await api.getUserList()) ?? [] })
    },
    async loadBranches() {
      if (!lists.branches.length) Object.assign(lists, { branches: dataOf(await api.getBranchList()) ?? [] })
    },
  })
  return lists
}

export const useStaffLists = (): StaffLists => (useAsker() === 'staff' ? ofStaff() : ofCustomers())
