// the looks that all share come first, for each part to differ from
import './theme.css'
import './icons.css'
import { createPinia } from 'pinia'
import { createApp, watch, type Component } from 'vue'
import { orNothing } from '@/util/requests'
import App from './App.vue'
import { loadLanguage } from './config/i18n'
import type { ScreenModule } from './config/screenFiles'
import { ENTRY_ROUTE, isHandOver, LOGIN_ROUTE, PORTAL_ROUTE, screens, unknownStyle } from './config/screens'
import { listenToPush } from './mixins/phone/push'
import { askForLost, homeRoute, onAppShow } from './mixins/signIn/startUp'
import type { Query } from './shell/address'
import { phone } from './shell/phone'
import { noteMiss } from './shell/renewal'
import { restTaps } from './shell/restedTaps'
import { currentRoute, pressBack, startShell } from './shell/stack'
import { storage } from './shell/storage'
import { moveRowsByWheel } from './shell/wheelRows'
import { useSetupStore } from './store/setup'
import { useSocketStore } from './store/socket'
import { isMember, leadsToOtherPortal, leadsToTicket, withIdentity } from './util/asker'

/** The screens that the app starts with are found at once, the others with the list of all. */
const firstScreens: Record<string, () => Promise<ScreenModule>> = {
  [LOGIN_ROUTE]: () => import('./pages/login/login.vue'),
  [ENTRY_ROUTE]: () => import('./crm/pages/crmPage/crmPage.vue'),
}
const allScreens = () => import('./config/screenFiles')

async function load(route: string, query: Query): Promise<Component> {
  const screen = await (firstScreens[route]?.() ??
    allScreens().then(({ loadScreen }) => loadScreen(route, query)))
  return screen.default
}

async function start() {
  // tells of whatever is loaded late, and did not come
  addEventListener('vite:preloadError', () => void noteMiss())
  // the store looks texts up when it is made
  await loadLanguage()
  const app = createApp(App, { onDrawn: () => document.getElementById('launch')?.remove() })
  app.use(createPinia())
  listenToPush()
  startShell({
    screens,
    load,
    unknownStyle,
    entry: () => (storage.text('mobile_token') ? `/${ENTRY_ROUTE}` : `/${LOGIN_ROUTE}`),
    home: () => (isMember() ? `/${PORTAL_ROUTE}` : homeRoute()),
    complete: withIdentity,
    opensAlone: address => leadsToOtherPortal(address) || leadsToTicket(address),
    givesWay: isHandOver,
  })
  // the login screen asks for that of its own company
  if (currentRoute() !== LOGIN_ROUTE) {
    void orNothing(useSetupStore().fetchAdminSetting())
  }
  app.mount('#app')
  // the tap that follows finds the list there
  addEventListener('pointerdown', () => void orNothing(allScreens()), { once: true, passive: true })

  restTaps()
  moveRowsByWheel()
  phone.onBackKey(() => void pressBack())
  phone.lockPortrait()
  let leftAt = Infinity
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState !== 'visible') return void (leftAt = Date.now())
    const absence = Date.now() - leftAt
    if (isMember()) return
    useSocketStore().renewLine(absence)
    void onAppShow()
  })
  // customers have no use for what the staff's screens need
  watch(isMember, isPortal => isPortal || onAppShow(), { immediate: true })
  askForLost()
}

// the page has told those who need a newer browser
if ('reportError' in window) void start()
