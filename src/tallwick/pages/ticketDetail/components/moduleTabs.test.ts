/*
 * Runs `useModuleTabs` in a small mounted app, with the two server calls replaced. The styles
 * arrive at once, while each request for rows stays open until the test answers it by number. That
 * lets answers come late, out of order or as failures, and the tests then look at what stands in
 * each tab.
 */
import { createApp, nextTick, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { systemApi } from '@/api/system'
import type { Envelope } from '@/common/reply'
import type { ModuleFormStyleVo } from '@/components/ticket/moduleMixins'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import { useModuleTabs } from './moduleTabs'

const master = { formType: 'master', identification: 'owner', name: '工单' }
/**
 * Two master fields that differ in table and `systemField`. The ticket's template is `t1`, so its
 * request must say "own", although "other" stands first.
 */
const styleOf = (type: string, moduleName: string): ModuleFormStyleVo => ({
  id: type,
  type,
  moduleName,
  defineFormVoList: [
    { id: 'f2', identification: 'price', name: `${moduleName}金额`, formType: 'amount' },
    { ...master, id: 'f4', masterTableId: 't2', systemField: 'other' },
    { ...master, id: 'f3', masterTableId: 't1', systemField: 'own' },
  ],
})
const row = (content: string) => ({
  id: 'row1',
  detailVoList: [{ id: 'v1', defineFormId: 'f2', defineFormContent: content }],
})

/**
 * A timer fires only after the promise callbacks already waiting, so the answer has been worked in
 * by then.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))

/** Each request for rows waits for its answer. */
async function open() {
  const styles = [styleOf('obj_device', '设备'), styleOf('obj_part', '备件')]
  vi.spyOn(systemApi, 'getModuleFormStyleList').mockResolvedValue({ success: 0, data: styles as never })
  // In the order of the requests: `answers[0]` belongs to the first one made.
  const answers: ((body: Envelope<never>) => void)[] = []
  const list = vi
    .spyOn(systemApi, 'getTicketModuleList')
    .mockImplementation(() => new Promise(resolve => answers.push(resolve)))
  const answer = async (request: number, body: Envelope) => {
    answers[request]!(body as never)
    await settled()
  }

  const show = new Set<() => void>()
  const chosen = ref('ticketInfo')
  let tabs!: ReturnType<typeof useModuleTabs>
  // Mounted for real because the composable needs a component's setup and the provided screen, of
  // which the hooks are enough here.
  createApp({
    setup: () =>
      void (tabs = useModuleTabs(
        { id: 'ticket1', record: { id: 'ticket1', ticketTemplateId: 't1' } },
        chosen,
      )),
    render: () => null,
  })
    .provide(screenKey, { hooks: { show } } as Screen)
    .mount(document.createElement('div'))
  const comeBack = () => show.forEach(hook => hook())
  // The first showing of the screen; the hooks gathered in `show` have to run once before the tabs
  // are used.
  comeBack()
  await settled()
  const choose = async (id: string) => {
    chosen.value = id
    await nextTick()
  }
  /** What stands in a tab: names and values. */
  const shown = (index: number) =>
    tabs.data![index]!.groups.data?.[0]!.rows.flatMap(({ values }) =>
      values.map(({ defineFormVo, defineFormContent }) => [defineFormVo.name, defineFormContent]),
    )
  return { tabs, list, answer, choose, comeBack, shown }
}

it('loads the rows of one module when its tab is chosen', async () => {
  const { list, answer, choose, shown } = await open()
  // No module has this id, so no request goes out and the next one is number 0.
  await choose('allDynamic')
  await choose('obj_device')
  await answer(0, { success: 0, data: [row('2500')] })
  expect(list.mock.calls).toEqual([[{ objectType: 'obj_device', systemField: 'own', ticketId: 'ticket1' }]])
  expect(shown(0)).toEqual([['设备金额', '2500']])
})

it('keeps what stands in a tab while it is read anew, and what comes late in its own', async () => {
  const { tabs, answer, choose, comeBack, shown } = await open()
  await choose('obj_device')
  await answer(0, { success: 0, data: [row('1')] })
  // Request 1, for the devices. Choosing the parts then makes request 2, which is answered first.
  comeBack()
  await choose('obj_part')
  await answer(2, { success: 1 })
  expect([tabs.data![1]!.groups.state, shown(0)]).toEqual(['failed', [['设备金额', '1']]])
  // The parts are chosen by now, yet the late answer belongs to the devices' tab; that of the
  // parts stays without data.
  await answer(1, { success: 0, data: [row('2')] })
  expect([shown(0), shown(1)]).toEqual([[['设备金额', '2']], undefined])

  await choose('obj_device')
  // A failed repeat leaves the earlier rows and the state "ready", whereas the parts' first load
  // failed outright.
  await answer(3, { success: 1 })
  expect([tabs.data![0]!.groups.state, shown(0)]).toEqual(['ready', [['设备金额', '2']]])
})
