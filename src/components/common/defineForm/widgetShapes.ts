/** What stands in a form until a widget has come, as high as that will be: the fields below keep their places. */
import { h } from 'vue'
import { delHtmlTag } from '@/util/richText'
import './widgetShapes.css'

interface Widget {
  modelValue?: unknown
  disabled?: boolean
}

export const boxShape = () => h('i', { class: 'shape shape--box' })

/** A button, and a row for each file. */
export function filesShape({ modelValue }: Widget) {
  const rows = Array.isArray(modelValue) ? modelValue.length + 1 : 1
  return h('i', { class: 'shape shape--box', style: { height: `${44 * rows}px` } })
}

export const signatureShape = ({ modelValue }: Widget) =>
  h('i', { class: ['shape shape--box', modelValue && 'shape--signature'] })

export const editorShape = ({ modelValue, disabled }: Widget) =>
  h('p', { class: ['shape shape--box shape--editor', disabled && 'is-disabled'] }, delHtmlTag(modelValue))
