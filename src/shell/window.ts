/** How the window of a screen looks and what a finger may do to it. */
export interface WindowStyle {
  navigationBarTitleText: string
  navigationBarBackgroundColor: string
  /** `custom`: the screen draws its own header; `default`: the shell's navigation bar stands above it. */
  navigationStyle: 'default' | 'custom'
  /** Seen behind the content. */
  backgroundColor: string
  enablePullDownRefresh: boolean
  /** `adjustPan`: the window slides up for the soft keyboard; `adjustResize`: it shrinks. */
  softinputMode: 'adjustResize' | 'adjustPan'
  animationType: 'slide-in-right' | 'fade-in'
  /** The screen below shows through. */
  transparent: boolean
  /** `none`: the edge swipe does nothing. */
  popGesture: 'close' | 'none'
}

/** A window as most are: its screen draws its own header and is closed by a swipe. */
export const standardWindow: WindowStyle = {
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

export interface ScreenEntry {
  /** Without a leading slash: `pages/login/login`. */
  route: string
  /** What links from outside call it. */
  alias?: string
  /** A root that stays alive and is reached by switching to it. */
  isTabBar?: boolean
  style: WindowStyle
}
