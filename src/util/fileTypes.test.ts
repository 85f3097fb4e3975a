/*
 * Checks that the last ending decides, exactly as the table spells it, and that pictures match in
 * any case.
 */
import { expect, it } from 'vitest'
import { shownType } from './fileTypes'

it.each([
  ['notes.md', 'text'],
  ['报价.v2.xlsx', 'sheet'],
  ['report.pdf', 'document'],
  ['report.PDF', undefined],
  ['clip.MP4', 'video'],
  ['photo.JPG', 'image'],
  ['README', undefined],
])('%s is shown as %s', (name, type) => expect(shownType(name)).toBe(type))
