/** The form of a new or a stored record, fetched from the server. */
import { shallowRef } from 'vue'
import type { Envelope } from '@/common/reply'
import type { FormStyleVo } from '@/util/defineForm/layout'
import type { DefineFormContentVo, DefineFormVo } from '@/util/defineForm/model'
import type { FormSetVo } from '@/util/defineForm/rules'
import { useDefinedForm } from './definedForm'
import { bodyOf, type Reply } from './loaded'

/** The record stands beside these, under its own name; there is none yet for a new one. */
export interface FormReply {
  defineFormList?: DefineFormVo[]
  formStyle?: FormStyleVo
}

export interface RecordFormConfig<Data extends FormReply> {
  /** The record's name in the reply, which begins the names of its lists too. */
  name: keyof Data & string
  /** Of the stored record; empty for a new one. */
  id: string
  /** Whose settings a new record takes, where the type is not named like the record. */
  objectType?: string
  request: () => Promise<Reply<Data>>
  /** Takes over the rest of what came, before the form is shown. */
  prepare?: (data: Data) => unknown
}

export function useRecordForm<Data extends FormReply>(config: RecordFormConfig<Data>) {
  const { name, id, objectType = name, request, prepare } = config
  const form = useDefinedForm()
  const state = shallowRef<'loading' | 'ready' | 'failed'>('loading')

  async function fill(data: Data): Promise<void> {
    const record = data[name] as Record<string, unknown> | null | undefined
    await form.fill(
      {
        defineFormList: data.defineFormList ?? [],
        formStyle: data.formStyle,
        detailList: record?.[`${name}DetailVoList`] as DefineFormContentVo[] | undefined,
        formSetVo: record?.formSetVo as FormSetVo | undefined,
      },
      id ? { noCleanUp: true } : { objectType },
    )
    await prepare?.(data)
  }

  async function load(): Promise<void> {
    state.value = 'loading'
    try {
      const { data }: Envelope<Data> = bodyOf(await request())
      if (!data?.defineFormList) throw new Error('The form did not come')
      await fill(data)
      state.value = 'ready'
    } catch {
      // the client has told the user, who may try again
      state.value = 'failed'
    }
  }
  void load()

  return { form, state, load }
}
