/** A form with the fields whose values are picked, and the screens on which records are. */
import { createPinia } from 'pinia'
import { createApp, h } from 'vue'
import { loadLanguage } from '@/config/i18n'
import Checked from '@/pages/businessCommon/checked.vue'
import Records from '@/pages/businessCommon/index.vue'
import Overlays from '@/shell/Overlays.vue'
import Shell from '@/shell/Shell.vue'
import { startShell } from '@/shell/stack'
import { standardWindow } from '@/shell/window'
import '@/icons.css'
import '@/theme.css'
import Pickers from './Pickers.vue'

/**
 * The keys are the routes and also what `load` looks up, so a new screen needs only an entry here.
 */
const screens = {
  form: Pickers,
  'pages/businessCommon/index': Records,
  'pages/businessCommon/checked': Checked,
}

// The module stops here until the language is loaded, so no screen is drawn before that.
await loadLanguage()
const app = createApp(() => h(Shell, null, () => h(Overlays)))
app.use(createPinia())
// Stands before the mount, so the shell knows its screens when it is first drawn.
startShell({
  screens: Object.keys(screens).map(route => ({ route, isTabBar: route === 'form', style: standardWindow })),
  load: async route => screens[route as keyof typeof screens],
  unknownStyle: standardWindow,
  entry: () => '/form',
  home: () => '/form',
})
app.mount('#app')
