/** Courses of another site, on which the staff has accounts. */
import type { Routes } from '../call.ts'
import type { Company } from '../company.ts'
import { remember } from '../memory.ts'

type Seed = [name: string, type: number, lessons: number, chapter?: string, rate?: string]

const free: Seed[] = [
  ['十分钟读懂包装机械', 3, 12, '从手工到自动', '25%'],
  ['销售的倾听课', 2, 8],
]
const fee: Seed[] = [
  ['大客户谈判专栏', 4, 30, '第一次让步', '40%'],
  ['图说电气安全', 1, 15, '三级配电', '80%'],
]

const coursesOf = remember(({ newId }: Company) => {
  const create = ([name, type, catalogueCount, chapter, studyRate = '0%']: Seed) => {
    const id = newId()
    return {
      id,
      name,
      type,
      cover: `course/${id}.svg`,
      catalogueCount,
      studyRate,
      studyCatalogues: chapter ? [{ id: newId(), courseId: id, name: chapter }] : [],
    }
  }
  return { free: free.map(create), fee: fee.map(create) }
})

export const outsideRoutes: Routes = {
  'GET /study/curriculum/mineList': ({ company }) => coursesOf(company),
  'GET /study/curriculum/userToken': ({ me }) => `course-${me.id}`,
}
