/** What the server tells about the records that the user follows. */
import { filterImg } from '@/util/richText'

export interface AttentionMessage {
  id: string
  /** Told in full. */
  title?: string
  /** HTML: a text that names the record in square brackets, then a line with up to three facts. */
  content?: string
  createTime?: string
  isRead?: number
  /** The kind of the record. */
  objectType?: string
  /** The record, or its JSON text. */
  jsonStr?: Record<string, unknown> | string | null
}

/** Before the record's name, the name, and what follows it. */
type Sentence = [before: string, name: string, after: string]

const linesOf = (html = ''): string[] => filterImg(html.replaceAll('\n', ' ')).split('\n')

function toSentence(text: string): Sentence {
  const [, before, name, after] = /^(.*?)\[(.*?)\](.*)$/.exec(text) ?? []
  return name === undefined ? [text, '', ''] : [before!, `【${name}】`, after!]
}

/** All of a message, for a single line. */
export function toTickerText({ content }: AttentionMessage): Sentence {
  const [first = '', second = '', ...others] = linesOf(content)
  return toSentence([first + second, ...others].join(' '))
}

/** The message as a sentence, and its facts. */
export function splitAttention({ content }: AttentionMessage): [...Sentence, ...facts: string[]] {
  const [sentence = '', ...others] = linesOf(content)
  const [first = '', second = '', ...rest] = others.join(' ').split(' ')
  return [...toSentence(sentence), first, second, rest.join(' ')]
}
