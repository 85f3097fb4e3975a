/** The form of a new or a stored record, fetched from the server. */
import type { Reply } from '@/common/reply'
import type { FormStyleVo } from '@/util/defineForm/layout'
import type { DefineFormContentVo, DefineFormVo } from '@/util/defineForm/model'
import type { FormSetVo } from '@/util/defineForm/rules'
import { useDefinedForm } from './definedForm'
import { needed, useFilled } from './filled'

/** The record stands beside these, under its own name; there is none yet for a new one. */
export interface FormReply {
  defineFormList?: DefineFormVo[]
  formStyle?: FormStyleVo
  /** In its place some replies have several layouts, and other records' fields among the own. */
  formStyleList?: FormStyleVo[] | null
}

export interface RecordFormConfig<Data extends FormReply> {
  /** The record's name in the reply, which begins the names of its lists too. */
  name: keyof Data & string
  /** Of the stored record; empty for a new one. */
  id: string
  /** Whose settings a new record takes, where the type is not named like the record. */
  objectType?: string
  /** What the stored record lacks stays empty, and does not take its default. */
  startsEmpty?: boolean
  request: () => Promise<Reply<Data>>
  /** Takes over the rest of what came, before the form is shown. */
  prepare?: (data: Data) => unknown
}

/** As a record is saved. */
export interface SentRecord {
  id?: string
  formStyleId: string
  formSetId?: string
  [values: `${string}DetailList`]: DefineFormContentVo[]
}

export function useRecordForm<Data extends FormReply>(config: RecordFormConfig<Data>) {
  const { name, id, objectType = name, startsEmpty, request, prepare } = config
  const form = useDefinedForm()

  const { state, load } = useFilled(request, async data => {
    const { defineFormList, formStyle, formStyleList } = data
    if (!defineFormList) throw new Error('The fields did not come')
    const record = data[name] as Record<string, unknown> | null | undefined
    // saved without it, the stored one would be emptied
    if (id) needed(record)
    const values = record?.[`${name}DetailVoList`] as DefineFormContentVo[] | null | undefined
    form.fill(
      {
        defineFormList: formStyle
          ? defineFormList
          : defineFormList.filter(({ type = name }) => type === name),
        formStyle: formStyle ?? formStyleList,
        detailList: values ?? (id ? [] : undefined),
      },
      id ? { noCleanUp: true, startsEmpty } : {},
    )
    await prepare?.(data)
    // a default stands where what it hangs on is filled in by now
    form.takeSettings(record?.formSetVo as FormSetVo | undefined)
    if (!id && objectType) await form.askSettings(objectType)
  })

  const toSend = (): SentRecord => ({
    ...(id && { id }),
    formStyleId: form.formStyleId.value,
    formSetId: form.settings.value?.id,
    [`${name}DetailList`]: form.toSend(id ? { [`${name}Id`]: id } : {}),
  })

  return { form, state, load, toSend }
}
