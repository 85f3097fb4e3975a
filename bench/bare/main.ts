/** An app with two screens: a button, and behind it whatever elements it is given. */
import { createApp, defineComponent, h, type VNode } from 'vue'
import Shell from '@/shell/Shell.vue'
import { navigateTo, startShell } from '@/shell/stack'
import type { WindowStyle } from '@/shell/window'
import '@/theme.css'

/** An element as the finished screen has it, or a text. */
export type Twin = string | { tag: string; attributes: Record<string, string>; children: Twin[] }

const draw = (twin: Twin): VNode | string =>
  typeof twin === 'string' ? twin : h(twin.tag, twin.attributes, twin.children.map(draw))

const style: WindowStyle = {
  navigationBarTitleText: '',
  navigationBarBackgroundColor: '#fff',
  navigationStyle: 'custom',
  backgroundColor: '#fff',
  enablePullDownRefresh: false,
  softinputMode: 'adjustResize',
  animationType: 'slide-in-right',
  transparent: false,
  popGesture: 'close',
}

const components = {
  home: defineComponent(() => () => h('button', { id: 'open', onClick: () => navigateTo('/bare') }, 'open')),
  bare: defineComponent(() => () => draw((window as unknown as { twin: Twin }).twin)),
}

startShell({
  screens: [
    { route: 'home', isTabBar: true, style },
    { route: 'bare', style },
  ],
  load: async route => components[route as keyof typeof components],
  unknownStyle: style,
  entry: () => '/home',
  home: () => '/home',
})
createApp(Shell).mount('#app')
