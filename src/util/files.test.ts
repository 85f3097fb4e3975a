/*
 * Compares whole addresses built from stored paths and ids, so that folder and encoding are pinned
 * as well as the host. Rich text runs through the same builders and must return to its stored
 * form. Sizes and file names are tried at their limits.
 */
import { describe, expect, it } from 'vitest'
import { storage } from '@/shell/storage'
import type { FileKind } from './files'

// where the server is gets fixed when the configuration is loaded
storage.set('BASE_DOMAIN', 'https://host')
/**
 * A static import would be hoisted above the `storage.set` call and load the configuration too
 * early. The type import above is erased, so it loads nothing.
 */
const files = await import('./files')
const { formatSrc_, escapeHTML, updateImgSrc, removeImgDomain, protectedAddress } = files

const PREVIEW = 'https://host/api/system/files/preview'
const IMG = `${PREVIEW}/img?path=`

describe('formatSrc_', () => {
  // Steps such as '..' are dropped from an id and '?' is encoded, so it can't leave its folder or
  // start a query. In '2024.12/scan' the dot belongs to a folder, so there is no ending to put
  // '_thumbnail' before.
  it.each<[string, FileKind | undefined, string]>([
    ['', undefined, ''],
    ['/2024/a.png', undefined, `${IMG}2024/a.png`],
    ['a&b#1.png', undefined, `${IMG}a%26b%231.png`],
    ['https://cdn.test/a.png', undefined, 'https://cdn.test/a.png'],
    ['7', 'accessory', `${PREVIEW}/accessory/7`],
    ['../../../auth/logout?x', 'accessory', `${PREVIEW}/accessory/auth/logout%3Fx`],
    ['/7', 'fileImg', `${PREVIEW}/accessory/7`],
    ['https://cdn.test/a.png', 'fileImg', 'https://cdn.test/a.png'],
    ['2024/a.png', 'thumbnail', `${IMG}2024/a_thumbnail.png`],
    ['2024.12/scan', 'thumbnail', `${IMG}2024.12/scan`],
    ['https://cdn.test', 'thumbnail', 'https://cdn.test'],
    [`${IMG}2024/a_thumbnail.png`, 'HD', `${IMG}2024/a.png`],
  ])('of %j as %s is %s', (path, kind, address) => expect(formatSrc_(path, kind, 'staff')).toBe(address))

  it('of a list is a list', () =>
    expect(formatSrc_(['a.png', 'b.png'], '', 'staff')).toEqual([`${IMG}a.png`, `${IMG}b.png`]))

  it('leads members to a service of their own', () =>
    expect(formatSrc_('7', 'audio', 'member')).toBe(
      'https://host/api/system/member/files/preview/accessory/7',
    ))
})

// Parsing resolves '..' first, so 'files/../user/signOut' is judged as 'user/signOut' and refused.
// Another host fails on its origin, even with a matching path.
it.each([
  [`${PREVIEW}/accessory/7?Authorization=old`, `${PREVIEW}/accessory/7`],
  [`${IMG}2024/a.png`, `${IMG}2024/a.png`],
  ['https://host/api/system/user/signOut', null],
  ['https://host/api/system/files/../user/signOut', null],
  ['https://host.evil.test/api/system/files/preview/accessory/7', null],
  ['//evil.test/api/system/files/preview/accessory/7', null],
  ['data:image/png;base64,AA==', null],
  ['https://', null],
])('fetches %s with the sign-in as %s', (address, expected) =>
  expect(protectedAddress(address)).toBe(expected),
)

describe('rich text', () => {
  // The one accepted difference is a leading slash, which is lost when the address is built; hence
  // the `replace` on the expected text. Quotes, `data-src` and outside addresses must come back
  // untouched.
  it.each([
    '<p>a.png <img src="a.png" alt="x"><img class="b" src=\'b/a.png\'></p>',
    '<img src="a.png"><img src="a.png"><img src="">',
    '<video><source src="/v 1&amp;2%.mp4"></video>',
    '<img data-src="a.png" src="https://cdn.test/a.png?x=1&amp;y=2">',
    'see a.png and <b>no picture</b>',
    `see ${IMG}a.png`,
  ])('comes back from the editor as it was: %s', html =>
    expect(removeImgDomain(updateImgSrc(html, 'member'))).toBe(html.replace('"/v', '"v')),
  )

  it('finds pictures inside their own tags only', () =>
    expect(updateImgSrc('a.png <img alt="a.png" src="a.png">', 'staff')).toBe(
      `a.png <img alt="a.png" src="${IMG}a.png">`,
    ))

  // Only one level of escaping is undone: '&amp;lt;' becomes '&lt;' and remains text, not a tag.
  it('are found in markup that was stored escaped', () =>
    expect(escapeHTML('&lt;b&gt;A&amp;lt;B&lt;/b&gt;&lt;img src=&quot;a.png&quot;&gt;', 'staff')).toBe(
      `<b>A&lt;B</b><img src="${IMG}a.png">`,
    ))
})

// 1023 bytes round up to '1.00KB', while exact megabytes and gigabytes have no decimals. An empty
// text needs its own case, since `Number('')` is 0.
it.each([
  [undefined, ''],
  ['', ''],
  ['abc', ''],
  [0, '0.00KB'],
  [1023, '1.00KB'],
  ['1048576', '1MB'],
  [1_572_864, '1.50MB'],
  [2 ** 30, '1GB'],
  [2 ** 40, '文件超过1TB'],
])('shows a size of %j bytes as %s', (size, text) => expect(files.getFileSize(size)).toBe(text))

// A name with nothing but dots left gives way to the id.
it.each([
  ['报价单 v2.docx', '报价单 v2.docx'],
  ['../../etc/passwd', 'passwd'],
  ['C:\\temp\\a?.pdf', 'a.pdf'],
  ['..', '7'],
  [undefined, '7'],
])('saves %j as %s', (name, saved) => expect(files.savedName(name, '7')).toBe(saved))

it('tells pictures and Word files by their names', () => {
  expect(files.checkImgType('A.PNG')).toBe(true)
  expect(files.checkImgType('png')).toBe(false)
  expect(files.checkWord('a.docx')).toBe(true)
  expect(files.checkWord('a.DOC')).toBe(false)
})
