/** The rows of a form: a label and what it names. */
import { inject, nextTick, watch, type WatchSource } from 'vue'
import { screenKey } from '@/shell/screen'
import './formRow.css'

/** Each time a form is refused: a screen may hold several, and its first marked row counts, whichever it was. */
export function showFaultOn(refusals: WatchSource<number>): void {
  const screen = inject(screenKey, undefined)
  const show = () =>
    screen?.element
      ?.querySelector('.form-row--wrong')
      ?.scrollIntoView({ block: 'center', behavior: 'smooth' })
  // what was folded has been drawn by then, too
  watch(refusals, () => void nextTick(show))
}

/** A touch beside what a row holds is meant for it: it opens, or takes what is typed. */
export function openRow({ target, currentTarget }: MouseEvent): void {
  if ((target as Element).closest('button, input, textarea, [contenteditable], .sheet')) return
  const box = (currentTarget as Element).querySelector<HTMLElement>(
    '.field-box, .select-face, [contenteditable]',
  )
  const typed = box?.matches('button') ? null : (box?.querySelector<HTMLElement>('input') ?? box)
  if (typed) typed.focus()
  else box?.click()
}
