/** A few provinces with their cities and districts, by their official codes. */
export interface PlaceSeed {
  adcode: string
  name: string
  district?: PlaceSeed[]
}

const parse = (code: string, name: string, below: PlaceSeed[] = []): PlaceSeed => ({
  adcode: code,
  name,
  ...(below.length && { district: below }),
})

/** `'330106 西湖区, 330108 滨江区'` */
const places = (text: string): PlaceSeed[] =>
  text.split(', ').map(place => {
    const [code = '', name = ''] = place.split(' ')
    return parse(code, name)
  })

const china = parse('100000', '中国', [
  parse('330000', '浙江省', [
    parse(
      '330100',
      '杭州市',
      places(
        '330102 上城区, 330105 拱墅区, 330106 西湖区, 330108 滨江区, 330109 萧山区, 330110 余杭区, 330113 临平区, 330114 钱塘区',
      ),
    ),
    parse(
      '330200',
      '宁波市',
      places(
        '330203 海曙区, 330205 江北区, 330206 北仑区, 330211 镇海区, 330212 鄞州区, 330281 余姚市, 330282 慈溪市',
      ),
    ),
    parse('330400', '嘉兴市', places('330402 南湖区, 330411 秀洲区, 330481 海宁市, 330483 桐乡市')),
    parse('330600', '绍兴市', places('330602 越城区, 330603 柯桥区, 330604 上虞区, 330681 诸暨市')),
  ]),
  parse('320000', '江苏省', [
    parse(
      '320500',
      '苏州市',
      places(
        '320505 虎丘区, 320506 吴中区, 320507 相城区, 320508 姑苏区, 320509 吴江区, 320583 昆山市, 320585 太仓市',
      ),
    ),
    parse(
      '320200',
      '无锡市',
      places('320205 锡山区, 320206 惠山区, 320211 滨湖区, 320213 梁溪区, 320214 新吴区'),
    ),
  ]),
  parse('310000', '上海市', [
    parse(
      '310100',
      '上海城区',
      places('310104 徐汇区, 310112 闵行区, 310114 嘉定区, 310115 浦东新区, 310117 松江区, 310118 青浦区'),
    ),
  ]),
  parse('440000', '广东省', [
    parse('440100', '广州市', places('440106 天河区, 440112 黄埔区, 440113 番禺区')),
    parse('440300', '深圳市', places('440305 南山区, 440306 宝安区, 440307 龙岗区, 440309 龙华区')),
    parse('441900', '东莞市'),
  ]),
])

export const countries: PlaceSeed[] = [
  china,
  parse('900001', '日本'),
  parse('900002', '德国'),
  parse('900003', '越南'),
]

const sampleStreets = ['城东街道', '新桥街道', '湖滨街道', '工业园区']

/** Streets are asked for one district at a time. */
export const streetsOf = (district: string): PlaceSeed[] =>
  sampleStreets.map((name, index) => parse(`${district}${String(index + 1).padStart(3, '0')}`, name))

/** `'青屿自动化 | 滨江区 330108 | 120.212,30.208 | 江陵路 1760 号'`, all in Hangzhou. */
const landmark = (text: string) => {
  const [name = '', region = '', location = '', address = ''] = text.split(' | ')
  const [adname = '', adcode = ''] = region.split(' ')
  return { name, address, location, pname: '浙江省', cityname: '杭州市', adname, pcode: '330000', adcode }
}

export const landmarks = [
  '青屿自动化 | 滨江区 330108 | 120.212,30.208 | 江陵路 1760 号',
  '江陵路地铁站 | 滨江区 330108 | 120.216,30.205 | 江陵路与江南大道交叉口',
  '星澜食堂 | 滨江区 330108 | 120.2135,30.2091 | 江陵路 1688 号 2 楼',
  '滨江精密仪器产业园 | 滨江区 330108 | 120.2094,30.2112 | 滨安路 1180 号',
  '长河街道办事处 | 滨江区 330108 | 120.2049,30.2043 | 江汉路 1515 号',
  '滨盛路停车场 | 滨江区 330108 | 120.2187,30.2118 | 滨盛路 3867 号',
  '萧山科创中心 | 萧山区 330109 | 120.266,30.184 | 市心北路 857 号',
  '钱塘智造园 | 钱塘区 330114 | 120.351,30.299 | 文渊北路 88 号',
  '临平物流港 | 临平区 330113 | 120.308,30.427 | 兴旺大道 1 号',
].map(landmark)
