/** A small app of trivial screens that shows what the shell does, without server or sign-in. */
import { createApp } from 'vue'
import Shell from '@/shell/Shell.vue'
import * as feedback from '@/shell/feedback'
import * as stack from '@/shell/stack'
import { standardWindow, type ScreenEntry, type WindowStyle } from '@/shell/window'
import '@/theme.css'
import { Fragile, mistakes } from './fragile'
import Note from './Note.vue'
import Unknown from './Unknown.vue'

const style: WindowStyle = { ...standardWindow, navigationStyle: 'default' }

const screens: ScreenEntry[] = [
  { route: 'home', isTabBar: true, style: { ...style, enablePullDownRefresh: true } },
  { route: 'news', isTabBar: true, style },
  { route: 'note', style },
  { route: 'fixed', style: { ...style, popGesture: 'none' } },
  { route: 'fragile', style },
  { route: 'overlay', style: { ...style, transparent: true } },
]

/** What the screens did, in order. */
const log: string[] = []
/** Routes whose file is out of reach for now. */
const unreachable = new Set<string>()
/** Routes whose file stays on its way. */
const held = new Set<string>()

Object.assign(window, { shell: { ...stack, ...feedback, log, unreachable, held, mistakes } })

stack.startShell({
  screens,
  load: async route => {
    if (unreachable.has(route)) throw new Error('no line')
    if (held.has(route)) return new Promise(() => undefined)
    if (route === 'fragile') return Fragile
    return screens.some(screen => screen.route === route) ? Note : Unknown
  },
  unknownStyle: style,
  entry: () => '/home',
  home: () => '/home',
})
createApp(Shell).mount('#app')
