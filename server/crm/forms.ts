/** Defined forms: what a company's fields look like on the wire, with their layout and rules. */
import type { FieldSeed } from './seeds/fields.ts'
import type { FormSeed } from './seeds/forms.ts'

interface Option {
  id: string
  identification: string
  value: string
  color: string
  isDeleted: 0 | 1
}

export interface Field {
  id: string
  identification: string
  name: string
  systemField: string
  formType: string
  /** The object type that the form belongs to. */
  type: string
  /** JSON text. */
  attributes: string
  formOptionVoList: Option[]
  /** JSON text: the options once more, with their stored keys as ids. */
  formOption: string
  remark: string
  prompt: string
  isDeleted: 0 | 1
  wchecked: boolean
  parentSystemField: string
  masterTableId?: string
}

/** The kinds of fields that hold numbers. Money is kept in thousandths. */
const numbers: Partial<Record<string, 'money' | 'plain'>> = {
  amount: 'money',
  number: 'plain',
  percent: 'plain',
}

export const isNumber = ({ formType }: Pick<Field, 'formType'>): boolean => formType in numbers
export const isMoney = ({ formType }: Pick<Field, 'formType'>): boolean => numbers[formType] === 'money'

interface Place {
  identification: string
  id?: string
  children?: Place[]
}

export interface Form {
  type: string
  fields: Field[]
  /** `content` is JSON text. */
  style: { id: string; content: string }
  /** `dataJson` is JSON text: rules, and options that depend on others. */
  set: { id: string; dataJson: string }
}

const optionColours = ['#2c68ff', '#10c6b3', '#ffae00', '#8f63d1', '#f25847', '#16abf1']

export function createForm(type: string, seed: FormSeed, newId: () => string): Form {
  const fields: Field[] = []

  function place(field: FieldSeed, parentSystemField = ''): Place {
    const {
      systemField,
      name,
      formType,
      attributes,
      options = [],
      children,
      remark = '',
      masterTableId,
    } = field
    const identification = `${type}_${systemField}`
    const formOptionVoList = options.map((value, index): Option => {
      const color = optionColours[index % optionColours.length]!
      return { id: newId(), identification: newId(), value, color, isDeleted: 0 }
    })
    fields.push({
      id: newId(),
      identification,
      name,
      systemField,
      formType,
      type,
      attributes: JSON.stringify(attributes),
      formOptionVoList,
      formOption: JSON.stringify(
        formOptionVoList.map(({ identification, value }) => ({ id: identification, identification, value })),
      ),
      remark,
      prompt: '',
      isDeleted: 0,
      wchecked: true,
      parentSystemField,
      masterTableId,
    })
    if (!children) return { identification }
    const parent = formType === 'region_location' ? systemField : ''
    return { identification, id: formType, children: children.map(child => place(child, parent)) }
  }

  const content = JSON.stringify(seed.fields.map(field => place(field)))
  const form: Form = { type, fields, style: { id: newId(), content }, set: { id: newId(), dataJson: '{}' } }
  form.set.dataJson = JSON.stringify({
    formLayoutRuleVoList: seed.rules?.map(({ effect, fields, when, holds }) => {
      const { id: field, formType } = fieldOf(form, when)!
      const condition = [{ field, formType, symbol: 'LIKE', defineFormContent: optionsOf(form, when, holds) }]
      const childOperation = [{ operationType: effect, field: fields.map(name => fieldOf(form, name)!.id) }]
      const operation = [{ childCondition: [], childOperation }]
      return { isEnable: 1, formConfigVo: { jsonDataList: [{ condition, operation }] } }
    }),
    formDependVoList: seed.depends?.map(({ field, parent, options }) => ({
      formId: fieldOf(form, field)!.id,
      parentFormId: fieldOf(form, parent)!.id,
      formConfigVo: {
        jsonData: Object.fromEntries(
          Object.entries(options).map(([option, allowed]) => [
            optionsOf(form, parent, [option])[0]!,
            optionsOf(form, field, allowed),
          ]),
        ),
      },
    })),
  })
  return form
}

export const fieldOf = (form: Form, systemField: string): Field | undefined =>
  form.fields.find(field => field.systemField === systemField)

export const attributesOf = (field: Field): Record<string, unknown> => JSON.parse(field.attributes)

/** The stored keys of options, by their labels. */
const optionsOf = (form: Form, systemField: string, labels: string[]): string[] =>
  fieldOf(form, systemField)!
    .formOptionVoList.filter(option => labels.includes(option.value))
    .map(option => option.identification)
