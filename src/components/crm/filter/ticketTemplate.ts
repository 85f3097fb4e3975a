/** Tickets are narrowed by the fields of one template, which the user chooses or the list's view says. */
import { computed, onScopeDispose, shallowRef, watch, type ShallowRef } from 'vue'
import { onSignedInAgain } from '@/common/session'
import { getFormItem } from '@/mixins/forms/formDefinitions'
import { JSONparse } from '@/util/data'
import type { DefineFormVo } from '@/util/defineForm/model'
import type { Chip, Chosen } from '@/util/filters'
import type { ViewConfig } from '@/util/listFilter'
import { orNothing } from '@/util/requests'

export interface TicketType extends Chip {
  ticketTemplateVoList?: Chip[]
}

export interface TicketListProps {
  ticketTypeList?: TicketType[]
  /** The one template whose tickets the screen lists. */
  ticketTemplateId?: string
  /** The view that is shown. */
  layoutObj?: ViewConfig
}

export function useTicketTemplate(props: TicketListProps, chosen: ShallowRef<Chosen>) {
  // The view's template goes before that of the screen; an empty id counts as none.
  const fixedId = computed(() => props.layoutObj?.templateId || props.ticketTemplateId)
  const ticketTypes = computed(() => props.ticketTypeList ?? [])
  /** The type tapped last, whose templates are offered: another tap takes its mark, not them. */
  const tappedType = shallowRef('')
  // Runs at once, so that the templates read right after a tap are those of the new type. An id
  // that is gone changes nothing here.
  watch(
    () => chosen.value.ticketTemplateTypeId?.[0],
    id => id && (tappedType.value = id),
    { flush: 'sync' },
  )
  const templates = computed(
    () => ticketTypes.value.find(({ id }) => id === tappedType.value)?.ticketTemplateVoList ?? [],
  )
  // A chosen template counts only while the tapped type offers it. Tapping another type thus
  // leaves no template, and the watcher on templateId below then empties the choice.
  const templateId = computed(
    () => fixedId.value || templates.value.find(({ id }) => chosen.value.templateId?.includes(id))?.id,
  )

  // A new view, fixed template or list of types starts the choice over: the type that has the
  // fixed template is chosen along with it. Where no type has it, or none is fixed, both choices
  // are emptied, whatever the user had tapped.
  watch(
    [() => props.layoutObj, fixedId, ticketTypes],
    () => {
      const type = ticketTypes.value.find(({ ticketTemplateVoList }) =>
        ticketTemplateVoList?.some(({ id }) => id === fixedId.value),
      )
      tappedType.value = type?.id ?? ''
      chosen.value = {
        ...chosen.value,
        ticketTemplateTypeId: type ? [type.id] : [],
        templateId: type ? [fixedId.value!] : [],
      }
    },
    { immediate: true },
  )

  const fields = shallowRef<DefineFormVo[]>([])
  async function loadFields(): Promise<void> {
    const id = templateId.value
    if (!id) return
    const loaded = (await orNothing(getFormItem('ticket', id))) ?? []
    // The template may have changed during the wait; an answer for the former one is dropped.
    if (id === templateId.value) fields.value = loaded.filter(({ formType }) => formType !== 'group')
  }
  watch(
    templateId,
    id => {
      // Emptied before loading, so that the former template's fields do not stand under the new
      // one.
      fields.value = []
      // another type has other templates
      if (!id) chosen.value = { ...chosen.value, templateId: [] }
      void loadFields()
    },
    { immediate: true },
  )
  // Repeats the load for the template that is current by then, until the scope ends.
  onScopeDispose(onSignedInAgain(loadFields))
  // The view's page settings narrow the fields to those it names; settings that are absent or
  // empty leave all of them.
  const shownFields = computed(() => {
    const shown = JSONparse<{ id: string }[] | null>(props.layoutObj?.pageJson)
    return shown?.length
      ? fields.value.filter(field => shown.some(({ id }) => id === field.id))
      : fields.value
  })

  return {
    isTemplateFixed: computed(() => Boolean(fixedId.value)),
    ticketTypes,
    templates,
    fields: shownFields,
  }
}
