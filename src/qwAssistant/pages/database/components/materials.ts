/** The company's materials, and how each goes into a chat. */
import { wecomApi } from '@/api/wecom'
import { appConfig } from '@/config/app'
import { vocabulary } from '@/config/vocabulary'
import { Unsent } from '@/mixins/wecom/sending'
import type { WecomClient, WecomMessage } from '@/mixins/wecom/wecom'
import { withQuery } from '@/shell/address'
import { storage } from '@/shell/storage'
import { useRootStore } from '@/store/root'
import { fileIcon } from '@/util/fileIcon'
import { formatSrc_ } from '@/util/files'

export interface Folder {
  id: string
  name: string
}

export interface Material {
  id: string
  /** "word_text" is a plain text, "text" an article. */
  type: 'word_text' | 'text' | 'video' | 'file' | 'image' | 'link' | 'applet'
  /** 2: of the basic library, whose materials go into the chat as they are; others as a link to a preview. */
  sourceType: number
  title?: string
  description?: string
  content?: string
  /** Of a link; the page of an applet. */
  url?: string
  appid?: string
  coverImg?: string
  uploadFile?: { id: string; fileName?: string; filePath?: string } | null
  sendNum?: number
}

/** Choices of type, with the libraries that offer them. */
export const typeList = [
  { id: '', name: '全部', sources: [1, 2] },
  { id: 'text', name: '文章', sources: [1] },
  { id: 'video', name: '视频', sources: [1, 2] },
  { id: 'file', name: '文件', sources: [1, 2] },
  { id: 'image', name: '图片', sources: [2] },
  { id: 'link', name: '图文', sources: [2] },
  { id: 'applet', name: '小程序', sources: [2] },
]

/** Presentations of the newer kind have gone by the picture of a PDF here all along. */
const icons = vocabulary({
  xls: 'file_xls',
  xlsx: 'file_xls',
  excel: 'file_xls',
  ppt: 'file_ppt',
  zip: 'file_zip',
  '7z': 'file_zip',
  rar: 'file_zip',
  pdf: 'file_pdf',
  pptx: 'file_pdf',
  word: 'file_doc',
  docx: 'file_doc',
  jpg: 'file_img',
  png: 'file_img',
  gif: 'file_img',
  jfif: 'file_img',
  mp3: 'file_mp3',
  audio: 'file_mp3',
  mp4: 'file_video',
  video: 'file_video',
  rmvb: 'file_video',
  flv: 'file_video',
  mov: 'file_video',
  m4v: 'file_video',
  avi: 'file_video',
})

/** The picture beside a material. */
export function pictureOf({ type, sourceType, coverImg, uploadFile, title }: Material): string {
  if (type === 'file' || (type === 'image' && sourceType === 1)) return fileIcon(uploadFile?.fileName, icons)
  if (coverImg) return formatSrc_(coverImg, '', 'staff')
  if (type !== 'image') return fileIcon(uploadFile ? uploadFile.fileName : title, icons)
  return uploadFile?.filePath
    ? formatSrc_(uploadFile.filePath, '', 'staff')
    : `${appConfig.BASE_API}/system/files/preview/corpDocument/accessory/${uploadFile?.id ?? ''}`
}

/** The media id under which WeCom takes an uploaded file. */
export async function mediaOf(type: string, uploadFileId = ''): Promise<string> {
  const { code, data, msg } = (await wecomApi.wxUpload<string>({ uploadFileId, type })).data
  if (code !== 200 || !data) throw new Unsent(msg || '素材上传失败')
  return data
}

function previewLink({ id }: Material, { corpid, agentid }: WecomClient['agent']): string {
  const { id: userId } = useRootStore().knownUser
  return withQuery(`${appConfig.BASE_DOMAIN}/#/preview`, {
    corpid,
    userId,
    materialId: id,
    agentid,
    appid: storage.text('orvane_appid'),
  })
}

const absolute = (picture: string) => new URL(picture, location.origin).href

export async function messageOf(material: Material, agent: WecomClient['agent']): Promise<WecomMessage> {
  const {
    type,
    sourceType,
    content = '',
    title = '',
    description: desc = '',
    url = '',
    appid = '',
  } = material
  const imgUrl = absolute(pictureOf(material))
  if (sourceType === 2) {
    switch (type) {
      case 'word_text':
        return { msgtype: 'text', text: { content } }
      case 'video':
        return { msgtype: type, video: { mediaid: await mediaOf(type, material.uploadFile?.id) } }
      case 'image':
        return { msgtype: type, image: { mediaid: await mediaOf(type, material.uploadFile?.id) } }
      case 'file':
        return { msgtype: type, file: { mediaid: await mediaOf(type, material.uploadFile?.id) } }
      case 'link':
        return { msgtype: 'news', news: { link: url, title, desc, imgUrl } }
      case 'applet':
        return { msgtype: 'miniprogram', miniprogram: { appid, title, imgUrl, page: url } }
    }
  }
  return { msgtype: 'news', news: { link: previewLink(material, agent), title, desc, imgUrl } }
}
