/** What changes in a record when its fields are filled in, and how its journey tells of it. */
import { textOf } from '../call.ts'
import type { Person } from '../company.ts'
import { now, type Columns, type Row, type Store } from './store.ts'
import { toldValue } from './values.ts'

/** The fields whose values differ, as the journey tells them. */
const differences = (store: Store, row: Row, values: Row['values']) =>
  (store.formOf(row)?.fields ?? [])
    .filter(({ id }) => (row.values[id] ?? '') !== (values[id] ?? ''))
    .map(field => ({
      systemField: field.systemField,
      systemFieldName: field.name,
      formType: field.formType,
      defineFormSystemField: field.systemField,
      content: toldValue(store, field, row.values[field.id]),
      updateContent: toldValue(store, field, values[field.id]),
    }))

/** What is told of records that the company has given no form. */
const plainFields = [
  { systemField: 'money', systemFieldName: '金额', formType: 'amount' },
  { systemField: 'remark', systemFieldName: '备注', formType: 'text' },
]

const plainDifferences = ({ columns }: Row, sent: Columns) =>
  plainFields
    .map(field => ({
      ...field,
      content: textOf(columns[field.systemField]),
      updateContent: textOf(sent[field.systemField]),
    }))
    .filter(({ systemField, content, updateContent }) => systemField in sent && content !== updateContent)

/** Some kinds of record tell their changes by groups. */
const grouped = ['contract', 'opportunity', 'approval']

export function editRow(
  store: Store,
  row: Row,
  by: Person,
  values: Row['values'],
  columns: Columns = {},
): void {
  const { type } = row.table
  const changed = store.formOf(row) ? differences(store, row, values) : plainDifferences(row, columns)
  row.values = values
  Object.assign(row.columns, columns, { updateTime: now() })
  if (changed.length)
    store.record(row, 'modify', by, { content: grouped.includes(type) ? { [type]: changed } : changed })
}
