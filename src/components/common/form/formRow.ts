/** The rows of a form: a label and what it names. */
import './formRow.css'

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
