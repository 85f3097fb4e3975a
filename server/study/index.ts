/** Online study: the courses that are published to the staff, and how far each of them has come. */
import type { Area } from '../admission.ts'
import { textOf, type StaffCall } from '../call.ts'
import type { Company } from '../company.ts'
import { remember } from '../memory.ts'
import { toPage, wantedValues } from '../paging.ts'
import { courses, courseTypes } from './seeds/courses.ts'

const libraryOf = remember((company: Company) => {
  const types = courseTypes.map(name => ({ id: company.newId(), name }))
  return {
    types,
    courses: Object.entries(courses).map(([name, [type, chapters]]) => {
      const id = company.newId()
      return {
        id,
        name,
        cover: `course/${id}.svg`,
        typeId: types.find(({ name }) => name === type)!.id,
        parts: chapters.split(' ').map(name => ({ id: company.newId(), name })),
      }
    }),
    /** User and course → 1: begun, 2: learned. */
    states: new Map<string, number>(),
  }
})

/** Everybody has begun somewhere. */
const startOf = (userId: string, index: number) => (Number(userId.slice(-3)) + index * 7) % 3

function publishedPage(call: StaffCall) {
  const { company, me, fields } = call
  const { courses, states } = libraryOf(company)
  const wantedStates = wantedValues(fields.learnStateList)
  const wantedTypes = wantedValues(fields.typeIds)
  const rows = courses
    .map(({ parts, ...course }, index) => ({
      ...course,
      partNum: parts.length,
      learnState: states.get(`${me.id}/${course.id}`) ?? startOf(me.id, index),
    }))
    .filter(({ name }) => name.includes(textOf(fields.q)))
    .filter(({ learnState }) => !wantedStates.length || wantedStates.includes(String(learnState)))
    .filter(({ typeId }) => !wantedTypes.length || wantedTypes.includes(typeId))
  return toPage(rows, call)
}

export const study: Area = {
  staff: {
    'POST /study/studyCourseUser/publishPage': publishedPage,
    'POST /study/studyCourseType/list': ({ company }) => libraryOf(company).types,
  },
}
