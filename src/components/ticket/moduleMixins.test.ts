import { expect, it } from 'vitest'
import { useModuleRows, type ModuleFormStyleVo } from './moduleMixins'

const place = (identification: string) => ({ identification })
const style: ModuleFormStyleVo = {
  id: 'style1',
  type: 'obj_device',
  moduleName: '设备',
  content: JSON.stringify([
    place('owner'),
    place('number'),
    { ...place('box'), id: 'group', children: [place('price')] },
  ]),
  defineFormVoList: [
    {
      id: 'f1',
      identification: 'number',
      name: '编号',
      formType: 'text',
      attributes: { defaultValue: 'SN' },
    },
    { id: 'f2', identification: 'price', name: '金额', formType: 'amount' },
    {
      id: 'f3',
      identification: 'owner',
      name: '工单',
      formType: 'master',
      masterTableId: 't1',
      systemField: 'own',
    },
    { id: 'f4', identification: 'other', name: '工单', formType: 'master', masterTableId: 't2' },
    { id: 'f5', identification: 'box', name: '价格', formType: 'group' },
  ],
}
const moduleList = [
  [
    {
      id: 'row1',
      objectType: 'obj_device',
      detailVoList: [
        { id: 'v1', defineFormId: 'f2', defineFormContent: '2500' },
        { id: 'v2', defineFormId: 'f3', defineFormContent: '{"id":"ticket1"}' },
      ],
    },
  ],
]
type Row = {
  id: string
  moduleDetailList: { id?: string; defineFormId: string; defineFormContent: unknown }[]
}
const sentBy = (rows: ReturnType<typeof useModuleRows>) => rows.toSend().ticketModuleListList as Row[][]

it('sends stored rows with their ids, and leaves out what nobody has touched', () => {
  const rows = useModuleRows()
  rows.getModuleFormStyleVo({ moduleFormStyleVo: [style], moduleList }, 't1')
  rows.addModuleItem(style)
  const [[row, ...others] = []] = sentBy(rows)
  expect(others).toEqual([])
  expect(row).toMatchObject({ id: 'row1', masterSystemField: 'own', formStyleId: 'style1' })
  expect(row!.moduleDetailList.map(item => [item.defineFormId, item.defineFormContent, item.id])).toEqual([
    ['f1', 'SN', ''],
    ['f5', '', ''],
    ['f2', 2500, 'v1'],
    ['f3', '{"id":"ticket1"}', 'v2'],
  ])
  // a refused save is sent again as it was
  expect(sentBy(rows)[0]![0]!.moduleDetailList[2]!.defineFormContent).toBe(2500)

  rows.delModuleItem(style, 0)
  expect(sentBy(rows)).toEqual([])

  // what the phone has found counts only beside something that the user has entered
  const { form } = rows.ticketModuleObj.value.obj_device![0]!
  form.entryById('f1')!.defineFormContent = { address: '江陵路' }
  expect(sentBy(rows)).toEqual([])
  form.setValue(form.entryById('f2')!, '2')
  expect(sentBy(rows)[0]).toHaveLength(1)
})

it('copies a ticket’s rows without their ids', () => {
  const rows = useModuleRows()
  rows.getModuleFormStyleVo({ moduleFormStyleVo: [style], moduleList }, 't1', { isClone: true })
  const [[row] = []] = sentBy(rows)
  expect([row!.id, row!.moduleDetailList[2]]).toMatchObject(['', { id: '', defineFormContent: 2500 }])
  // nor does a copy belong to the ticket that it was copied from
  expect(row!.moduleDetailList[3]).toMatchObject({ id: '', defineFormContent: '' })
})
