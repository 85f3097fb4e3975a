/**
 * The fixed table of the world's regions. Its codes tell a place, not a name: siblings are counted through, so
 * one code recurs under many parents, and only the codes of a whole path name a region.
 *
 * The names stand in `regions.txt`, in the order that stored codes rely on: never sorted, never brought up to
 * date. Each line holds siblings; what is indented below a line belongs to its last name.
 */
import { JSONparse } from '@/util/data'

export interface RegionCodeNode {
  readonly value: number
  readonly label: string
  readonly children?: readonly RegionCodeNode[]
}

export interface RegionTable {
  /** False while names below the countries and China's provinces are a stand-in, whose codes may be wrong. */
  complete: boolean
  tree: readonly RegionCodeNode[]
}

/** The first code of each level: countries, provinces, cities, districts. */
const bases = [1_000_000, 1_100_000, 1_110_000, 1_111_000]

interface Parent {
  children?: RegionCodeNode[]
}

interface Step {
  node: Parent
  /** The places of the path's nodes among their siblings, added up. */
  offset: number
}

export function readRegions(text: string): RegionTable {
  const [mark, ...lines] = text.split('\n')
  const top = { children: [] as RegionCodeNode[] }
  const path: Step[] = [{ node: top, offset: 0 }]

  for (const line of lines.filter(Boolean)) {
    // names may hold other kinds of blanks
    const names = line.replace(/^ +/, '')
    const level = (line.length - names.length) / 2
    const parent = path[level]!
    const siblings = (parent.node.children ??= [])
    for (const label of names.split('、')) {
      const offset = parent.offset + siblings.length
      const node: RegionCodeNode & Parent = { value: bases[level]! + offset, label }
      siblings.push(node)
      path[level + 1] = { node, offset }
    }
  }
  return { complete: mark === 'complete: true', tree: top.children }
}

const withoutChildren = ({ value, label }: RegionCodeNode): RegionCodeNode => ({ value, label })

/** The part of an incomplete table whose codes are right: countries, and China's provinces. */
export const certainRegions = ([china, ...others]: readonly RegionCodeNode[]): RegionCodeNode[] => [
  { ...china!, children: china!.children?.map(withoutChildren) },
  ...others.map(withoutChildren),
]

/** The names along a stored path of codes. A code that fits nowhere is passed over. */
export function regionData(stored: unknown, tree: readonly RegionCodeNode[]): string[] {
  // some values were encoded twice
  const codes = JSONparse(JSONparse(stored))
  if (!Array.isArray(codes)) return []
  const names: string[] = []
  let level = tree
  for (const code of codes) {
    const node = level.find(({ value }) => value === Number(code))
    if (!node) continue
    names.push(node.label)
    level = node.children ?? []
  }
  return names
}
