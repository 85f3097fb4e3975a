/** Where the server is, and the keys that a build may carry. Fixed for the life of the process. */
import { storage } from '@/shell/storage'

const WEB_ADDRESS = /^https?:\/\/[^/]/i

const buildServer = import.meta.env.VITE_SERVER ?? ''
const knownServer = storage.get<string>('BUILD_SERVER')
storage.set('BUILD_SERVER', buildServer)
/** The server has moved since the app was last opened: what is stored leads to the old one. */
const hasMoved = knownServer !== undefined && knownServer !== buildServer

/** The server's address: what is stored wins, then the build's setting, then the page's own origin. */
function serverAddress(key: string): string {
  const stored = storage.text(key)
  // others than the app write it: without an address the server would be out of reach for good
  const isGood = !hasMoved && WEB_ADDRESS.test(stored)
  const address = (isGood ? stored : buildServer || location.origin).replace(/\/+$/, '')
  storage.set(key, address)
  return address
}

const BASE_DOMAIN = serverAddress('BASE_DOMAIN')

export const appConfig = {
  BASE_DOMAIN,
  BASE_DOMAIN_SOCKET: serverAddress('BASE_DOMAIN_SOCKET'),
  BASE_API: `${BASE_DOMAIN}/api`,
  STATIC_URL: `${BASE_DOMAIN}/api`,
  /** The server's own web pages. */
  MOBILE_URL: `${BASE_DOMAIN}/mobile`,
  filePreview: '/system/files/preview',
  filePreviewMember: '/system/member/files/preview',
  /** Of the installed app: it alone may sign the user in on a page that it shows in a frame. */
  APP_ORIGIN: import.meta.env.VITE_APP_ORIGIN || location.origin,
  /** The site of the AI chat, which is none of the server's. */
  CHAT_SITE: import.meta.env.VITE_CHAT_SITE ?? '',
  /** Of outside courses, which have a site of their own. */
  COURSE_SITE: import.meta.env.VITE_COURSE_SITE ?? '',
  /** A page that plays videos in place of the app's own player. */
  VIDEO_PLAYER: import.meta.env.VITE_VIDEO_PLAYER ?? '',
  /** Companies whose portal bears the brand in its title, by their identities. */
  TITLE_BRAND_IDENTITIES: (import.meta.env.VITE_TITLE_BRAND_IDENTITIES ?? '')
    .split(',')
    .map(identity => identity.trim())
    .filter(Boolean),
  SHOW_REGISTER: true,
  GD_MAP_KEY: import.meta.env.VITE_AMAP_KEY ?? '',
  BAIDU_MAP_KEY: import.meta.env.VITE_BAIDU_MAP_KEY ?? '',
} as const
