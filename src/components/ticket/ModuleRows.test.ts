import { createApp, h, nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import '@/components/common/defineForm/widgets/UploadWidget.vue'
import * as upload from '@/common/upload'
import { useUnfinished } from '@/mixins/server/unfinished'
import { phone } from '@/shell/phone'
import { useModuleRows, type ModuleFormStyleVo } from './moduleMixins'
import ModuleRows from './ModuleRows.vue'

const style: ModuleFormStyleVo = {
  id: 'style1',
  type: 'obj_device',
  moduleName: '设备',
  content: '[{"identification":"photo"}]',
  defineFormVoList: [{ id: 'f1', identification: 'photo', name: '照片', formType: 'upload' }],
}

it('waits for the files of a folded row, and unfolds it when one of them has failed', async () => {
  let lose = (_error: Error) => {}
  vi.spyOn(upload, 'sendFileOf').mockReturnValue(new Promise((_, reject) => (lose = reject)))
  vi.spyOn(phone, 'chooseFiles').mockResolvedValue([new File(['x'], 'plate.png')])
  const modules = useModuleRows()
  modules.getModuleFormStyleVo({ moduleFormStyleVo: [style] }, 't1')
  modules.addModuleItem(style)
  const page = document.createElement('div')
  let complaint = () => ''
  createApp({
    setup: () => void ({ complaint } = useUnfinished()),
    render: () => h(ModuleRows, { modules }),
  }).mount(page)
  const fold = page.querySelector<HTMLElement>('[aria-expanded]')!
  const button = await vi.waitUntil(() => page.querySelector<HTMLElement>('.file-upload__button'))
  button.click()
  await vi.waitUntil(() => page.textContent!.includes('plate.png'))
  fold.click()
  await nextTick()

  expect(complaint()).toBe('附件上传中，请稍候')
  lose(new Error('offline'))
  await vi.waitUntil(() => page.querySelector('.file-upload__row--failed'))
  expect(fold.getAttribute('aria-expanded')).toBe('false')
  expect(complaint()).toBe('有附件上传失败，请重试或删除')
  await nextTick()
  expect(fold.getAttribute('aria-expanded')).toBe('true')
})

it('stops a save once when the amount of a row has changed by itself', () => {
  let modules!: ReturnType<typeof useModuleRows>
  let save!: ReturnType<typeof useUnfinished>
  const screen = {
    setup() {
      modules = useModuleRows()
      save = useUnfinished()
    },
    render: () => null,
  }
  createApp(screen).mount(document.createElement('div'))
  const price = { id: 'f2', identification: 'price', name: '金额', formType: 'amount', systemField: 'price' }
  const priced = { ...style, content: '[{"identification":"price"}]', defineFormVoList: [price] }
  modules.getModuleFormStyleVo({ moduleFormStyleVo: [priced] }, 't1')
  modules.addModuleItem(priced)
  const { form } = modules.ticketModuleObj.value.obj_device![0]!
  form.setFieldValue('price', '120')
  save.begin()
  form.setFieldValue('price', '90')
  expect([save.objection(), save.objection()]).toEqual(['金额已更新，请确认后再提交', ''])
})
