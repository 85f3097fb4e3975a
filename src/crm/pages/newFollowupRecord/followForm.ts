/** A follow-up while it is written down, for the record that the screen was opened from or for a customer. */
import { reactive, shallowRef, type ShallowRef } from 'vue'
import { crmApi } from '@/api/crm'
import { bodyOf, type Envelope } from '@/common/reply'
import { ofThisSignIn } from '@/common/session'
import type { LinkedRecord } from '@/config/schedule'
import { lookup, vocabulary } from '@/config/vocabulary'
import { useSubmit } from '@/mixins/server/submit'
import type { UploadFileRef } from '@/mixins/forms/uploads'
import { useScreen } from '@/shell/screen'
import { showMessage } from '@/util/toasts'
import { formatTime_ } from '@/util/time'
import type { Choice } from './choices'

/** The form of the work plan that may come of it. */
interface PlanForm {
  submitValidate: () => boolean
  submit: (links: LinkedRecord[]) => Promise<Envelope>
}

/** How each kind of record gets one. */
const kinds = vocabulary<{ add: typeof crmApi.addFollowFormCustomer }>({
  customer: { add: crmApi.addFollowFormCustomer },
  clue: { add: crmApi.addFollowFormClue },
  agent: { add: crmApi.addFollowFormAgent },
  opportunity: { add: crmApi.addFollowFormOpportunity },
  deputy: { add: crmApi.addFollowFormDeputy },
  quotation: { add: crmApi.addFollowFormQuotation },
  quotationParticular: { add: crmApi.addFollowFormQuotationParticular },
  contacts: { add: crmApi.addFollowFormContacts },
  contract: { add: crmApi.addFollowFormContract },
})

export function useFollowForm(plan: Readonly<ShallowRef<PlanForm | null>>) {
  const { query } = useScreen()
  const { dataType = '', objectId = '', processId, processBoostId, processName, processTaskId = '' } = query
  const dataId = query.dataId || objectId
  const { add } = lookup(kinds, dataType) ?? kinds.customer!
  const isBound = Boolean(query.customerId || objectId)
  const { submit, isBusy } = useSubmit()

  const form = reactive({
    content: '',
    files: [] as UploadFileRef[],
    customer: undefined as Choice | undefined,
    contact: undefined as Choice | undefined,
    followType: undefined as Choice | undefined,
    stage: processId ? { id: processId, name: processName ?? '' } : undefined,
    nextContactTime: '',
    transferPlan: false,
  })

  /** The present moment has passed by the time it is confirmed. */
  function confirmTime(time: string, isProposed: boolean): void {
    if (!isProposed && time < formatTime_()) return showMessage('下次跟进时间不能小于当前时间')
    form.nextContactTime = time
  }

  function complaint(): string {
    if (!form.content) return '请填写跟进记录内容'
    if (!isBound && !form.customer) return '请选择所属客户'
    return form.followType ? '' : '请选择沟通类型'
  }

  function toSend() {
    const customerId = form.customer?.id ?? query.customerId
    const hasStages = dataType === 'opportunity' || dataType === 'clue'
    return {
      objectId: objectId || customerId,
      customerId,
      eventPartnerUserId: [],
      processTaskId,
      follow: {
        quoteFollowId: '',
        title: '',
        modeTypeId: '',
        content: form.content,
        customerId,
        contactsId: form.contact?.id ?? '',
        nextContactTime: form.nextContactTime,
        followTypeId: form.followType?.id,
        uploadFileList: form.files.map(({ id }) => ({ id, type: '' })),
        ...(hasStages && { processId: form.stage?.id, processBoostId, processName: form.stage?.name }),
      },
    }
  }

  /** The follow-up was saved without its plan: only that is sent again. */
  const isPlanLeft = shallowRef(false)
  let followId = ''

  async function savePlan(planForm: PlanForm): Promise<Envelope> {
    const own = { modularType: dataType, modularId: dataId }
    const links = [{ modularType: 'follow', modularId: followId }, ...(dataType && dataId ? [own] : [])]
    let isSaved = false
    try {
      const reply = await planForm.submit(links)
      isSaved = reply.success === 0
      return reply
    } finally {
      isPlanLeft.value ||= !isSaved
    }
  }

  async function send(): Promise<Envelope> {
    // the screen may have gone when the answer comes
    const planForm = plan.value!
    if (isPlanLeft.value) return savePlan(planForm)
    const reply = bodyOf(await ofThisSignIn(add<string>(toSend())))
    if (reply.code !== 200 || !form.transferPlan || !reply.data) return reply
    followId = reply.data
    return savePlan(planForm)
  }

  function submitForm(): void {
    const message = isPlanLeft.value ? '' : complaint()
    if (message) return showMessage(message)
    if (form.transferPlan && !plan.value?.submitValidate()) return
    void submit({
      send,
      succeeded: ({ code, success }) => code === 200 || success === 0,
      done: '添加成功',
    })
  }

  return { form, isBound, confirmTime, submitForm, isBusy, isPlanLeft }
}
