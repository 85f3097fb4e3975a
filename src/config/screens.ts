/** Every screen that the app can open, with the window it stands in. */
import { standardWindow, type ScreenEntry, type WindowStyle } from '@/shell/window'

/** The window of an address that names no screen. */
export const unknownStyle: WindowStyle = {
  ...standardWindow,
  navigationStyle: 'default',
  navigationBarTitleText: '提示',
  navigationBarBackgroundColor: '#F1F4F7',
}

/**
 * Routes in this module have no leading slash, while an `Address` has one. The spelling must equal
 * what `routes` joins from area and name, since tabs are found by exact comparison.
 */
export const ENTRY_ROUTE = 'crm/pages/crmPage/crmPage'
/** The portal's home. */
export const PORTAL_ROUTE = 'member/pages/ticket/ticket'
/**
 * Its prefix `pages/login/` makes `isWayIn` true for this screen; moving it to another folder
 * would change that.
 */
export const LOGIN_ROUTE = 'pages/login/login'
/**
 * Neither prefix in `isWayIn` matches this route, so the lock screen does not count as a way in.
 */
export const LOCK_ROUTE = 'pages/error/530'

/** The screens to which other clients link, with somebody to take over. */
export const isHandOver = (route: string): boolean => /^pages\/(thirdIndex|workWxCallback)\//.test(route)
/** The screens that bring a user in: they know where the way goes on, and nobody comes back to them. */
export const isWayIn = (route: string): boolean => route.startsWith('pages/login/') || isHandOver(route)

/**
 * Membership here alone sets `isTabBar`; the folder name does not. `pages/tabbar/mine`, for
 * example, lies in a `tabbar` folder but is no tab.
 */
const tabRoutes: string[] = [
  ENTRY_ROUTE,
  'tallwick/pages/tabbar/ticket/ticket',
  'pages/toDeal/index',
  'qwAssistant/pages/index',
  'tallwick/pages/tabbar/notice/notice',
  PORTAL_ROUTE,
  'member/pages/my/index',
]

/**
 * Each key is the front of a route and each entry the rest, so `crm/pages` and `crmList/clue` give
 * `crm/pages/crmList/clue`, which `loadScreen` turns into the file path
 * `../crm/pages/crmList/clue.vue`. A new screen needs an entry here, or `knownAddress` refuses its
 * address. `as const` keeps the strings as literal types; without it `ScreenRoute` would accept
 * any name below an area.
 */
