/*
 * Checks that the region text parses into the expected tree and that stored code paths turn into
 * the right names. The text is read and parsed once, while the module loads, and the tests share
 * that tree without changing it. Since codes are counted from positions, the sizes and last entry
 * catch names that were added or dropped.
 */
import { readFileSync } from 'node:fs'
import { describe, expect, it } from 'vitest'
import { certainRegions, readRegions, regionData, type RegionCodeNode } from './regions'

const { tree } = readRegions(readFileSync('src/config/regions.txt', 'utf8'))
const china = tree[0]!

/** How many regions lie so many levels below some. */
const count = (nodes: readonly RegionCodeNode[] = [], depth = 0): number =>
  depth ? nodes.reduce((sum, { children }) => sum + count(children, depth - 1), 0) : nodes.length

describe('the table', () => {
  it('has all countries, and China to its districts', () => {
    expect([0, 1, 2, 3].map(depth => count([china], depth))).toEqual([1, 34, 498, 2744])
    expect(tree).toHaveLength(252)
    // The last of 252 countries has offset 251, so its code is 1000000 + 251; a country inserted
    // anywhere before it would shift this code.
    expect(tree.at(-1)).toEqual({ value: 1000251, label: '加那利群岛' })
    const sizes = china.children!.map(
      ({ label, children }) => `${label} ${count(children)} ${count(children, 1)}`,
    )
    expect(sizes.join()).toBe(
      '北京 16 0,天津 16 0,河北 11 172,山西 11 119,内蒙古 12 101,辽宁 14 100,吉林 9 60,黑龙江 13 128,' +
        '上海 18 0,江苏 13 104,浙江 11 90,安徽 16 105,福建 9 85,江西 11 99,山东 17 140,河南 18 158,' +
        '湖北 17 99,湖南 14 122,广东 21 124,广西 14 109,海南 19 3,重庆 41 0,四川 21 183,贵州 9 88,' +
        '云南 16 129,西藏 7 73,陕西 10 107,甘肃 14 87,青海 8 43,宁夏 5 22,新疆 19 94,台湾 23 0,' +
        '香港 18 0,澳门 7 0',
    )
  })

  it('has a part that is certain', () => {
    const certain = certainRegions(tree)
    expect([0, 1, 2].map(depth => count(certain, depth))).toEqual([252, 34, 0])
    // A province keeps its code but loses its children, so `toEqual` would fail if its 11 cities
    // were still attached.
    expect(certain[0]!.children![2]).toEqual({ value: 1100002, label: '河北' })
  })
})

// Offsets add up along the path: 河北 is third (2) and 唐山 second below it (1), giving 1110000 + 3.
// The district 1111010 has offset 10, so it stands eighth there (3 + 7).
it.each([
  [[1000000], '中国'],
  [[1000000, 1100000, 1110000], '中国 北京 东城'],
  [[1000000, 1100000, 1110001], '中国 北京 西城'],
  [[1000000, 1100001, 1110001], '中国 天津 和平'],
  [[1000000, 1100002, 1110002, 1111002], '中国 河北 石家庄 长安区'],
  [[1000000, 1100002, 1110003, 1111010], '中国 河北 唐山 滦\u3000县'],
  [[1000000, 1100020, 1110020, 1111020], '中国 海南 海口 秀英区'],
  [[1000001, 1100001], '阿尔巴尼亚 爱尔巴桑'],
  [[1000133, 1100133, 1110135], '美国 阿肯色 小石城'],
  [[1000018, 1100018, 1110018, 1111018], '澳大利亚 北部地区 北帕默斯顿'],
  [[1000000, 9, '', '1100001'], '中国 天津'],
  ['["1000000", "1100001"]', '中国 天津'],
  [JSON.stringify('[1000251]'), '加那利群岛'],
  ['', ''],
  ['中国', ''],
  ['1000000', ''],
  [{ value: 1000000 }, ''],
  [[], ''],
])('reads %j as "%s"', (stored, names) => {
  expect(regionData(stored, tree).join(' ')).toBe(names)
})
