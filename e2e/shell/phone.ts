/** One screen with a rich text and a web page, and all that the phone lays over it. */
import { createApp, defineComponent, h, reactive, ref } from 'vue'
import RichText from '@/components/common/text/RichText.vue'
import { unknownStyle } from '@/config/screens'
import Overlays from '@/shell/Overlays.vue'
import Shell from '@/shell/Shell.vue'
import WebView from '@/shell/WebView.vue'
import { phone, simulator } from '@/shell/phone'
import { startShell } from '@/shell/stack'
import '@/theme.css'

/**
 * A test changes these from outside, and the screen draws itself anew. While `page` is empty there
 * is no WebView at all.
 */
const shown = reactive({ html: '', page: '' })
const messages: unknown[] = []
/**
 * Null until a page is shown. The ref itself goes on `window`, so a test reaches the component
 * through `webView.value`.
 */
const webView = ref<InstanceType<typeof WebView> | null>(null)

Object.assign(window, { phone, simulator, shown, messages, webView })

const Screen = defineComponent(() => () => [
  h(RichText, { html: shown.html }),
  shown.page &&
    h(WebView, { ref: webView, src: shown.page, onMessage: (message: unknown) => messages.push(message) }),
])

startShell({
  screens: [{ route: 'text', isTabBar: true, style: unknownStyle }],
  // The route doesn't matter: there is one screen, and its content comes from `shown`.
  load: async () => Screen,
  unknownStyle,
  entry: () => '/text',
  home: () => '/text',
})
createApp(() => h(Shell, null, () => h(Overlays))).mount('#app')
