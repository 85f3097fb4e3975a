/** An app with two screens: a button, and behind it whatever elements it is given. */
import { createApp, defineComponent, h, type VNode } from 'vue'
import Shell from '@/shell/Shell.vue'
import { openScreen, startShell } from '@/shell/stack'
import { standardWindow } from '@/shell/window'
import '@/theme.css'

/** An element as the finished screen has it, or a text. */
export type Twin = string | { tag: string; attributes: Record<string, string>; children: Twin[] }

const draw = (twin: Twin): VNode | string =>
  typeof twin === 'string' ? twin : h(twin.tag, twin.attributes, twin.children.map(draw))

const components = {
  home: defineComponent(() => () => h('button', { id: 'open', onClick: () => openScreen('/bare') }, 'open')),
  bare: defineComponent(() => () => draw((window as unknown as { twin: Twin }).twin)),
}

startShell({
  screens: [
    { route: 'home', isTabBar: true, style: standardWindow },
    { route: 'bare', style: standardWindow },
  ],
  load: async route => components[route as keyof typeof components],
  unknownStyle: standardWindow,
  entry: () => '/home',
  home: () => '/home',
})
createApp(Shell).mount('#app')
