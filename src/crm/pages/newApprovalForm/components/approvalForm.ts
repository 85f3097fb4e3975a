/** A form that asks colleagues for their consent, written by the fields of its template. */
import { shallowReactive } from 'vue'
import { crmApi } from '@/api/crm'
import { bodyOf } from '@/common/reply'
import CustomerField from '@/components/crm/CustomerField.vue'
import { t } from '@/config/i18n'
import { pickOf, useFixedForm, type Person, type PickedRecord } from '@/mixins/forms/fixedForm'
import type { FormReply } from '@/mixins/forms/recordForm'
import { useRecordPage } from '@/mixins/forms/recordPage'
import { storedFile, type StoredFile, type UploadFileRef } from '@/mixins/forms/uploads'
import { useScreen } from '@/shell/screen'
import { zeroAmounts } from '@/util/defineForm/values'
import KeptFiles from './KeptFiles.vue'
import ReviewerRows from './ReviewerRows.vue'

/**
 * The approval as the server keeps it. takeOver spreads it over the form: some parts go into
 * values, where they are shown, the rest into unseen, to be sent back.
 */
interface StoredApproval {
  name?: string
  /** Rich text. */
  content?: string | null
  approvalTemplateTypeId?: string
  approvalTemplateId?: string
  customerId?: string
  customerName?: string
  contractId?: string
  /**
   * This list and the two below may be null or missing; takeOver turns either into an empty list,
   * so the form and save can map over them.
   */
  uploadFileList?: StoredFile[] | null
  assistUserUserList?: Person[] | null
  reviewUserList?: Person[] | null
}

/**
 * The approval isn't part of the template's reply; request puts it beside the fields, and prepare
 * picks it up from there.
 */
type ApprovalReply = FormReply & { approval?: StoredApproval | null }

/**
 * Wires the form together: request fetches template and approval, prepare hands a stored approval
 * to takeOver, and save gathers the template's fields, the fixed fields and the unseen values into
 * one message.
 */
export function useApprovalForm() {
  const { query } = useScreen()
  const { id = '', templateName = '', templateId, typeId, customerId, customerName } = query
  /** The form was sent back: saving it submits it again. */
  const { taskId, procInsId, taskDefKey } = query

  // Shallow, so a change is noticed when a whole entry is replaced, not when a list is altered in
  // place. The reviewers start with one blank row to be filled in.
  const values = shallowReactive({
    customer: pickOf(customerId, customerName) as PickedRecord | undefined,
    reviewers: [{ id: '' }] as Person[],
    related: [] as Person[],
    content: '',
    files: [] as UploadFileRef[],
  })
  /** What the form sends, but does not show. */
  let unseen: Pick<StoredApproval, 'name' | 'approvalTemplateTypeId' | 'approvalTemplateId' | 'contractId'> =
    {
      name: '',
      approvalTemplateTypeId: typeId,
      approvalTemplateId: templateId,
    }

  // The locks are worked out once from the screen's parameters: with an id the customer, the
  // reviewers and the related people can't be changed, while the content still can.
  const head = useFixedForm(values, [
    {
      key: 'customer',
      label: t('crm.belongCustomer'),
      kind: 'record',
      widget: CustomerField,
      required: true,
      missing: '请选择所属客户',
      locked: Boolean(customerId || id),
    },
    {
      key: 'reviewers',
      label: '审核人',
      kind: 'people',
      widget: ReviewerRows,
      required: true,
      missing: '请选择审核人',
      // The blank starting row makes the list non-empty, so its length proves nothing. One chosen
      // person is enough: a blank row beside a reviewer with id 7 passes, and save drops the blank
      // one.
      check: reviewers => !reviewers.some(reviewer => reviewer.id) && '请选择审核人',
      locked: Boolean(id),
    },
    {
      key: 'related',
      label: '相关人',
      kind: 'people',
      hint: '请选择相关人',
      settings: { isAll: true },
      locked: Boolean(id),
    },
    {
      key: 'content',
      label: '审批内容',
      kind: 'rich_text',
      hint: '请输入审批内容',
      required: true,
      missing: '请填写审批内容',
    },
    {
      key: 'files',
      label: t('common.attachment'),
      kind: 'upload',
      widget: KeptFiles,
      // A function, because files arrive later through takeOver; the field stays hidden as long as
      // there are none.
      shown: () => values.files.length > 0,
    },
  ])

  // Reshapes the reply into what the page expects of a form: the template's own keys move up to
  // the level of data, with the approval next to them.
  async function request() {
    const query = { approvalId: id, approvalTemplateId: templateId }
    type Reply = { approval?: StoredApproval | null; approvalTemplate?: FormReply | null }
    const { data: { approval, approvalTemplate } = {}, ...envelope } = bodyOf(
      await crmApi.approvalForm<Reply>(query),
    )
    // Without a template there are no fields to show; the envelope goes back without data, so
    // whatever else the server answered still reaches the page.
    if (!approvalTemplate) return envelope
    // a template may do without fields of its own
    const { defineFormList = [], ...template } = approvalTemplate
    // The approval comes last and would win over a key of the same name in the template.
    return { ...envelope, data: { ...template, defineFormList, approval } }
  }

  function takeOver({
    name,
    approvalTemplateTypeId,
    approvalTemplateId,
    contractId,
    ...stored
  }: StoredApproval) {
    // Replaces the object as a whole: for a stored approval its own template and type count, no
    // longer those in the screen's parameters, and its name and contract survive the next save.
    unseen = { name, approvalTemplateTypeId, approvalTemplateId, contractId }
    Object.assign(values, {
      customer: pickOf(stored.customerId, stored.customerName),
      reviewers: stored.reviewUserList ?? [],
      related: stored.assistUserUserList ?? [],
      content: stored.content ?? '',
      files: (stored.uploadFileList ?? []).map(storedFile),
    })
  }

  const page = useRecordPage<ApprovalReply>({
    name: 'approval',
    label: templateName,
    id,
    // a template has no settings of its own
    objectType: '',
    showType: '',
    startsEmpty: true,
    head,
    request,
    // A new form has no approval, so the customer from the parameters and the blank reviewer row
    // remain.
    prepare: ({ approval }) => approval && takeOver(approval),
    // The id decides between update and creation. The unseen values are spread after the record
    // and so win over equal keys in it. Reviewers are reduced to their ids without the blanks: ids
    // '', '7' and '9' are sent as 7 and 9.
    save: ({ approvalDetailList = [], ...record }) =>
      (id ? crmApi.updateApproval : crmApi.newApproval)({
        ...record,
        ...unseen,
        flowType: 'other',
        content: values.content,
        customerId: values.customer?.id,
        reviewUserId: values.reviewers.flatMap(reviewer => reviewer.id || []),
        assistUserId: values.related.map(person => person.id),
        uploadFileId: values.files.map(file => file.id),
        approvalDetailList: zeroAmounts(approvalDetailList),
      }),
    refresh: procInsId ? [{ key: 'getFlowRecord', val: { taskId, procInsId, taskDefKey } }] : [],
  })

  return { ...page, title: templateName }
}
