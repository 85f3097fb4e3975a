/** Whose records a list or a figure takes in, and which of these scopes a user may choose from. */
export type DataScope = 'all' | 'self' | 'dataShare' | 'branch' | 'branchandsub' | 'defined'

export interface ScopeOption {
  id: DataScope
  name: string
}

type Offer = Partial<Record<string, readonly DataScope[]>>

const names: Record<DataScope, string> = {
  all: '全部',
  self: '我负责的',
  dataShare: '共享给我的',
  branch: '本部门负责的',
  branchandsub: '本部门及下属部门',
  defined: '自定义权限',
}
export const scopeName = (scope: string): string => names[scope as DataScope] ?? ''

const figureNames = { ...names, branch: '本部门的' }

/** By the scope of the view that is shown, or else by the user's own. */
const listScopes: Offer = {
  all: ['all', 'self', 'dataShare', 'branch', 'branchandsub'],
  self: ['all', 'self', 'dataShare'],
  branch: ['all', 'self', 'branch', 'dataShare'],
  branchandsub: ['all', 'branchandsub', 'dataShare'],
}

/** By the user's own scope, where colleagues share nothing with each other. */
const ownScopes: Offer = {
  all: ['all', 'self', 'branch', 'branchandsub'],
  self: ['self'],
  branch: ['branch'],
  branchandsub: ['branchandsub'],
}

/** By the user's own scope. */
const figureScopes: Offer = {
  all: ['all', 'self', 'branch', 'branchandsub'],
  self: ['all', 'self'],
  branch: ['all', 'self', 'branch'],
  branchandsub: ['all', 'self', 'branchandsub'],
  defined: ['all', 'self', 'defined'],
}

/** What a view's scope rules out. */
const beyondView: Offer = {
  self: ['branch', 'branchandsub', 'defined'],
  branch: ['branchandsub', 'defined'],
  branchandsub: ['branch', 'defined'],
  defined: ['branch', 'branchandsub'],
}

const optionsOf = (scopes: readonly DataScope[] = []): ScopeOption[] =>
  scopes.map(id => ({ id, name: names[id] }))

/** Scopes to choose from above a list of records. */
export const listScopeOptions = (scope: string): ScopeOption[] => optionsOf(listScopes[scope])

/** Scopes to choose from above other lists. */
export const ownScopeOptions = (own: string): ScopeOption[] => optionsOf(ownScopes[own])

/** Scopes to choose from above a chart or a figure. */
export function figureScopeOptions(own: string, view = '', hidden: readonly string[] = []): ScopeOption[] {
  const left = [...hidden, ...(beyondView[view] ?? [])]
  return (figureScopes[own] ?? [])
    .filter(scope => !left.includes(scope))
    .map(id => ({ id, name: figureNames[id] }))
}

/** What the staff picker is limited to when colleagues are chosen within a scope. */
export const staffScope = (scope: string): { dataPermission?: string } =>
  ['', 'self', 'dataShare'].includes(scope) ? {} : { dataPermission: scope }
