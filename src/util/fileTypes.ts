/** In which way a file can be shown. */
import { checkImgType } from './files'

export type ShownType = 'text' | 'sheet' | 'document' | 'video' | 'sound' | 'image'

/** Exactly as written: most of them are lower case. */
const endings: Partial<Record<ShownType, string>> = {
  text:
    'txt html rtf htm js css asp jsp xml json properties md gitignore log java py c cpp sql sh bat m bas ' +
    'prg cmd',
  sheet: 'xls xlsx',
  document: 'doc docx ppt pptx pdf',
  video: 'mp4 MP4 mkv mov',
  sound: 'mp3 wav m4a aac ogg',
}

const types = new Map(
  Object.entries(endings).flatMap(([type, list]) =>
    list.split(' ').map(ending => [ending, type as ShownType] as const),
  ),
)

/** Nothing for a file that can't be shown. */
export const shownType = (fileName = ''): ShownType | undefined =>
  types.get(fileName.slice(fileName.lastIndexOf('.') + 1)) ?? (checkImgType(fileName) ? 'image' : undefined)
