/** Where clues come from, and what an advertisement brings along. */
import type { InfoRow } from '@/components/record/InfoRows.vue'
import type { GlyphName } from '@/config/glyphs'
import { lookup, vocabulary } from '@/config/vocabulary'
import { JSONparse } from '@/util/data'
import { orDash } from '@/util/shownText'

interface Channel {
  value: string
  glyph: GlyphName
}

const channel = (value: string, glyph: GlyphName): Channel => ({ value, glyph })

/** How a clue came in. */
export const dataSource = vocabulary<Channel>({
  douyin: channel('抖音', 'horn'),
  feiyu: channel('巨量', 'horn'),
  tengxun: channel('腾讯', 'horn'),
  baidu: channel('百度', 'horn'),
  pc: channel('PC端', 'document'),
  app: channel('手机端', 'phone'),
  wechat: channel('微信', 'message-comments'),
  api: channel('API', 'share'),
  ocr: channel('OCR', 'picture'),
  imp: channel('批量导入', 'upload'),
})

/** As the forms of advertisements name them; some numbers mean nothing. */
const receptionResource = vocabulary({
  0: '字节-巨量广告',
  1: '字节-巨量广告',
  2: '其他渠道-外部导入',
  5: '字节-抖音企业号',
  7: '字节-巨量线索',
  8: '字节-云店',
  9: '字节-星图',
  10: '字节-获客宝',
  11: '字节-住小帮',
})

const clueTypeData = vocabulary({
  0: '字节-表单提交',
  1: '字节-在线咨询',
  2: '字节-智能电话',
  3: '字节-网页回呼',
  4: '字节-卡券',
  5: '字节-抽奖',
})

/** The names are the platform's own, radicals in place of some characters included. */
const tenxunType = vocabulary({
  OUTER_TRAFFIC: '其他',
  OFFLINE: '外部导⼊',
  AD_PREVIEW: '⼴告创意',
  XJ: '蹊径落地⻚',
  ONE_LEAF: '⼀叶智能',
  WECHAT_CANVAS: '微信原⽣推⼴⻚',
  XUNDA: '讯达⼩程序',
  INTERACTIVEPAGE: '互动落地⻚',
  JIAOPEITONG: '教培通',
  YOUJU: '优居',
  YIXIN: '亦芯',
  AITUI: '艾推',
  CMS: 'CMS落地⻚',
})

/** What the platform tells of it; `midInfo` is JSON text. */
export type AdResource = Readonly<Record<string, string | number | null>>

/** Label to the member that holds its value. */
const platformRows: Partial<Record<string, Record<string, string>>> = {
  feiyu: {
    广告主id: 'advId',
    广告主名称: 'advName',
    广告id: 'promotionId',
    广告名称: 'promotionName',
    广告资源id: 'receptionResourceId',
    流量来源: 'appName',
  },
  baidu: {
    基木鱼站点ID: 'siteId',
    基木鱼页面ID: 'pageId',
    基木鱼页面名称: 'pageName',
    广告省份: 'areaProvince',
    广告城市: 'area',
    广告计划ID: 'planId',
    广告计划: 'planName',
    广告单元ID: 'unitId',
    广告单元: 'unitName',
    广告创意ID: 'creativeId',
    广告创意: 'creativeName',
    广告关键词ID: 'keywordId',
    广告关键词: 'keyword',
    广告搜索词: 'searchWord',
    流量来源: 'appName',
    流量渠道: 'advName',
  },
  tengxun: {
    广告主id: 'advId',
    推广计划id: 'planId',
    推广计划名称: 'planName',
    广告组id: 'unitId',
    广告组名称: 'unitName',
    流量来源: 'appName',
  },
}

/** Where the advertisement was seen; nothing for clues that did not come from one of the platforms. */
export function trafficOf(source = '', resource?: AdResource | null): string | undefined {
  if (!platformRows[source]) return undefined
  const name = orDash(resource?.appName)
  return source === 'tengxun' ? (lookup(tenxunType, name) ?? name) : name
}

const rowsOf = (members: Record<string, string> = {}, values: AdResource): InfoRow[] =>
  Object.entries(members).map(([label, member]) => [label, orDash(values[member])])

const contents = { 标题ID: 'titleId', 视频ID: 'videoId', 图片ID: 'imageId' }

export function dataSourceDetail(source = '', resource: AdResource): InfoRow[] {
  const { clueType, clueSource, externalUrl, midInfo } = resource
  return [
    ...rowsOf(platformRows[source], { ...resource, appName: trafficOf(source, resource) ?? '' }),
    ['线索类型', orDash(lookup(clueTypeData, clueType))],
    ['线索类型', orDash(lookup(receptionResource, clueSource))],
    ['落地页链接', externalUrl, 'link'],
    ...(midInfo ? rowsOf(contents, Object(JSONparse(midInfo))) : []),
  ]
}
