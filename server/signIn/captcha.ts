/** The slider check: a picture with a gap, the piece that fits in, and the test of where it was put. */
import { drawPng, type Colour } from '../png.ts'
import type { Random } from '../random.ts'
import { decryptAes, encryptAes } from '../secrets.ts'
import { remember } from '../memory.ts'
import type { World } from '../world.ts'

const WIDTH = 528
const HEIGHT = 300
const PIECE = 94
const TOLERANCE = 6

interface Puzzle {
  /** Left edge of the gap. */
  gap: number
  secretKey: string
}

const memoryOf = remember<World, { puzzles: Map<string, Puzzle>; solved: Set<string>; fixedGap?: number }>(
  () => ({ puzzles: new Map(), solved: new Set() }),
)

/** Puts the gap of every further puzzle in one place. */
export const fixGap = (world: World, gap?: number) => void (memoryOf(world).fixedGap = gap)

/** What the app shows for a solved puzzle is good for one request. */
export const spendSolved = (world: World, proof: string): boolean => memoryOf(world).solved.delete(proof)

type Rgb = readonly [number, number, number]

/** Sky from top to horizon, sun, and hills from far to near. */
const palettes: { sky: [Rgb, Rgb]; sun: Rgb; hills: Rgb[] }[] = [
  {
    sky: [
      [92, 148, 232],
      [214, 234, 250],
    ],
    sun: [255, 250, 225],
    hills: [
      [150, 184, 214],
      [104, 158, 176],
      [62, 124, 128],
      [34, 84, 88],
    ],
  },
  {
    sky: [
      [88, 84, 160],
      [255, 190, 150],
    ],
    sun: [255, 236, 190],
    hills: [
      [214, 140, 150],
      [160, 98, 138],
      [98, 66, 116],
      [54, 42, 82],
    ],
  },
  {
    sky: [
      [120, 200, 210],
      [250, 244, 214],
    ],
    sun: [255, 255, 240],
    hills: [
      [170, 208, 178],
      [120, 178, 140],
      [72, 138, 104],
      [38, 94, 74],
    ],
  },
]

const length = (x: number, y: number) => Math.sqrt(x * x + y * y)
const clamp = (value: number) => Math.min(1, Math.max(0, value))
const mix = (from: Rgb, to: Rgb, share: number): Rgb => [
  from[0] + (to[0] - from[0]) * share,
  from[1] + (to[1] - from[1]) * share,
  from[2] + (to[2] - from[2]) * share,
]

function createScene(random: Random): (x: number, y: number) => Rgb {
  const { sky, sun, hills } = random.pick(palettes)
  const sunX = random.between(80, WIDTH - 80)
  const sunY = random.between(50, 110)
  const ridges = hills.map((_, layer) => {
    const stretch = random.between(60, 100)
    const shift = random.between(0, 600)
    const wave = (x: number) =>
      Math.sin((x + shift) / stretch) + 0.45 * Math.sin((x + shift) / (stretch * 0.37))
    return Array.from({ length: WIDTH }, (_, x) => 140 + layer * 42 - (30 - layer * 4) * wave(x))
  })
  return (x, y) => {
    let hill = ridges.length - 1
    while (hill >= 0 && y < ridges[hill]![x]!) hill--
    const depth = hill < 0 ? 0 : y - ridges[hill]![x]!
    // the first pixel stays air: a rim of light along the ridge
    if (depth >= 1) return mix(hills[hill]!, sky[1], 0.35 * clamp(1 - depth / 90))
    const distance = length(x - sunX, y - sunY)
    const air = mix(mix(sky[0], sky[1], clamp(y / 190)), sun, 0.55 * Math.exp(-distance / 70))
    return mix(air, sun, clamp(27 - distance))
  }
}

/** How far a point lies outside the piece, whose box starts at 0, 0: a square with a knob and a dent. */
function outside(x: number, y: number): number {
  const square = Math.max(Math.abs(x - 38), Math.abs(y - 56)) - 34
  const knobs = Math.min(length(x - 78, y - 56), length(x - 38, y - 16)) - 13
  const dent = 13 - length(x - 38, y - 88)
  return Math.max(Math.min(square, knobs), dent)
}

const WHITE: Rgb = [255, 255, 255]
const SHADE: Rgb = [20, 28, 48]

function drawPuzzle(random: Random, gap: number) {
  const scene = createScene(random)
  const top = random.between(30, HEIGHT - PIECE - 30)
  const edge = (distance: number) => clamp(2 - Math.abs(distance))
  const picture = drawPng(WIDTH, HEIGHT, (x, y) => {
    const colour = scene(x, y)
    const distance = outside(x - gap, y - top)
    if (distance > 2) return colour
    return mix(mix(colour, SHADE, 0.5 * clamp(0.5 - distance)), WHITE, 0.6 * edge(distance))
  })
  const piece = drawPng(PIECE, HEIGHT, (x, y): Colour => {
    const distance = outside(x, y - top)
    if (distance > 2) return [255, 255, 255, 0]
    const [red, green, blue] = mix(scene(x + gap, y), WHITE, 0.8 * edge(distance))
    return [red, green, blue, 255 * clamp(2 - distance)]
  })
  return { picture, piece }
}

const accepted = (repData: unknown) => ({ repCode: '0000', repMsg: null, repData, success: true })
const refused = (repCode: string, repMsg: string) => ({ repCode, repMsg, repData: null, success: false })

export function newPuzzle(world: World) {
  const { random } = world
  const { fixedGap, puzzles } = memoryOf(world)
  const gap = fixedGap ?? random.between(120, 410)
  const letters = () => random.next().toString(36).slice(2).padEnd(16, 'x').slice(0, 16)
  const token = letters() + letters()
  const secretKey = letters()
  puzzles.set(token, { gap, secretKey })
  const { picture, piece } = drawPuzzle(random, gap)
  return accepted({
    originalImageBase64: picture.toString('base64'),
    jigsawImageBase64: piece.toString('base64'),
    token,
    secretKey,
  })
}

/** The point comes encrypted, as `{"x":…,"y":5}`; each puzzle can be tried once. */
export function checkPuzzle(world: World, { token, pointJson }: Record<string, unknown>) {
  const { puzzles, solved } = memoryOf(world)
  const puzzle = puzzles.get(String(token))
  if (!puzzle) return refused('6110', '验证码已失效，请重新获取')
  puzzles.delete(String(token))
  const point = decryptAes(String(pointJson), puzzle.secretKey)
  const x = Number(point.match(/^\{"x":([\d.]+),"y":5\}$/)?.[1] ?? NaN)
  if (!(Math.abs(x - puzzle.gap) <= TOLERANCE)) return refused('6111', '验证失败')
  solved.add(encryptAes(`${token}---${point}`, puzzle.secretKey))
  return accepted(null)
}
