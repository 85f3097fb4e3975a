/** The files of all screens. Their list is long, so the start does without it. */
import type { Component } from 'vue'

export type ScreenModule = { default: Component }

const files = import.meta.glob<ScreenModule>([
  '../{pages,crm,tallwick,qwAssistant,member}/**/*.vue',
  '!../**/components/**',
])
const tips = '../pages/jumpTips/jumpTips.vue'

/** A screen's route is its file's path. One that is not there shows the tip in its place. */
export const loadScreen = (route: string) => (files[`../${route}.vue`] ?? files[tips]!)()
