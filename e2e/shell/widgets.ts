/** One widget at a time, with the properties that a test gives it; what it tells is written down. */
import { createPinia } from 'pinia'
import { createApp, defineComponent, h, reactive, type Component } from 'vue'
import FileListView from '@/components/common/files/FileListView.vue'
import DynamicMap from '@/components/common/map/DynamicMap.vue'
import MapView from '@/components/common/map/MapView.vue'
import UaMarkdown from '@/components/common/markdown/UaMarkdown.vue'
import EditorHtml from '@/components/common/text/EditorHtml.vue'
import RichText from '@/components/common/text/RichText.vue'
import EventRecord from '@/components/record/journey/EventRecord.vue'
import { unknownStyle } from '@/config/screens'
import Overlays from '@/shell/Overlays.vue'
import { phone, simulator } from '@/shell/phone'
import Shell from '@/shell/Shell.vue'
import { startShell } from '@/shell/stack'
import '@/icons.css'
import '@/theme.css'

/**
 * The keys are the names that a test writes into `shown.widget`; one that isn't listed would give
 * `h` nothing to draw.
 */
const widgets: Record<string, Component> = {
  DynamicMap,
  EditorHtml,
  EventRecord,
  FileListView,
  MapView,
  RichText,
  UaMarkdown,
}

const shown = reactive({ widget: '', props: {} as Record<string, unknown> })
/**
 * Kept in the order of arrival, with the name as the widget emits it.
 */
const events: [name: string, payload: unknown][] = []
/**
 * Turns event names into the listener properties that Vue expects: `markertap` becomes
 * `onMarkertap`, and `update:modelValue` becomes `onUpdate:modelValue`. Only the first letter
 * changes.
 */
const listen = Object.fromEntries(
  [
    'toc',
    'scrollTop',
    'tap',
    'markertap',
    'callouttap',
    'regionchange',
    'update:modelValue',
    'commentReply',
  ].map(name => [
    `on${name[0]!.toUpperCase()}${name.slice(1)}`,
    (payload: unknown) => events.push([name, payload]),
  ]),
)
Object.assign(window, { shown, events, phone, simulator })

/**
 * Draws nothing until a widget is named. The listeners are spread last, so they win over
 * properties of the same name that a test passes.
 */
const Screen = defineComponent(
  () => () => shown.widget && h(widgets[shown.widget]!, { ...shown.props, ...listen }),
)

startShell({
  screens: [{ route: 'widget', isTabBar: true, style: unknownStyle }],
  load: async () => Screen,
  unknownStyle,
  entry: () => '/widget',
  home: () => '/widget',
})
createApp(() => h(Shell, null, () => h(Overlays)))
  .use(createPinia())
  .mount('#app')
