/** The files of all screens. Their list is long, so the start does without it. */
import type { Component } from 'vue'
import type { Query } from '@/shell/address'

export type ScreenModule = { default: Component }

const files = import.meta.glob<ScreenModule>([
  '../{pages,crm,tallwick,qwAssistant,member}/**/*.vue',
  '!../**/components/**',
])
const tips = '../pages/jumpTips/jumpTips.vue'

/** What an address must say for there to be something to show: an `id` where the route ends in `detail`. */
const needed: Record<string, string> = {
  'crm/pages/crmList/crmList': 'type',
  'pages/preview/preview': 'onlinePath',
  'pages/review/reviewDetail': 'procInsId',
  // a course of another site, or its list
  'pages/study/detail': '',
  'pages/study/onlineStudy/studyVideo': 'id',
  'pages/study/onlineStudy/test/index': 'id',
  'qwAssistant/pages/goodFriend/editBasicInformation': 'id',
  'qwAssistant/pages/goodFriend/follow': 'id',
  'qwAssistant/pages/groupChat/announcement': 'id',
  'qwAssistant/pages/groupChat/member': 'id',
  'qwAssistant/pages/groupChatWx/announcement': 'id',
  'qwAssistant/pages/groupChatWx/member': 'id',
  'qwAssistant/pages/knowledge/listData': 'id',
  'qwAssistant/pages/wx/editBasicInformation': 'id',
  'tallwick/pages/addTicket/editModule': 'id',
  'tallwick/pages/ticketList/ticketList': 'type',
}

function lacksSubject(route: string, query: Query): boolean {
  const name = needed[route] ?? (/details?$/i.test(route) ? 'id' : '')
  return name !== '' && !query[name]
}

/** A screen's route is its file's path. One that is not there shows the tip in its place. */
export const loadScreen = (route: string, query: Query): Promise<ScreenModule> =>
  lacksSubject(route, query)
    ? import('@/shell/NothingToShow.vue')
    : (files[`../${route}.vue`] ?? files[tips]!)()
