/** What can be sent into the chat that is open in WeCom. */
import { textOf, type Call, type Routes, type StaffCall } from '../call.ts'
import type { Company } from '../company.ts'
import { remember } from '../memory.ts'
import { Refusal } from '../reply.ts'
import { sampleFiles } from '../files/seeds.ts'
import { friendsOf } from './seeds/friends.ts'
import { folderSeeds, planSeeds, scriptSeeds } from './seeds/library.ts'

const libraryOf = remember(({ newId }: Company) => ({
  folders: folderSeeds.map(({ materials, ...folder }) => {
    const id = newId()
    return {
      ...folder,
      id,
      materials: materials.map(({ file, ...material }, index) => ({
        ...material,
        id: newId(),
        sourceType: folder.sourceType,
        sendNum: (index + 2) * 7,
        uploadFile: file ? { id: sampleFiles[index % sampleFiles.length]!.id, fileName: file } : null,
      })),
    }
  }),
  /** Planned messages that have been sent, by task and chat. */
  sent: new Set<string>(),
}))

const materialsOf = (company: Company) => libraryOf(company).folders.flatMap(({ materials }) => materials)

/** A word is looked for in all folders below the one that is open. */
function contents(call: StaffCall) {
  const { q, groupId, type, sourceType } = call.fields
  const folders = libraryOf(call.company).folders.filter(folder => folder.sourceType === Number(sourceType))
  const open = folders.filter(({ id }) => (groupId ? id === groupId : q || type))
  return {
    groupList: groupId || q || type ? [] : folders.map(({ id, name }) => ({ id, name })),
    documentList: open
      .flatMap(({ materials }) => materials)
      .filter(material => material.title.includes(textOf(q)) && (!type || material.type === type)),
  }
}

function click(call: StaffCall) {
  const material = materialsOf(call.company).find(({ id }) => id === call.query.id)
  if (material) material.sendNum++
}

function previewed({ world, fields }: Call) {
  const document = world.companies.flatMap(materialsOf).find(({ id }) => id === fields.documentId)
  if (!document) throw new Refusal(500, '素材已删除')
  return { document }
}

function scripts({ fields }: StaffCall) {
  const q = textOf(fields.q)
  return scriptSeeds
    .map(({ title, scripts }, folder) => ({
      id: `${folder + 1}`,
      parentId: '0',
      title,
      status: Boolean(q),
      childrenList: scripts
        .filter(script => !q || title.includes(q) || JSON.stringify(script).includes(q))
        .map((script, index) => ({
          id: `${folder + 1}0${index}`,
          parentId: `${folder + 1}`,
          title: script.title,
          contentList: script.answers.map(content => ({ content })),
        })),
    }))
    .filter(({ childrenList }) => childrenList.length)
}

const pending = (kind: 'friend' | 'group') => (call: StaffCall) => {
  const { sent } = libraryOf(call.company)
  const chat = (kind === 'friend' ? call.query.externalUserId : call.query.chatId) ?? ''
  return {
    detailList: planSeeds
      .map(({ content, files }, index) => ({
        id: `${index + 1}@${chat}`,
        sopDate: {
          content,
          fileList: files.map((file, place) => ({
            ...file,
            id: `${index}${place}`,
            fileId: sampleFiles[place]!.id,
          })),
        },
      }))
      .filter(({ id }) => !sent.has(id)),
    elseDetailList:
      kind === 'friend'
        ? friendsOf(call.company)
            .slice(1, 4)
            .map(({ id, friends }, index) => ({
              id,
              name: friends.name,
              avatar: friends.avatar,
              externalUserId: `wm${friends.id}`,
              sopNotSendMsgNum: index + 1,
            }))
        : [],
  }
}

/** The link to a material is for customers. */
export const openLibraryRoutes: Routes<Call> = { 'POST /corp/corpDocument/visitorGetById': previewed }

export const libraryRoutes: Routes = {
  'POST /corp/corpDocument/listContainsGroup': contents,
  'POST /corp/corpDocument/click': click,
  'GET /corp/corpDocument/wxUpload': ({ query }) => `media-${query.uploadFileId}`,
  'POST /corp/corpScript/listContainsGroup': scripts,
  'GET /corp/corpSopDetail/friends/listNotSendByExternalUserId': pending('friend'),
  'GET /corp/corpSopDetail/friendsGroup/listNotSendByChatId': pending('group'),
  'POST /corp/corpSopDate/sendByDetailDateId': ({ company, fields }) =>
    void libraryOf(company).sent.add(textOf(fields.id)),
}
