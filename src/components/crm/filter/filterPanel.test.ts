import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, reactive } from 'vue'
import type { DefineFormVo } from '@/util/defineForm/model'
import { shownSections, type Chosen } from '@/util/filters'
import type { ViewConfig } from '@/util/listFilter'
import { useFilterPanel, type FilterPanelProps } from './filterPanel'

/**
 * The open requests, by template id: calling an entry answers the request with those fields.
 */
const templates: Record<string, (fields: DefineFormVo[]) => void> = {}
// Vitest lifts this above the imports. `templates` is touched only when a form is asked for, and
// by then it exists.
vi.mock('@/mixins/forms/formDefinitions', () => ({
  getFormItem: (_type: string, id: string) => new Promise(resolve => (templates[id] = resolve)),
}))

beforeEach(() => setActivePinia(createPinia()))

const open = (given: FilterPanelProps) => {
  const props = reactive(given) as FilterPanelProps
  // The scope owns the watchers and computed values, as a component would. `run` gives undefined
  // only for a scope that was stopped, hence the mark.
  const panel = effectScope().run(() => useFilterPanel(props))!
  const shown = () => shownSections(panel.sections.value, panel.chosen.value)
  return {
    props,
    panel,
    // `chosen` is a shallow ref: only a new object in its place is noticed, not a change within
    // it.
    choose: (choice: Chosen) => (panel.chosen.value = { ...panel.chosen.value, ...choice }),
    section: (title: string) => shown().find(({ section }) => section.title === title)?.section,
    titles: () => shown().map(({ section }) => section.title),
  }
}
const view = (more: Partial<ViewConfig> = {}) => ({
  id: '1',
  name: '',
  isDefault: 0,
  isEnable: 1,
  sort: 0,
  ...more,
})
const repair = {
  id: 'repair',
  name: '维修',
  ticketTemplateVoList: [
    { id: 'r1', name: '上门' },
    { id: 'r2', name: '返厂' },
  ],
}
const text = (id: string): DefineFormVo => ({ id, name: id, formType: 'text' })

it('asks for tickets by the fields of the template that was chosen last', async () => {
  const { panel, choose, titles } = open({ dataType: 'ticket', ticketTypeList: [repair] })
  expect(titles()).not.toContain('工单模板')
  choose({ ticketTemplateTypeId: ['repair'] })
  expect(titles()).toContain('工单模板')

  choose({ templateId: ['r1'] })
  // Lets the watchers see r1. Without this tick both choices would merge into one, r1 would never
  // be asked for, and there would be no request to answer late.
  await nextTick()
  choose({ templateId: ['r2'] })
  await nextTick()
  // The answers come in the wrong order: the one for r1 arrives last and must not replace the
  // fields of r2.
  templates.r2!([text('故障现象')])
  templates.r1!([text('上门地址')])
  await vi.waitFor(() => expect(titles()).toContain('故障现象'))
  expect(titles()).not.toContain('上门地址')

  // without its mark, the type still offers its templates
  choose({ ticketTemplateTypeId: [] })
  await nextTick()
  expect(titles()).toContain('故障现象')
  expect(panel.result()).toMatchObject({ templateId: 'r2', ticketTemplateTypeId: [] })

  choose({ templateId: [] })
  await nextTick()
  expect(titles()).toContain('工单模板')
  expect(titles()).not.toContain('故障现象')
  expect(panel.result()).toMatchObject({ templateId: '', ticketTemplateTypeId: [], detailList: [] })
})

it('shows the template that the view says, also when the types come later', async () => {
  const { props, panel, section } = open({ dataType: 'ticket', layoutObj: view({ templateId: 'r2' }) })
  // The view names only the template r2. Its type, `repair`, can be found once the types are
  // there.
  props.ticketTypeList = [repair]
  await nextTick()
  expect(section('工单模板')).toMatchObject({ disabled: true })
  expect(panel.result()).toMatchObject({ templateId: 'r2', ticketTemplateTypeId: ['repair'] })
})

it("takes up another view's conditions in place of the fields' choices", async () => {
  const grade = {
    ...text('grade'),
    formType: 'radio',
    formOptionVoList: [{ identification: 'a', value: 'A' }],
  }
  const { props, panel, choose } = open({
    dataType: 'customer',
    defindform: [grade],
    queryMap: 'all',
    layoutObj: view(),
  })
  // The creation time goes when the view changes, while `isMake` stays: only the keys of
  // `keysOfView` are emptied.
  choose({ creationTime: ['2026-12-01 00:00:00', '2026-12-01 23:59:59', ''], isMake: ['1'] })
  props.layoutObj = view({ queryJson: [{ children: [{ name: 'grade', defineFormContent: ['a'] }] }] })
  await nextTick()
  expect(panel.result()).toMatchObject({
    beginTime: '',
    isMake: ['1'],
    detailList: [{ defineFormId: 'grade', defineFormContent: ['a'] }],
  })
  // Choices are merged, so the old `a` would linger if the presets of a view without conditions
  // did not name the field with an empty list.
  props.layoutObj = view()
  await nextTick()
  expect(panel.result().detailList).toMatchObject([{ defineFormContent: [] }])
})
