/** How forms and lists are set up: fields, rules, views, mappings. */
import type { PersonCall, Routes, StaffCall } from '../call.ts'
import { fieldOf, type Field, type Form } from './forms.ts'
import { tableOf } from './tables.ts'

/** By the type of the record or, where that has several forms, by the id of the template. */
const formOf = ({ company }: PersonCall, type = '', template = ''): Form | undefined =>
  company.store.forms[template] ?? company.store.forms[tableOf(type)?.type ?? type]

/** Rules, and options that depend on others. */
export const formSet = (call: PersonCall) => formOf(call, call.query.objectType, call.query.templateId)?.set

const view = (id: string, name: string, dataPermissions: string, more: object = {}) => ({
  id,
  name,
  dataPermissions,
  isDefault: name === '全部' ? 1 : 0,
  isEnable: 1,
  sort: 1,
  templateId: '',
  pageJson: [],
  queryJson: [],
  tournamentCondition: [],
  ...more,
})

/** Everybody's, my own, my department's and, where records have a grade, the best. */
function views(call: StaffCall) {
  const form = formOf(call, call.query.objectType)
  const id = (number: number) => String(BigInt(form?.style.id ?? '1870000000000000100') + BigInt(number))
  const grade = form && fieldOf(form, 'grade')
  const best = grade?.formOptionVoList[0]
  return [
    view(id(1), '全部', 'all'),
    view(id(2), '我负责的', 'self'),
    view(id(3), '本部门负责的', 'branch'),
    ...(best
      ? [
          view(id(4), `${best.value}${tableOf(form!.type)!.label}`, 'all', {
            queryJson: [
              {
                children: [
                  { name: grade!.id, defineFormId: grade!.id, defineFormContent: [best.identification] },
                ],
              },
            ],
          }),
        ]
      : []),
  ]
}

const sameOptions = (from: Field, to: Field) =>
  from.formOptionVoList.flatMap(({ identification, value }) => {
    const twin = to.formOptionVoList.find(option => option.value === value)
    return twin ? [{ systemField: identification, toSystemField: twin.identification }] : []
  })

/** What a clue tells of its contact and its deal stands under other names there. */
const otherNames: Record<string, Record<string, string> | undefined> = {
  'clue,contacts': { name: 'contactsName' },
  'clue,opportunity': { money: 'budget' },
}

/** What a record calls its own, its name and its number, goes to what a clue turns into, and nowhere else. */
const ownFields: Record<string, string[] | undefined> = {
  name: ['clue,customer'],
  mobile: ['clue,customer', 'clue,contacts'],
}

/** Fields of one name in two forms fill each other. */
function mappings(call: StaffCall) {
  const { objectType } = call.query
  const from = formOf(call, objectType)
  return (call.query.toObjectType ?? '').split(',').map(toObjectType => {
    const to = formOf(call, toObjectType)
    const dataJsonArray = (to?.fields ?? []).flatMap(field => {
      const way = `${objectType},${toObjectType}`
      const otherName = otherNames[way]?.[field.systemField]
      const source = from && fieldOf(from, otherName ?? field.systemField)
      const isOwn = !otherName && ownFields[field.systemField]?.includes(way) === false
      if (!source || source.formType !== field.formType || isOwn) return []
      return [
        {
          systemField: source.systemField,
          toSystemField: field.systemField,
          valueJson: sameOptions(source, field),
        },
      ]
    })
    return { toObjectType, dataJsonArray }
  })
}

export const definitionRoutes: Routes = {
  'GET /system/defineForm/formList': call => formOf(call, call.query.type, call.query.tableId)?.fields ?? [],
  'GET /system/formSet/findNew': formSet,
  'GET /system/formDepend/list': () => [],
  'GET /system/viewConfig/list': views,
  'GET /system/objectMapping/formList': mappings,
}