const routes = {
  'crm/pages': [
    'setScreen/setScreen',
    'crmPage/crmPage',
    'crmPage/dynamic',
    'crmList/crmList',
    'crmList/clue',
    'crmList/customer',
    'crmList/agent',
    'crmList/deputy',
    'crmList/opportunity',
    'crmList/quotation',
    'crmList/quotationParticular',
    'crmList/contacts',
    'crmList/contract',
    'crmList/approval',
    'crmList/collection',
    'crmList/plan',
    'crmList/invoice',
    'crmList/arrival',
    'crmList/follow',
    'crmList/call',
    'crmList/sms',
    'customerDetail/clueDetail',
    'customerDetail/customerDetail',
    'customerDetail/share',
    'customerDetail/agentDetail',
    'customerDetail/deputyDetail',
    'contactsDetail/contactsDetail',
    'reviewEvent/review',
    'createCustomer/createCustomer',
    'createCustomer/createClue',
    'createCustomer/turnClue',
    'createCustomer/createAgent',
    'createCustomer/createDeputy',
    'createCustomer/createOpportunity',
    'createCustomer/createQuotation',
    'createCustomer/createQuotationParticular',
    'newContact/newContact',
    'newContract/newContract',
    'newInvoice/newInvoice',
    'addProduct/addProduct',
    'newApprovalForm/newApprovalForm',
    'newFollowupRecord/newFollowupRecord',
    'setLabelBar/setLabelBar',
    'newInvoiceInfo/newInvoiceInfo',
    'newAddressee/newAddressee',
    'newTurnover/newTurnover',
    'customerDetail/opportunityDetail',
    'customerDetail/quotationDetail',
    'customerDetail/quotationParticularDetail',
    'contractDetail/contractDetail',
    'invoiceDetail/invoiceDetail',
    'receiptDetail/receiptDetail',
    'receiptDetail/receiptInformation',
    'followUpRecordDetails/followUpRecordDetails',
    'callDetail/callDetail',
    'smsDetail/smsDetail',
    'approvalFormDetail/approvalFormDetail',
    'collection/collectionDetail',
    'collection/editCollection',
    'collection/planDetail',
    'collection/editPlan',
    'collection/batchAdd',
  ],
  pages: [
    'preview/preview',
    'filePreviewPage/filePreviewPage',
    'file/fileList',
    'businessCommon/index',
    'businessCommon/checked',
    'login/login',
    'login/company',
    'login/messageLogin',
    'thirdIndex/thirdIndex',
    'thirdIndex/pcToMobile',
    'workWxCallback/workWxCallback',
    'language/language',
    'accountManage/accountManage',
    'passwordManage/passwordManage',
    'tabbar/mine',
    'tabbar/agreement',
    'error/530',
    'jumpTips/jumpTips',
    'app-manager/version',
    'review/review',
    'review/reviewDetail',
    'toDeal/index',
    'schedule/form',
    'schedule/detail',
    'schedule/writeResults',
    'workTasks/form',
    'workTasks/detail',
    'visiting/visiting',
    'visiting/locationAcquisition',
    'study/curriculum',
    'study/detail',
    'study/onlineStudy/index',
    'study/onlineStudy/detail',
    'study/onlineStudy/studyVideo',
    'study/onlineStudy/online',
    'study/onlineStudy/record',
    'study/onlineStudy/readOverList',
    'study/onlineStudy/review',
    'study/onlineStudy/reviewDetail',
    'study/onlineStudy/noteTranslation',
    'study/onlineStudy/studyRecord',
    'study/onlineStudy/test/index',
    'globalSearch/index',
    'chatAi/index',
  ],
  'tallwick/pages': [
    'tabbar/ticket/ticket',
    'ticketList/ticketList',
    'ticketDetail/ticketDetail',
    'ticketDetail/moduleDetail',
    'ticketDetail/addReply',
    'childTicketDetail/childTicketDetail',
    'addTicket/addTicket',
    'addTicket/editModule',
    'updateTicket/updateTicket',
    'autoTicket/ticketList',
    'autoTicket/chatRecord',
    'tabbar/notice/notice',
  ],
  'qwAssistant/pages': [
    'index',
    'addCustomer/addCustomer',
    'preview/preview',
    'database/database',
    'database/verbalTrick',
    'sop/sop',
    'knowledge/index',
    'knowledge/list',
    'knowledge/listData',
    'knowledge/detail',
    'knowledge/input',
    'knowledge/userInfo',
    'goodFriend/goodFriend',
    'goodFriend/friendDetails',
    'goodFriend/editBasicInformation',
    'goodFriend/follow',
    'goodFriend/messageRecord',
    'wx/index',
    'wx/friendWxDetails',
    'wx/editBasicInformation',
    'wx/messageRecord',
    'groupChat/groupChat',
    'groupChat/groupDetail',
    'groupChat/member',
    'groupChat/announcement',
    'groupChatWx/index',
    'groupChatWx/detail',
    'groupChatWx/member',
    'groupChatWx/announcement',
    'ai/index',
    'orientation/realTimePosition',
    'orientation/realTimePositionDetail',
  ],
  'member/pages': [
    'ticket/ticket',
    'ticket/ticketList',
    'ticket/addTicket',
    'ticket/success',
    'ticket/ticketDetail',
    'ticket/addReply',
    'my/index',
    'my/passwordManage',
    'my/accountManage',
    'my/infoModify',
    'login/login',
    'login/register',
  ],
} as const

/**
 * Taken from the value, so the types follow whenever an entry is added or removed.
 */
type Routes = typeof routes
/**
 * The mapped type joins each area only with its own names, and the index at the end turns the
 * result into one union. A single template over all areas and all names would also admit pairs
 * that do not exist, such as `member/pages/crmList/clue`.
 */
type ScreenRoute = { [Area in keyof Routes]: `${Area}/${Routes[Area][number]}` }[keyof Routes]

/** A screen of the app. */
export type Route = `/${ScreenRoute}`
/** A screen, with what it is told or without. */
export type Address = Route | `${Route}?${string}`

/**
 * A screen without an entry gets an empty title in `screens`. The key type ties this table to
 * `routes`: renaming a route there makes its old key here a type error, and the title has to move
 * with it.
 */
const titles: Partial<Record<ScreenRoute, string>> = {
  'pages/preview/preview': '预览',
  'pages/file/fileList': '下载管理',
  'pages/jumpTips/jumpTips': '提示',
  'pages/schedule/form': '待办',
  'pages/schedule/detail': '详情',
  'pages/schedule/writeResults': '写结果',
  'pages/workTasks/form': '任务',
  'pages/workTasks/detail': '详情',
  'pages/visiting/visiting': '签到',
  'pages/visiting/locationAcquisition': '定位获取',
  'pages/study/detail': 'Corvell销售云',
  'pages/study/onlineStudy/noteTranslation': 'Corvell销售云',
  'pages/study/onlineStudy/studyRecord': 'Corvell销售云',
  'pages/study/onlineStudy/test/index': 'Corvell销售云',
  'qwAssistant/pages/goodFriend/follow': '写跟进',
  'qwAssistant/pages/goodFriend/messageRecord': '会话',
  'qwAssistant/pages/wx/messageRecord': '会话',
  'qwAssistant/pages/groupChat/member': '群成员',
  'qwAssistant/pages/groupChat/announcement': '群公告',
  'member/pages/ticket/addReply': '工单回复',
  'member/pages/my/index': '我的',
  'member/pages/my/passwordManage': '修改密码',
  'member/pages/my/accountManage': '账号管理',
  'member/pages/my/infoModify': '编辑',
  'member/pages/login/login': '登录',
  'member/pages/login/register': '注册',
}

