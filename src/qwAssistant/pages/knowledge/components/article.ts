import type { UploadFileRef } from '@/mixins/forms/uploads'

/** An article in Markdown, with what the reader may do with it. */
export interface Article {
  id: string
  title?: string
  content?: string
  creatorName?: string
  isCollect?: boolean | number
  /** The base that it belongs to may be read by link. */
  isOpenBase?: boolean | number
  uploadFileList?: UploadFileRef[] | null
  /** 1: the user may read it. */
  isAuth?: number
  /** 1: the user has asked for that. */
  isApply?: number
  applyUserList?: { id: string; name?: string }[] | null
  knowledgeId?: string
  knowledgeName?: string
  knowledgeBaseId?: string
  knowledgeBaseName?: string
}

/** What the web editor leaves around aligned paragraphs. */
const ALIGNMENT = /:::|hljs-(?:right|left|center)/gi

export const textOf = ({ content = '' }: Article): string => content.replace(ALIGNMENT, '')
