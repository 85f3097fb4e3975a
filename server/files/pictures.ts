/** Pictures that the server draws itself: faces of the staff, logos of the companies, covers of courses. */
import { markOf } from '../random.ts'

/**
 * Builds SVG text for faces, logos and covers without keeping any state. Faces and covers take a
 * number from markOf and let it choose colours and shapes, so reordering or resizing these lists
 * changes pictures already known to users.
 */
const skins = ['#f6d2b8', '#eec3a0', '#f9dcc7']
const hairs = ['#2b2431', '#3b2f2f', '#4a3728']
const clothes = ['#2c68ff', '#10a37f', '#f2873a', '#7a5af8', '#475467', '#d9486e']
const grounds = ['#dbe7ff', '#d9f5ec', '#fdebd9', '#ece7fe', '#e6eaf0', '#fbe1e8']

/**
 * Shapes are drawn on a grid of 96 units and shown at twice that size.
 */
const svg = (content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96" width="192" height="192">${content}</svg>`

/** The same text always gives the same face. */
export function drawFace(name: string): string {
  const mark = markOf(name)
  // Shifting lets separate traits read different bits. A mark of 1000 gives hair 125 % 3 = 2 and
  // skin 15 % 3 = 0. Clothes and ground share shift 9 and lists of equal length, so they pair up:
  // here both take 1.
  const part = (list: readonly string[], shift: number) => list[(mark >>> shift) % list.length]!
  const hair = part(hairs, 3)
  // Drawn right after the ground, so that it lies behind shoulders and face.
  const longHair = `<path d="M24 74V44a24 24 0 0 1 48 0v30z" fill="${hair}"/>`
  return svg(`<path d="M0 0h96v96H0z" fill="${part(grounds, 9)}"/>
${(mark >>> 5) % 2 ? longHair : ''}
<path d="M12 96c2-20 18-26 36-26s34 6 36 26z" fill="${part(clothes, 9)}"/>
<path d="M40 60h16v12a8 8 0 0 1-16 0z" fill="${part(skins, 6)}"/>
<ellipse cx="48" cy="46" rx="17" ry="20" fill="${part(skins, 6)}"/>
<path d="M30 46c-2-18 8-25 18-25s20 7 18 25c-3-8-8-12-13-13-7 4-18 3-23 13z" fill="${hair}"/>
<path d="M42 54q6 5 12 0" fill="none" stroke="#b5694f" stroke-width="2" stroke-linecap="round"/>
<circle cx="41" cy="46" r="1.9" fill="#2b2431"/><circle cx="55" cy="46" r="1.9" fill="#2b2431"/>`)
}

export const drawLogo = (letter: string, colour: string): string =>
  svg(`<rect width="96" height="96" rx="22" fill="${colour}"/>
<circle cx="74" cy="22" r="34" fill="#fff" opacity=".12"/>
<text x="48" y="50" fill="#fff" font-family="PingFang SC,Microsoft YaHei,Noto Sans CJK SC,sans-serif" font-size="50" font-weight="600" text-anchor="middle" dominant-baseline="central">${letter}</text>`)

const covers = [
  ['#2c68ff', '#6aa1ff'],
  ['#0f9f8f', '#52d3b5'],
  ['#5b5bd6', '#9a8cf5'],
  ['#e0782a', '#ffb36b'],
]

/** The same text always gives the same cover. */
export function drawCover(name: string): string {
  const mark = markOf(name)
  const [from, to] = covers[mark % covers.length]!
  // Ranges from 14 to 24 and moves both circles. A mark of 1000 takes the first colours and step
  // 24, which puts the circles at x 72 and y 84.
  const step = 14 + (mark % 11)
  return svg(`<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs>
<path d="M0 0h96v96H0z" fill="url(#g)"/>
<g fill="#fff" opacity=".16"><circle cx="${step * 3}" cy="14" r="26"/><circle cx="90" cy="${60 + step}" r="34"/></g>
<path d="M20 34h24a3 3 0 0 1 3 3v27a4 4 0 0 0-4-2H20zm56 0H52a3 3 0 0 0-3 3v27a4 4 0 0 1 4-2h23z" fill="#fff"/>`)
}
