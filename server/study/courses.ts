/** Courses, how far everybody has come in them, and what was noted on the way. */
import dayjs from 'dayjs'
import { textOf, type Fields, type Routes, type StaffCall } from '../call.ts'
import type { Company, User } from '../company.ts'
import { now } from '../crm/store.ts'
import { fileInfo } from '../files/index.ts'
import { sampleFiles } from '../files/seeds.ts'
import { remember } from '../memory.ts'
import { toPage, wantedValues } from '../paging.ts'
import { Refusal } from '../reply.ts'
import { courses, courseTypes } from './seeds/courses.ts'

/** What a chapter is, by the ending of its file; without a file it is a text. */
const kinds: Record<string, { type: string; minutes: number }> = {
  mp4: { type: 'video', minutes: 1 },
  wav: { type: 'audio', minutes: 2 },
  pdf: { type: 'pdf', minutes: 5 },
  png: { type: 'png', minutes: 2 },
  txt: { type: 'txt', minutes: 2 },
}
const written = { type: 'faq', minutes: 3 }

function createPart(newId: () => string, courseId: string, { title, text }: { title: string; text: string }) {
  const file = sampleFiles.find(({ fileName }) => fileName === title)
  const [name = '', ending = ''] = title.split('.')
  const { type, minutes } = kinds[ending] ?? written
  return {
    id: newId(),
    courseId,
    name,
    type,
    learnTime: minutes,
    content: text && `<p>${text}</p>`,
    fileIds: file ? [file.id] : [],
  }
}

const libraryOf = remember((company: Company) => {
  const { newId, users } = company
  const types = courseTypes.map(name => ({ id: newId(), name }))
  const list = courses.map(({ name, type, content, chapters }, index) => {
    const id = newId()
    return {
      id,
      name,
      content,
      cover: `course/${id}.svg`,
      typeId: types.find(({ name }) => name === type)!.id,
      creatName: users[index % users.length]!.name,
      publishTime: dayjs()
        .subtract(3 + index * 9, 'day')
        .format('YYYY-MM-DD 09:30:00'),
      parts: chapters.map(chapter => createPart(newId, id, chapter)),
    }
  })
  return { types, courses: list, parts: list.flatMap(({ parts }) => parts) }
})

type Course = ReturnType<typeof libraryOf>['courses'][number]
type Part = Course['parts'][number]

interface Progress {
  id: string
  part: Part
  seconds: number
  /** Per cent of the recording that was played. */
  mobileRate: number
  learnTime: string
  /** When the user was last heard of, as the phone tells it. */
  heardAt: number
}

const progressOf = remember((_company: Company) => new Map<string, Map<string, Progress>>())

/** Everybody has learned something, but nobody has begun the newest course. */
function begin(company: Company, user: User): Map<string, Progress> {
  const learned = new Map<string, Progress>()
  libraryOf(company).courses.forEach(({ parts }, index) => {
    const share = index && (Number(user.id.slice(-3)) + index * 7) % 3
    const done = parts.slice(0, share === 2 ? parts.length : share)
    done.forEach((part, place) => {
      const time = dayjs()
        .subtract(index, 'day')
        .hour(20)
        .minute(40 - place * 7)
      learned.set(part.id, {
        id: company.newId(),
        part,
        seconds: part.learnTime * (share === 2 ? 60 : 30),
        mobileRate: 0,
        learnTime: time.format('YYYY-MM-DD HH:mm:00'),
        heardAt: 0,
      })
    })
  })
  return learned
}

function learnedBy({ company, me }: StaffCall): Map<string, Progress> {
  const all = progressOf(company)
  const own = all.get(me.id) ?? begin(company, me)
  all.set(me.id, own)
  return own
}

const minutesOf = ({ seconds }: Progress) => Math.floor(seconds / 60)
const isLearned = (progress?: Progress) =>
  progress !== undefined && minutesOf(progress) >= progress.part.learnTime

const toldProgress = (progress: Progress) => ({
  mobileRate: progress.mobileRate,
  learnMinute: minutesOf(progress),
  state: isLearned(progress) ? 2 : 1,
  learnTime: progress.learnTime,
})

function toldPart(call: StaffCall, { fileIds, ...part }: Part) {
  const progress = learnedBy(call).get(part.id)
  return {
    ...part,
    uploadFileList: fileIds.map(id => fileInfo(call.world, id)),
    learnRecord: progress && toldProgress(progress),
  }
}

function toldCourse(call: StaffCall, { parts, ...course }: Course) {
  const learned = learnedBy(call)
  const begun = parts.filter(({ id }) => learned.has(id))
  const isWhole = parts.every(({ id }) => isLearned(learned.get(id)))
  return {
    ...course,
    partNum: parts.length,
    learnState: isWhole ? 2 : begun.length ? 1 : 0,
    uploadFileList: parts.flatMap(({ fileIds }) => fileIds.map(id => fileInfo(call.world, id))),
  }
}

