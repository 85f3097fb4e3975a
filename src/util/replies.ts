/** Replies: how one is written down, and how those of different records read alike. */
import { escapeAttribute, escapeText, pictureMarkup, storedMarkup } from './richText'
import type { TimeInput } from './time'
import { listToTree, type Tree } from './tree'

export interface Mentioned {
  id: string
  name: string
}

/** All clients know a colleague who is named by this mark, odd ending included. */
function mention({ id, name }: Mentioned): string {
  const shown = escapeAttribute(`@${name}`)
  const attributes = `ref="atName" class="atName col23" data-id="${escapeAttribute(id)}" data-name="${shown}"`
  return `&zwj;<label class="atPart"><span ${attributes}>${shown}<span/></label>&zwj; `
}

interface Written {
  text: string
  mentioned?: Mentioned[]
  /** Addresses. */
  pictures?: string[]
}

/** Colleagues come first, then what was typed, then the pictures. */
export const replyMarkup = ({ text, mentioned = [], pictures = [] }: Written): string =>
  storedMarkup([...mentioned.map(mention), escapeText(text), ...pictures.map(pictureMarkup)].join(''))

interface Author {
  id?: string
  name?: string
  /** Path of the picture. */
  head?: string | null
  phone?: string
}

export interface ReplyFile {
  id: string
  fileName: string
  fileSize: number
}

/** A reply as it is shown and answered, whatever it belongs to. */
export interface Reply {
  /** By this an answer names it. */
  id: string
  author: Author
  createTime?: TimeInput
  /** Rich text. */
  content: string
  files: ReplyFile[]
  /** What it answers. */
  quoted?: Reply
  /** What answers it, where answers stand below. */
  answers?: Reply[]
}

interface Stored {
  creatorName?: string
  creatorUser?: Author | null
  createTime?: TimeInput
}

const authorOf = ({ creatorName, creatorUser }: Stored, more: Author = {}): Author => ({
  ...creatorUser,
  ...more,
  name: creatorName || creatorUser?.name,
})

/** Puts into each reply the one that it names; one that has gone leaves nothing. */
function withQuotes<Raw>(list: Raw[], read: (raw: Raw) => Reply, quotes: (raw: Raw) => unknown): Reply[] {
  const replies = list.map(read)
  const byId = new Map(replies.map(reply => [reply.id, reply]))
  return replies.map((reply, index) => ({ ...reply, quoted: byId.get(String(quotes(list[index]!) || '')) }))
}

export interface TicketReply extends Stored {
  id: string
  creator?: string
  content?: string
  quoteReplyId?: string | null
  /** The entry of the journey, to which its files belong. */
  ticketEventId?: string
}

export const ticketReplies = (
  list: TicketReply[] | null | undefined,
  files: (ReplyFile & { objectId?: string })[] | null | undefined,
): Reply[] =>
  withQuotes(
    list ?? [],
    reply => ({
      id: String(reply.id),
      author: authorOf(reply, { id: reply.creatorUser?.id ?? reply.creator }),
      createTime: reply.createTime,
      content: reply.content ?? '',
      files: (files ?? []).filter(({ objectId }) => objectId === reply.ticketEventId),
    }),
    ({ quoteReplyId }) => quoteReplyId,
  )

export interface FollowReply extends Stored {
  head?: string | null
  followVo?: {
    id?: string
    content?: string
    quoteFollowId?: string | null
    uploadFileVoList?: ReplyFile[] | null
  } | null
}

/** Replies to an approval form are kept as follow-ups. */
export const followReplies = (list: FollowReply[] | null | undefined): Reply[] =>
  withQuotes(
    list ?? [],
    reply => ({
      id: String(reply.followVo?.id ?? ''),
      author: authorOf(reply, { head: reply.head }),
      createTime: reply.createTime,
      content: reply.followVo?.content ?? '',
      files: reply.followVo?.uploadFileVoList ?? [],
    }),
    ({ followVo }) => followVo?.quoteFollowId,
  )

export interface PlanReply extends Stored {
  id: string
  /** What it answers; nothing for one that stands by itself. */
  replyId?: string | number | null
  content?: string
  uploadFileList?: ReplyFile[] | null
}

/** What came of a plan, with what was said to it. */
export function planReplies(list: PlanReply[] | null | undefined): Reply[] {
  const read = ({ children, ...entry }: Tree<PlanReply>): Reply => ({
    id: String(entry.id),
    author: authorOf(entry),
    createTime: entry.createTime,
    content: entry.content ?? '',
    files: entry.uploadFileList ?? [],
    answers: children?.map(read),
  })
  return listToTree(
    'id',
    'replyId',
    (list ?? []).map(entry => ({ ...entry })),
  ).map(read)
}
