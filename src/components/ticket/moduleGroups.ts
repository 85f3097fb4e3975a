/** The rows of a ticket's sub-forms, module by module, as they are shown. */
import { JSONparse } from '@/util/data'
import type { DetailEntry } from '@/util/defineForm/detail'
import { layoutOf, type FormStyleItem, type FormStyleVo } from '@/util/defineForm/layout'
import type { DefineFormContentVo } from '@/util/defineForm/model'
import type { ModuleFormStyleVo, ShownRow } from './moduleMixins'
import type { Standing } from './ticketTexts'

export interface ModuleRow extends Standing {
  id: string
  values: DetailEntry[]
}

export interface ModuleGroup {
  moduleName: string
  type: string
  layout: FormStyleItem[]
  rows: ModuleRow[]
}

/** A row that brings its module's form along. */
export interface ModuleRecord extends ShownRow, Standing {
  objectType?: string
  objectTypeName?: string
  formStyleVo?: ModuleFormStyleVo | null
}

interface Named {
  id?: string
  name?: string
}

/** The ticket to which a row belongs, as the row names it. */
export function ownerOf(row?: { detailVoList?: DefineFormContentVo[] | null }): Named {
  const link = row?.detailVoList?.find(({ formType }) => formType === 'master')
  const owner = JSONparse<Named | string | null>(link?.defineFormContent)
  return typeof owner === 'object' && owner ? owner : {}
}

type ModuleStyle = Pick<ModuleFormStyleVo, 'moduleName' | 'type' | 'defineFormVoList'> & FormStyleVo

/** A field that has gone may have left its value behind. */
const valuesOf = ({ detailVoList }: ShownRow, { defineFormVoList }: ModuleStyle): DetailEntry[] =>
  detailVoList.flatMap(item => {
    const field = item.defineFormVo ?? defineFormVoList?.find(({ id }) => id === item.defineFormId)
    return field ? { ...item, defineFormVo: field } : []
  })

export const moduleGroup = (style: ModuleStyle, rows: (ShownRow & Standing)[]): ModuleGroup => ({
  moduleName: style.moduleName ?? '',
  type: style.type,
  layout: layoutOf(style),
  rows: rows.map(row => ({ ...row, values: valuesOf(row, style) })),
})

/** The rows of several modules: what a module is like, its first row tells. */
export const groupsOf = (lists: ModuleRecord[][] | null | undefined): ModuleGroup[] =>
  (lists ?? []).flatMap(rows => (rows[0]?.formStyleVo ? moduleGroup(rows[0].formStyleVo, rows) : []))