/**
 * These small styles are shared by the entries of `differences`, so a change to one reaches each
 * screen that names it. This one sets the same `navigationStyle` as `unknownStyle` does.
 */
const ownBar: Partial<WindowStyle> = { navigationStyle: 'default' }
/**
 * Named by the `createCustomer` screens and the approval form's detail; a new form that needs this
 * mode must be added to `differences` itself, as nothing is derived from its folder.
 */
const pans: Partial<WindowStyle> = { softinputMode: 'adjustPan' }
const pulls: Partial<WindowStyle> = { enablePullDownRefresh: true }
/**
 * Both settings go together for the screens laid over another. `pages/app-manager/version` spreads
 * them to add its own `popGesture`, which leaves the shared object as it is.
 */
const seeThrough: Partial<WindowStyle> = { transparent: true, animationType: 'fade-in' }

/** What single screens have of their own. */
const differences: Partial<Record<ScreenRoute, Partial<WindowStyle>>> = {
  'tallwick/pages/tabbar/ticket/ticket': pulls,
  'crm/pages/createCustomer/createCustomer': pans,
  'crm/pages/createCustomer/createClue': pans,
  'crm/pages/createCustomer/turnClue': pans,
  'crm/pages/createCustomer/createAgent': pans,
  'crm/pages/createCustomer/createDeputy': pans,
  'crm/pages/createCustomer/createOpportunity': pans,
  'crm/pages/createCustomer/createQuotation': pans,
  'crm/pages/createCustomer/createQuotationParticular': pans,
  'crm/pages/approvalFormDetail/approvalFormDetail': pans,
  'pages/app-manager/version': { ...seeThrough, popGesture: 'none' },
  'qwAssistant/pages/database/database': seeThrough,
  'qwAssistant/pages/database/verbalTrick': seeThrough,
  'qwAssistant/pages/sop/sop': seeThrough,
  'qwAssistant/pages/addCustomer/addCustomer': ownBar,
  'pages/preview/preview': ownBar,
  'pages/tabbar/agreement': ownBar,
  'pages/jumpTips/jumpTips': { ...ownBar, navigationBarBackgroundColor: '#F1F4F7' },
  'pages/file/fileList': ownBar,
  'pages/study/onlineStudy/test/index': { popGesture: 'none' },
}

/** Links that the company's customers get name their screen in short. */
const aliases: Partial<Record<ScreenRoute, string>> = { 'qwAssistant/pages/preview/preview': 'preview' }

/**
 * `Object.entries` types the area as a plain string, so the joined text needs the cast. It holds
 * because each name is joined with the area it is listed under, just as in `ScreenRoute`. The
 * order of `routes` is kept.
 */
const allRoutes = Object.entries(routes).flatMap(([area, names]) =>
  names.map(name => `${area}/${name}` as ScreenRoute),
)

/**
 * Later spreads win: the standard window comes first, then the title, then what the screen has of
 * its own. `pages/jumpTips/jumpTips` thus ends with the title 提示, the default navigation style and
 * the background #F1F4F7. A route missing from `differences` spreads `undefined`, which adds
 * nothing, and one missing from `aliases` has an `alias` of `undefined`. Each screen gets a style
 * object of its own, so the standard window is not shared between entries.
 */
export const screens: ScreenEntry[] = allRoutes.map(route => ({
  route,
  alias: aliases[route],
  isTabBar: tabRoutes.includes(route),
  style: { ...standardWindow, navigationBarTitleText: titles[route] ?? '', ...differences[route] },
}))

/** An address that comes from storage, a notice or the server; nothing when it names no screen of the app. */
export function knownAddress(text: string): Address | undefined {
  // Both spellings are accepted and brought to the form with a slash: `pages/study/detail?id=5`
  // becomes `/pages/study/detail?id=5`. Just one slash is taken off again below, so a text that
  // begins with two matches no route.
  const address = text.startsWith('/') ? text : `/${text}`
  // Only what stands before the first question mark is compared; further ones may occur in the
  // query. An empty text leaves an empty route, which matches nothing.
  const [route] = address.slice(1).split('?')
  // The comparison is exact, including case, and knows full routes only, so the alias `preview`
  // yields `undefined`. The result is the whole address with its slash and query, not the bare
  // route. What the query says is not checked here; `loadScreen` decides whether a needed value is
  // there.
  return allRoutes.some(known => known === route) ? (address as Address) : undefined
}
