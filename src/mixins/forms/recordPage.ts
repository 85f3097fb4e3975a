/** The screen that creates a record of one kind, or edits it, told by its settings. `RecordFormPage` draws it. */
import type { Reply } from '@/common/reply'
import { useSubmit, type Submission } from '@/mixins/server/submit'
import type { DefinedForm } from './definedForm'
import { useRecordForm, type FormReply, type RecordFormConfig, type SentRecord } from './recordForm'

export interface RecordPageConfig<Data extends FormReply, Saved = unknown>
  extends RecordFormConfig<Data>, Omit<Submission<Saved>, 'forms' | 'send'> {
  /** What the record is called. */
  label: string
  /** Stands above the fields. */
  heading?: string
  /** What is asked for above the company's own fields. */
  head: DefinedForm
  /** The object type under which fields are calculated, where it is not named like the record. */
  showType?: string
  /** The company's own fields may be sent as they are. */
  unchecked?: boolean
  /** Parts of the screen beside its fields that must not complain either. */
  parts?: Submission<Saved>['forms']
  /** Saves the record; the screen adds what it has asked for itself. */
  save: (record: SentRecord) => Promise<Reply<Saved>>
}

export function useRecordPage<Data extends FormReply, Saved = unknown>(
  config: RecordPageConfig<Data, Saved>,
) {
  const {
    id,
    name,
    label,
    heading,
    head,
    showType = name,
    unchecked = false,
    parts = [],
    save,
    ...submission
  } = config
  const record = useRecordForm<Data>(config)
  const { submit, isBusy } = useSubmit()

  /** What is told here goes before the settings: a second button may lead elsewhere. */
  const submitForm = (given?: Partial<Submission<Saved>>): Promise<void> =>
    submit({
      ...submission,
      forms: [head, ...(unchecked ? [] : [record.form]), ...parts],
      send: () => save(record.toSend()),
      ...given,
    })

  return {
    ...record,
    title: `${id ? '编辑' : '新建'}${label}`,
    heading,
    head,
    showType,
    unchecked,
    submitForm,
    isBusy,
  }
}

export type RecordPage = Pick<
  ReturnType<typeof useRecordPage>,
  'title' | 'heading' | 'head' | 'form' | 'showType' | 'unchecked' | 'state' | 'load' | 'isBusy'
> & { submitForm: () => Promise<void> }
