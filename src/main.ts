import { createPinia } from 'pinia'
import { createApp, type Component } from 'vue'
import { orNothing } from '@/util/requests'
import App from './App.vue'
import { loadLanguage } from './config/i18n'
import { ENTRY_ROUTE, LOGIN_ROUTE, PORTAL_ROUTE, screens, unknownStyle } from './config/screens'
import { listenToPush } from './mixins/push'
import { isOwnSignIn } from './mixins/signIn/otherSignIn'
import { homeRoute, onAppShow } from './mixins/startUp'
import { phone } from './shell/phone'
import { currentRoute, startShell } from './shell/stack'
import { storage } from './shell/storage'
import { useSetupStore } from './store/setup'
import { isMember } from './util/asker'
import './icons.css'
import './theme.css'

type ScreenModule = { default: Component }

const files = import.meta.glob<ScreenModule>([
  './{pages,crm,tallwick,qwAssistant,member}/**/*.vue',
  '!./**/components/**',
])
const tips = './pages/jumpTips/jumpTips.vue'

/** A screen's route is its file's path. One that is not there yet shows the tip in its place. */
const load = async (route: string) => (await (files[`./${route}.vue`] ?? files[tips]!)()).default

async function start() {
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
  })
  // the login screen asks for that of its own company
  if (currentRoute() !== LOGIN_ROUTE) {
    void orNothing(useSetupStore().fetchAdminSetting())
  }
  app.mount('#app')

  phone.lockPortrait()
  document.addEventListener('visibilitychange', async () => {
    if (document.visibilityState !== 'visible') return
    // what stands here must not mix with what another person may see
    if (isMember() || (await isOwnSignIn('staff'))) void onAppShow()
  })
  void onAppShow()
}

void start()
