/**
 * The sub-forms of a ticket: a template may carry modules, each with fields of its own, of which a ticket
 * holds any number of rows.
 */
import { shallowRef } from 'vue'
import { useDefinedForm, type DefinedForm } from '@/mixins/forms/definedForm'
import { useObjection } from '@/mixins/server/unfinished'
import { isEmpty } from '@/util/data'
import { isBox, layoutOf, type FormStyleItem } from '@/util/defineForm/layout'
import type { DefineFormContentVo, DefineFormVo } from '@/util/defineForm/model'
import type { FormSetVo } from '@/util/defineForm/rules'

interface ModuleField extends DefineFormVo {
  /** On a field of the type "master": the table that owns the row. */
  masterTableId?: string | null
}

export interface ModuleFormStyleVo {
  id: string
  /** Begins with "obj_". */
  type: string
  moduleName?: string
  content?: string
  defineFormVoList?: ModuleField[] | null
  formSetVo?: FormSetVo | null
}

interface StoredRow {
  id: string
  objectType: string
  detailVoList?: DefineFormContentVo[]
  /** The module's form. */
  formStyleVo?: ModuleFormStyleVo | null
}

/** What comes of modules with the form of a ticket. */
export interface ModuleFormReply {
  moduleFormStyleVo?: ModuleFormStyleVo[] | null
  /** The rows of a stored ticket, module by module. */
  moduleList?: StoredRow[][] | null
}

interface SentRow {
  id: string
  objectType: string
  moduleName?: string
  formStyleId: string
  masterSystemField: string
  moduleDetailList: DefineFormContentVo[]
}

export interface TicketModuleRow {
  /** Tells rows apart that have no id yet. */
  key: number
  id: string
  /** It came with no ticket: the user has added it. */
  isAdded: boolean
  form: DefinedForm
}

/** The field that links a row to its owner. */
export const masterOf = (style: ModuleFormStyleVo, tableId?: string): ModuleField | undefined =>
  style.defineFormVoList?.find(
    ({ formType, masterTableId }) => formType === 'master' && (masterTableId ?? undefined) === tableId,
  )

const identifications = (items: FormStyleItem[]): string[] =>
  items.flatMap(item => [item.identification, ...(isBox(item) ? identifications(item.children ?? []) : [])])

/** The fields of a row in the order of the layout, the one that links it to its ticket last. */
function fieldsOf(style: ModuleFormStyleVo, templateId: string): ModuleField[] {
  const fields = style.defineFormVoList ?? []
  const placed = identifications(layoutOf(style)).flatMap(
    name => fields.find(field => field.identification === name && field.formType !== 'master') ?? [],
  )
  const master = masterOf(style, templateId)
  return master ? [...placed, master] : placed
}

/** Of a row that the user has added, what was found or filled in for the user does not count. */
const isHeld = ({ isAdded, form }: TicketModuleRow): boolean =>
  form.entries.value.some(entry =>
    isAdded ? form.isEntered(entry) && !isEmpty(form.countedValue(entry)) : Boolean(entry.defineFormContent),
  )

interface RowOptions {
  /** The rows become those of another ticket. */
  isClone?: boolean
  /** In a step of the ticket's flow only what the step opens can be changed; else everything can. */
  isStep?: boolean
}

/** The rows of a ticket that is being written. */
export function useModuleRows() {
  const styles = shallowRef<ModuleFormStyleVo[]>([])
  const ticketModuleObj = shallowRef<Record<string, TicketModuleRow[]>>({})
  const stopSave = useObjection()
  let template = ''
  let options: RowOptions = {}
  let lastKey = 0

  function createRow(style: ModuleFormStyleVo, stored?: StoredRow): TicketModuleRow {
    const { isClone, isStep } = options
    const form = useDefinedForm(stopSave)
    // a copy belongs to a ticket that is still to come
    const ownerId = masterOf(style, template)?.id
    const detailList = isClone
      ? stored?.detailVoList
          ?.filter(({ defineFormId }) => defineFormId !== ownerId)
          .map(item => ({ ...item, id: undefined }))
      : stored?.detailVoList
    form.fill(
      {
        defineFormList: fieldsOf(style, template).map(field => ({
          ...field,
          wchecked: !isStep || Boolean(field.wchecked),
        })),
        formStyle: style,
        formSetVo: style.formSetVo,
        detailList,
      },
      { startsEmpty: !stored, noCleanUp: Boolean(stored) },
    )
    return { key: ++lastKey, id: (!isClone && stored?.id) || '', isAdded: !stored, form }
  }

  /** Takes over what the server answered for a new or a stored ticket, or for one to be copied. */
  function getModuleFormStyleVo(data: ModuleFormReply, templateId: string, given: RowOptions = {}): void {
    if (!data.moduleFormStyleVo) return
    template = templateId
    options = given
    styles.value = data.moduleFormStyleVo
    ticketModuleObj.value = Object.fromEntries(
      styles.value.map(style => {
        const stored = data.moduleList?.find(rows => rows[0]?.objectType === style.type) ?? []
        return [style.type, stored.map(row => createRow(style, row))]
      }),
    )
  }

  const setRows = (type: string, change: (rows: TicketModuleRow[]) => TicketModuleRow[]) => {
    ticketModuleObj.value = { ...ticketModuleObj.value, [type]: change(ticketModuleObj.value[type] ?? []) }
  }

  const addModuleItem = (style: ModuleFormStyleVo): void =>
    setRows(style.type, rows => [...rows, createRow(style)])

  const delModuleItem = (style: ModuleFormStyleVo, index: number): void =>
    setRows(style.type, rows => rows.filter((_, place) => place !== index))

  const allRows = () => Object.values(ticketModuleObj.value).flat()

  /** The rows that complained last. */
  const refused = shallowRef<readonly number[]>([])

  /** What stands in the way of sending the rows; an empty text when nothing does. */
  function complaint(): string {
    const complaints = allRows().map(({ key, form }) => ({ key, text: form.complaint() }))
    const wrong = complaints.filter(({ text }) => text)
    refused.value = wrong.map(({ key }) => key)
    return wrong[0]?.text ?? ''
  }

  const sentRow = (style: ModuleFormStyleVo, { id, form }: TicketModuleRow): SentRow => ({
    id,
    objectType: style.type,
    moduleName: style.moduleName,
    formStyleId: style.id,
    masterSystemField: masterOf(style, template)?.systemField ?? '',
    moduleDetailList: form.toSend(),
  })

  /** The rows to send: all of them by the type of their module, and in lists those that hold anything. */
  function toSend() {
    const ticketModuleListList: SentRow[][] = []
    const all = styles.value.map(style => {
      const rows = (ticketModuleObj.value[style.type] ?? []).map(row => ({
        isHeld: isHeld(row),
        sent: sentRow(style, row),
      }))
      const held = rows.filter(row => row.isHeld).map(({ sent }) => sent)
      if (held.length) ticketModuleListList.push(held)
      return [style.type, rows.map(({ sent }) => sent)] as const
    })
    return { ticketModuleObj: Object.fromEntries(all), ticketModuleListList }
  }

  return {
    styles,
    ticketModuleObj,
    getModuleFormStyleVo,
    addModuleItem,
    delModuleItem,
    refused,
    complaint,
    toSend,
  }
}

export type ModuleRows = ReturnType<typeof useModuleRows>

export interface ShownRow {
  id: string
  detailVoList: (DefineFormContentVo & { defineFormVo?: DefineFormVo })[]
}