function publishedPage(call: StaffCall) {
  const { company, fields } = call
  const wantedStates = wantedValues(fields.learnStateList)
  const wantedTypes = wantedValues(fields.typeIds)
  const rows = libraryOf(company)
    .courses.filter(({ name }) => name.includes(textOf(fields.q)))
    .filter(({ typeId }) => !wantedTypes.length || wantedTypes.includes(typeId))
    .map(course => toldCourse(call, course))
    .filter(({ learnState }) => !wantedStates.length || wantedStates.includes(String(learnState)))
  return toPage(rows, call)
}

function find<Item extends { id: string }>(list: Item[], id: unknown): Item {
  const found = list.find(item => item.id === id)
  if (!found) throw new Refusal(500, '数据不存在或已被删除')
  return found
}

const courseIn = ({ company }: StaffCall, id: unknown) => find(libraryOf(company).courses, id)
const partIn = ({ company }: StaffCall, id: unknown) => find(libraryOf(company).parts, id)

/** The phone reports every ten seconds. What lies longer between two reports was no learning. */
const LONGEST_GAP = 15

/** Opens a chapter: from now on its reports count. */
function openPart(call: StaffCall) {
  const part = partIn(call, call.path.id)
  const progress = learnedBy(call).get(part.id)
  if (progress) progress.heardAt = Date.now()
  return toldPart(call, part)
}

function report(call: StaffCall) {
  const { id, mobileRate, endTime } = call.fields
  const part = partIn(call, id)
  const learned = learnedBy(call)
  const heardAt = Number(endTime) || Date.now()
  const before = learned.get(part.id)
  const passed = before ? (heardAt - before.heardAt) / 1000 : 10
  learned.set(part.id, {
    id: before?.id ?? call.company.newId(),
    part,
    seconds: (before?.seconds ?? 0) + Math.min(Math.max(passed, 0), LONGEST_GAP),
    mobileRate: Number(mobileRate) || 0,
    learnTime: now(),
    heardAt,
  })
}

function records(call: StaffCall) {
  const rows = [...learnedBy(call).values()]
    .sort((a, b) => b.learnTime.localeCompare(a.learnTime))
    .map(progress => ({
      id: progress.id,
      coursePartId: progress.part.id,
      ...toldProgress(progress),
      coursePart: { ...progress.part, course: { name: courseIn(call, progress.part.courseId).name } },
    }))
  return toPage(rows, call)
}

interface Note {
  id: string
  coursePartId: string
  content: string
  uploadFileList: ReturnType<typeof fileInfo>[]
  creator: string
  creatorName: string
  createTime: string
}

const notesOf = remember((company: Company): Note[] =>
  libraryOf(company)
    .parts.slice(0, 1)
    .map(({ id }) => ({
      id: company.newId(),
      coursePartId: id,
      content: '第 3 站的剔除口要留出一米的检修位，客户常常忘记。',
      uploadFileList: [],
      creator: company.users[1]!.id,
      creatorName: company.users[1]!.name,
      createTime: dayjs().subtract(2, 'day').format('YYYY-MM-DD 14:20:00'),
    })),
)

/** Notes can be read by everybody, and changed by those who wrote them. */
function ownNote({ company, me }: StaffCall, id: unknown): Note {
  const note = find(notesOf(company), id)
  if (note.creator !== me.id) throw new Refusal(500, '只能修改自己的笔记')
  return note
}

function addNote(call: StaffCall) {
  const { company, world, me, fields } = call
  notesOf(company).push({
    id: company.newId(),
    coursePartId: partIn(call, fields.coursePartId).id,
    content: textOf(fields.content),
    uploadFileList: ((fields.uploadFileList ?? []) as Fields[]).map(({ id }) => fileInfo(world, textOf(id))),
    creator: me.id,
    creatorName: me.name,
    createTime: now(),
  })
}

function removeNote(call: StaffCall) {
  const notes = notesOf(call.company)
  notes.splice(notes.indexOf(ownNote(call, call.path.id)), 1)
}

export const courseRoutes: Routes = {
  'POST /study/studyCourseUser/publishPage': publishedPage,
  'POST /study/studyCourseType/list': ({ company }) => libraryOf(company).types,
  'GET /study/studyCourseUser/:id': call => toldCourse(call, courseIn(call, call.path.id)),
  'POST /study/studyCoursePart/learnList': call =>
    courseIn(call, call.fields.courseId).parts.map(part => toldPart(call, part)),
  'GET /study/studyCoursePart/learn/:id': openPart,
  'PUT /study/studyCoursePartLearnRecord': report,
  'POST /study/studyCoursePartLearnRecord/page': records,
  'GET /study/studyCoursePartNote/listByCoursePartId': ({ company, query }) =>
    notesOf(company).filter(({ coursePartId }) => coursePartId === query.coursePartId),
  'POST /study/studyCoursePartNote': addNote,
  'PUT /study/studyCoursePartNote': call => {
    ownNote(call, call.fields.id).content = textOf(call.fields.content)
  },
  'DELETE /study/studyCoursePartNote/:id': removeNote,
}
