/** Files: taken in, kept in memory, shown and handed out. */
import type { Area } from '../admission.ts'
import type { Call, Routes } from '../call.ts'
import { remember } from '../memory.ts'
import { makeContent } from './contents.ts'
import { drawCover, drawFace, drawLogo } from './pictures.ts'
import { Refusal, Said } from '../reply.ts'
import { sampleFiles } from './seeds.ts'
import type { World } from '../world.ts'

interface StoredFile {
  fileName: string
  type: string
  bytes: Uint8Array<ArrayBuffer>
}

/** By id or, for pictures, by path. */
const filesOf = remember<World, Map<string, StoredFile>>(() => new Map())

const respond = (body: BodyInit, type: string, fileName?: string) =>
  new Response(body, {
    headers: {
      'Content-Type': type,
      ...(fileName && {
        'Content-Disposition': `attachment; filename*=UTF-8''${encodeURIComponent(fileName)}`,
      }),
    },
  })

/** By the id of an attachment or the path of a picture. A thumbnail is the picture itself. */
function findFile(world: World, name = ''): StoredFile {
  const id = name.replace('_thumbnail', '')
  const sample = sampleFiles.find(file => file.id === id)
  const file = filesOf(world).get(id) ?? (sample && { ...sample, ...makeContent(sample.fileName) })
  if (!file) throw new Refusal(404, '文件不存在')
  return file as StoredFile
}

/** What records keep of their attachments. */
export function fileInfo(world: World, id: string) {
  const { fileName, bytes } = findFile(world, id)
  return { id, fileName, fileSize: bytes.length, type: '' }
}

async function keep({ world, form }: Call, name: (id: string, extension: string) => string): Promise<string> {
  const file = (await form()).get('file')
  if (!(file instanceof File)) throw new Refusal(500, '请选择文件')
  const extension = file.name.split('.').pop()!.toLowerCase()
  const key = name(world.newId(), extension)
  const type = file.type || 'application/octet-stream'
  filesOf(world).set(key, { fileName: file.name, type, bytes: new Uint8Array(await file.arrayBuffer()) })
  return key
}

function previewPicture({ world, query }: Call) {
  const path = (query.path ?? '').replace('_thumbnail', '')
  const [folder, name = ''] = path.split('/')
  const id = name.split('.')[0]!
  if (folder === 'avatar') return respond(drawFace(id), 'image/svg+xml')
  if (folder === 'course') return respond(drawCover(id), 'image/svg+xml')
  const company = world.companies.find(company => company.id === id)
  if (company) return respond(drawLogo(company.shortName[0]!, company.colour), 'image/svg+xml')
  // the product's own logo stands among the app's pictures
  if (folder === 'logo') return new Response(null, { status: 302, headers: { Location: '/static/logo.svg' } })
  const { bytes, type } = findFile(world, path)
  return respond(bytes, type)
}

function preview({ world, path }: Call) {
  const { bytes, type } = findFile(world, path.id)
  return respond(bytes, type)
}

function download({ world, query }: Call) {
  const { bytes, type, fileName } = findFile(world, query.id)
  return respond(bytes, type, fileName)
}

/**
 * Players ask for a video piece by piece, and can't go to a place in it otherwise. They send none of the app's
 * headers: whoever knows a video's address may see it.
 */
function play({ world, path, range }: Call) {
  const { bytes, type } = findFile(world, path.id)
  if (!type.startsWith('video/')) throw new Refusal(404, '文件不存在')
  const [from, to] = /^bytes=(\d+)-(\d*)$/.exec(range)?.slice(1) ?? []
  if (!from) return respond(bytes, type)
  const piece = bytes.subarray(Number(from), to ? Number(to) + 1 : undefined)
  const end = Number(from) + piece.length - 1
  return new Response(piece, {
    status: 206,
    headers: { 'Content-Type': type, 'Content-Range': `bytes ${from}-${end}/${bytes.length}` },
  })
}

/** Seconds that the sample video takes. */
const VIDEO_LENGTH = 60

const videoInfo = ({ query: { id } }: Call) => ({
  videoBase: { coverURL: `/api/system/files/preview/img?path=course/${id}.svg`, duration: VIDEO_LENGTH },
  playInfoList: [{ definition: 'OD', playURL: `/api/system/files/play/${id}` }],
})

const PACKAGE_SIZE = 6 * 1024 * 1024

/** The portal asks under a path of its own. */
const routes = (path: string): Routes<Call> => ({
  [`POST ${path}`]: call => keep(call, (id, extension) => `upload/${id}.${extension}`),
  [`POST ${path}/accessory`]: call => keep(call, id => id),
  [`GET ${path}/preview/accessory/:id`]: preview,
  [`GET ${path}/accessoryDownload`]: download,
  [`GET ${path}/watermarkDownload`]: download,
  [`DELETE ${path}/:ids`]: ({ world, path }) => {
    for (const id of path.ids!.split(',')) filesOf(world).delete(id)
    return new Said('删除成功')
  },
})

export const files: Area = {
  everybody: {
    'GET /system/files/play/:id': play,
    'GET /system/files/preview/img': previewPicture,
    'GET /system/member/files/preview/img': previewPicture,
    'GET /system/appVersion/newList': () => [],
    'GET /system/files/apkDownload': () =>
      respond(new Uint8Array(PACKAGE_SIZE), 'application/octet-stream', 'app.apk'),
  },
  staff: {
    ...routes('/system/files'),
    'GET /system/files/phone/preview/accessoryOrgImg/:id': preview,
    'GET /system/files/getAlyVodUrl': videoInfo,
  },
  members: routes('/system/member/files'),
}
