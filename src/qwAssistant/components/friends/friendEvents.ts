/** What the journey of a friend tells of each kind of event. */
import type { StoredFile } from '@/common/preview'
import type { GlyphName } from '@/config/glyphs'
import { lookup } from '@/config/vocabulary'
import { allAddWays } from '../friendSections'

interface Named {
  name?: string
}

export interface FriendEvent {
  id: string
  type: string
  createTime: string
  creator?: string
  creatorData?: Named | null
  userData?: Named | null
  userName?: string
  friends?: Named | null
  associateType?: string
  associateName?: string
  objectName?: string
  follow?: { content?: string; uploadFileVoList?: StoredFile[] | null } | null
  content?: {
    tagIds?: string[] | null
    tagId?: string
    addWay?: number | string
    smartCodeName?: string
    defineFormIds?: string[]
    crmContacts?: Named | null
    crmClue?: Named | null
  } | null
}

/** What the screen knows beside the event. */
export interface EventContext {
  /** The colleague who did it. */
  userName: string
  tagName: (id?: string) => string
  /** The fields that were changed. */
  fieldNames: string
}

export interface ToldEvent {
  glyph: GlyphName
  colour?: string
  who?: string
  text: string
  detail?: string
  tags?: string[]
  /** Rich text. */
  note?: string
  files?: StoredFile[]
}

/**
 * Two names may differ here: `userName` comes with the event, while `by` is the colleague whom the
 * screen knows. Only the sentence about a smart code uses `by`.
 */
function addedBy({ content, userName = '', friends }: FriendEvent, by: string): string {
  const { addWay, smartCodeName } = content ?? {}
  // The code may be a number or a string; 1 and '1' count as the same. A missing one becomes NaN,
  // which equals neither case below.
  const way = Number(addWay)
  // Without the name of a code, way 1 falls through to the last sentence and reads '扫描二维码'.
  if (way === 1 && smartCodeName) return `好友通过扫描智能码【${smartCodeName}】添加【${by}】成为好友`
  if (way === 2) return `成员【${userName}】通过搜索手机号添加成为好友`
  // The spaces inside this sentence are part of what the tests compare. Missing names leave their
  // brackets empty.
  return `企业成员【${userName}】 和【${friends?.name ?? ''}】通过【 ${lookup(allAddWays, addWay) ?? ''}】成为好友`
}

type Teller = (event: FriendEvent, context: EventContext) => ToldEvent

const changed = { glyph: 'editor', colour: '#b45309' } as const

/**
 * A filled `tagIds` wins over `tagId`: ['1', '2'] beside '3' tells of two tags. An empty or
 * missing list falls back to the single id. `map` also hands over the index, so a `tagName` that
 * took a second parameter would receive it.
 */
const tagged =
  (text: string, colour?: string): Teller =>
  ({ content }, { userName, tagName }) => ({
    glyph: 'flag',
    colour,
    who: userName,
    text,
    tags: (content?.tagIds?.length ? content.tagIds : [content?.tagId]).map(tagName),
  })

/**
 * Does not read the event: which fields changed has to come with the context.
 */
const modified: Teller = (_event, { userName, fieldNames }) => ({
  ...changed,
  who: userName,
  text: '修改好友信息',
  detail: `${fieldNames}等被修改`,
})

const kinds: Record<string, string> = { customer: '客户', contacts: '联系人', clue: '线索' }

/**
 * A `kind` given here goes before the `associateType` of the event. The name is `associateName`
 * or, where that is empty, the one of the record in `content`: `crmClue` with '展会线索' gives '解绑了线索
 * 展会线索'. Without a `kind` there is no such second source, and an unknown type is left out of the
 * words.
 */
const linked =
  (verb: string, kind?: 'contacts' | 'clue'): Teller =>
  ({ associateType = '', associateName, content }, { userName }) => {
    const own = { contacts: content?.crmContacts, clue: content?.crmClue }
    const name = associateName || (kind && own[kind]?.name) || ''
    return { ...changed, who: userName, text: `${verb}${kinds[kind ?? associateType] ?? ''} ${name}` }
  }

/**
 * Keyed by the `type` of the event. A type without an entry is not told, so a new kind shows up
 * only once it is added here.
 */
const tellers: Record<string, Teller> = {
  follow: ({ follow }, { userName }) => ({
    glyph: 'tianjiagenjinjilu',
    who: userName,
    text: '添加了跟进记录',
    note: follow?.content,
    files: follow?.uploadFileVoList ?? [],
  }),
  remove_tag: tagged('取消标签'),
  add_tag: tagged('添加标签', '#0f766e'),
  // The creator is named as the one who did it, if known, while the sentence is still given the
  // colleague's name.
  create: (event, { userName }) => ({
    glyph: 'add',
    who: event.creatorData?.name ?? userName,
    text: '添加好友',
    detail: addedBy(event, userName),
  }),
  // The work phones' counterpart of `create`: `phoneFriends` offers 'build' among its kinds where
  // `corpFriends` offers 'create'.
  build: ({ creatorData, associateName = '', objectName = '' }, { userName }) => ({
    glyph: 'add',
    who: creatorData?.name ?? userName,
    text: '添加好友',
    detail: `微信员工【${associateName}】 和【${objectName}】 成为好友`,
  }),
  modify: modified,
  modify_user: modified,
  modify_status: (_event, { userName }) => ({ glyph: 'editor', who: userName, text: '修改状态' }),
  relation_crm_contacts: linked('关联了', 'contacts'),
  remove_relation_crm_contacts: linked('解绑了', 'contacts'),
  relation_crm_clue: linked('关联了', 'clue'),
  remove_relation_crm_clue: linked('解绑了', 'clue'),
  relation_crm: linked('关联了'),
  remove_relation_crm: linked('解绑了'),
}

/** Nothing for a kind that is not told. */
export const tellEvent = (event: FriendEvent, context: EventContext): ToldEvent | undefined =>
  lookup(tellers, event.type)?.(event, context)
