/** What the server's AI found in a call: summaries, intents, and what it made of them. */
import { lookup, vocabulary } from '@/config/vocabulary'
import { JSONparse } from './data'

/** What one rule of the inspection gave. */
export interface QualityItem {
  action: number
  itemName: string
  /** What an intent means. */
  itemContent?: string | null
  /** JSON text. */
  content: unknown
}

/** By the ids of `aiType`. */
export type AiQualityResult = Record<string, QualityItem[] | null>

export const aiType = vocabulary({ 1: '信息提取', 2: '意图判断', 3: '总结提炼' })

export const actionList = vocabulary({
  1: { name: '总结摘要', color: '#488BFE' },
  2: { name: '工作计划生成', color: '#00C185' },
  3: { name: '跟进记录生成', color: '#7166FF' },
  4: { name: '通知提醒', color: '#4A89FF' },
  5: { name: '字段变更', color: '#00C185' },
  6: { name: '更改标签', color: '#488BFE' },
  7: { name: '通话打分', color: '#488BFE' },
  8: { name: '话术提取', color: '#488BFE' },
  9: { name: '工作任务', color: '#488BFE' },
})

type Tag = string | { id?: string; name?: string }

interface Written {
  id?: string
  content?: string
}

interface Report {
  reason?: string
  summary?: string
  schedules?: Written[] | null
  workTasks?: Written[] | null
  /** A follow-up. */
  follows?: Written
  tags?: Tag[] | null
  /** What a field was changed to. */
  content?: string
}

interface Output {
  analysis_report?: Report | null
  tagList?: Tag[] | null
}

export interface FoundTag {
  name: string
  /** "system": one of the company's own. */
  origin?: 'system' | 'outside'
}

/** What is shown of an item: its tags, else its texts. */
export interface Finding {
  name: string
  color: string
  /** Explains it to those who ask. */
  hint?: string
  /** Leads to the texts. */
  label?: string
  texts: string[]
  tags: FoundTag[]
  /** The follow-up that was written. */
  followId?: string
}

const INTENT = '2'
const TAGS_HINT = '蓝色标签为系统标签,黄色标签为外部标签'

const foundTag = (tag: Tag): FoundTag =>
  typeof tag === 'string'
    ? { name: tag, origin: 'outside' }
    : { name: tag.name ?? '', origin: tag.id ? 'system' : 'outside' }

type Found = Partial<Pick<Finding, 'texts' | 'tags' | 'followId' | 'hint' | 'label'>>

const written = (records?: Written[] | null): Found =>
  records?.length ? { texts: records.map(({ content = '' }) => content) } : {}

const isId = (member: string) => /^id$|_id$|Ids?$/.test(member)

/** The texts and numbers in it, however deep. */
function wordsOf(output: unknown): string[] {
  if (typeof output === 'string' || typeof output === 'number') return output === '' ? [] : [String(output)]
  if (!output || typeof output !== 'object') return []
  return Object.entries(output).flatMap(([member, value]) => (isId(member) ? [] : wordsOf(value)))
}

/** What each action leaves in the report; where it left nothing, all that the output says is shown. */
const readers: Partial<Record<number, (report: Report, output: Output) => Found>> = {
  1: ({ summary = '' }) => ({ texts: [summary] }),
  2: ({ schedules }) => written(schedules),
  3: ({ reason = '' }) => ({ texts: [reason] }),
  5: ({ content }) => (content ? { tags: [{ name: content }] } : {}),
  6: ({ tags }, { tagList }) => ({ tags: (tagList ?? tags ?? []).map(foundTag), hint: TAGS_HINT }),
  9: ({ workTasks }) => written(workTasks),
}

export function findingOf(type: string, { action, itemName, itemContent, content }: QualityItem): Finding {
  const output = JSONparse<Output | null>(content)
  const words = wordsOf(output)
  const report = output?.analysis_report ?? {}
  const found = (): Found => {
    if (type === INTENT)
      return { texts: [report.reason ?? ''], label: '分析', hint: itemContent || undefined }
    const isPlanned = action === 2 || action === 9
    if (report.follows && !isPlanned)
      return { texts: [report.follows.content ?? ''], followId: report.follows.id }
    return readers[action]?.(report, output ?? {}) ?? {}
  }
  return {
    name: itemName,
    color: lookup(actionList, action)?.color ?? '#488BFE',
    texts: words.length ? words : ['暂无'],
    tags: [],
    ...found(),
  }
}
