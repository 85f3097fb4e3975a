/** The modules that the user has put on the CRM tab, and how the server keeps them. */
import { crmModuleData, type CrmModule } from './crmChoices'

export interface TabModule extends CrmModule {
  cateId: string
}

/** By the module's id; `sort` is its place as a text. */
export type HomePageJson = Partial<Record<string, { sort: string; cateId: string; id: string }>>

export const categories = crmModuleData.map(({ cateId, cate, modules }) => ({
  cateId,
  cate,
  modules: modules.map((module): TabModule => ({ ...module, cateId })),
}))
const modules = categories.flatMap(category => category.modules)

/** In the user's order; without an arrangement those that everybody starts with. */
export function arrangedModules(saved: HomePageJson | null | undefined): TabModule[] {
  if (!saved) return modules.filter(({ show }) => show)
  const sortOf = ({ id }: TabModule) => String(saved[id]!.sort)
  return modules.filter(({ id }) => saved[id]).sort((one, other) => sortOf(one).localeCompare(sortOf(other)))
}

export const toHomePageJson = (list: readonly TabModule[]): HomePageJson =>
  Object.fromEntries(list.map(({ id, cateId }, place) => [id, { sort: String(place), cateId, id }]))
