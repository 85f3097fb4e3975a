import { computed, inject, type ComputedRef, type InjectionKey } from 'vue'
import type { DefinedForm, FormEntry } from '@/mixins/forms/definedForm'
import type { FormStyleItem } from '@/util/defineForm/layout'
import { attributesOf, isOn, type DefineFormVo } from '@/util/defineForm/model'

/** What every part of a form that is being filled in has at hand. */
export interface Editor {
  form: DefinedForm
  /** Asks for the figures that depend on what has changed. */
  recalculate: () => Promise<void>
  options: { validateIndex: number | string; checkRequire: boolean }
}

export const editorKey: InjectionKey<Editor> = Symbol('form editor')

export const useEditor = (): Editor => inject(editorKey)!

/** What a field's widget is given, beside its value as `v-model`. */
export interface WidgetProps {
  field: DefineFormVo
  entry: FormEntry
  disabled: boolean
}

/** How much text a field takes, for its input. */
export function wordLimits(field: DefineFormVo): {
  minlength?: number | string
  maxlength?: number | string
} {
  const { isEnable, minWordsNumber, maxWordsNumber } = attributesOf(field).limitWords ?? {}
  return isOn(isEnable) ? { minlength: minWordsNumber ?? 0, maxlength: maxWordsNumber ?? 9999 } : {}
}

export interface Place {
  item: FormStyleItem
  entry: FormEntry
}

/**
 * The places of one level of the layout. Those whose field the form lacks are left out, and so is the record
 * that owns a row of a sub-form.
 */
export function useFormPlaces(items: () => FormStyleItem[]): ComputedRef<Place[]> {
  const { form } = useEditor()
  return computed(() => {
    const fields = new Map(form.fields.value.map(field => [field.identification, field]))
    return items().flatMap(item => {
      const field = fields.get(item.identification)
      const entry = field && form.entryById(field.id)
      return entry && field.formType !== 'master' ? { item, entry } : []
    })
  })
}
