/// <reference types="vite/client" />

interface ImportMetaEnv {
  /** Address of the company's server; without it the page's own origin. */
  readonly VITE_SERVER?: string
  /** Origin of the installed app, for the web pages that it shows. */
  readonly VITE_APP_ORIGIN?: string
  readonly VITE_AMAP_KEY?: string
  readonly VITE_BAIDU_MAP_KEY?: string
  readonly VITE_CHAT_SITE?: string
  readonly VITE_COURSE_SITE?: string
  readonly VITE_VIDEO_PLAYER?: string
  readonly VITE_TITLE_BRAND_IDENTITIES?: string
  /** Where the maps' scripts come from. */
  readonly VITE_AMAP_HOST?: string
  readonly VITE_BAIDU_HOST?: string
}

declare const __APP_VERSION__: string
