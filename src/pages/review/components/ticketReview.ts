/** A ticket under review, or a row of one of its sub-forms, with what hangs on it. */
import { computed, watch } from 'vue'
import { crmApi } from '@/api/crm'
import { systemApi } from '@/api/system'
import { ticketApi } from '@/api/ticket'
import { bySuccess, hasWorked } from '@/common/reply'
import type { CardLine } from '@/components/record/CardRow.vue'
import { groupsOf, moduleGroup, ownerOf, type ModuleRecord } from '@/components/ticket/moduleGroups'
import { contractText } from '@/config/businessTypes'
import { loadable, useLoaded } from '@/mixins/server/loaded'
import { recordFields, type DetailRecord } from '@/mixins/records/recordDetail'
import type { DetailEntry } from '@/util/defineForm/detail'
import type { DefineFormContentVo, DefineFormVo } from '@/util/defineForm/model'
import { ticketReplies, type ReplyFile, type TicketReply } from '@/util/replies'
import type { FlowTaskRef } from '@/util/flow'
import { isModule, type ReviewedTicket, type TicketReview } from '@/util/review'
import type { TimeInput } from '@/util/time'
import { showRefusal } from '@/util/toasts'

interface Named {
  id?: string
  name?: string
}

type Ticket = DetailRecord &
  ReviewedTicket & {
    ticketNum?: string
    ticketTemplateTypeName?: string
    contractId?: string
    contractName?: string
    opportunityId?: string
    opportunityName?: string
    associateTicketId?: string
    associateTicketName?: string
    associateTicketNum?: string
    assistUserList?: Named[] | null
    creatorName?: string
    creatorUser?: Named | null
    createTime?: TimeInput
    formStyleId?: string
    formStyleVo?: { moduleContent?: unknown } | null
    ticketDetailVoList?: DetailEntry[] | null
    moduleVoListList?: ModuleRecord[][] | null
  }

/** Each kind has the members of its own. */
type UnderReview = Ticket & Partial<Pick<ModuleRecord, 'objectType' | 'objectTypeName' | 'detailVoList'>>

const linesOf = (ticket: Ticket): CardLine[] =>
  (
    [
      { label: '所属客户', text: ticket.customerName, type: 'customer', id: ticket.customerId },
      { label: `所属${contractText}`, text: ticket.contractName, type: 'contract', id: ticket.contractId },
      { label: '关联商机', text: ticket.opportunityName, type: 'opportunity', id: ticket.opportunityId },
      {
        label: '关联工单',
        text: `${ticket.associateTicketName ?? ''}${ticket.associateTicketNum ?? ''}`,
        type: 'ticket',
        id: ticket.associateTicketId,
      },
    ] satisfies CardLine[]
  ).filter(({ id }) => id)

/** A ticket, or the row of a sub-form with the ticket to which it belongs. */
function view({ objectType, operationType, data }: TicketReview<UnderReview>) {
  if (!data) return undefined
  if (isModule(objectType)) {
    const { id = '', name = '' } = ownerOf(data)
    const { objectType: type = '', objectTypeName: moduleName = '', detailVoList = [] } = data
    const group = moduleGroup({ ...data.formStyleVo, type, moduleName }, [{ ...data, detailVoList }])
    return { operationType, record: data, isRow: true, id, title: name, groups: [group] }
  }
  return {
    operationType,
    record: data,
    isRow: false,
    id: data.id,
    title: `${data.ticketTemplateTypeName ?? ''}- ${data.ticketNum ?? ''}`,
    fields: { ...recordFields('ticket', data, []), dataType: 'ticket' },
    groups: data.formStyleVo?.moduleContent ? groupsOf(data.moduleVoListList) : [],
  }
}

interface AskedFields {
  ticketDetail?: DefineFormContentVo[] | null
  defineForm?: DefineFormVo[] | null
}

const entriesOf = ({ ticketDetail, defineForm }: AskedFields): DetailEntry[] =>
  (ticketDetail ?? []).flatMap(item => {
    const field = defineForm?.find(({ id }) => id === item.defineFormId)
    return field ? { ...item, defineFormVo: field } : []
  })

interface History {
  ticketReplyList?: TicketReply[] | null
  uploadFileList?: (ReplyFile & { objectId?: string })[] | null
}

export function useTicketReview({ procInsId, taskId }: FlowTaskRef) {
  const query = { processInstanceId: procInsId, taskId }
  const options = { keeps: true, succeeded: bySuccess }
  const review = useLoaded(() => systemApi.getReviewTicketDetail<TicketReview<UnderReview>>(query), options)
  const shown = computed(() => review.data && view(review.data))

  const asked = loadable(() => {
    const { id: ticketId, formStyleId } = shown.value!.record
    return systemApi.getReviewTicketDetailField<AskedFields>({ ...query, ticketId, formStyleId })
  }, options)
  const products = loadable(() => {
    const { contractId } = shown.value!.record
    return crmApi.getContractProduct<{ typeName?: string; productName?: string }[]>({ contractId })
  })
  const history = loadable(
    async () => {
      const reply = await ticketApi.getHistoryList<History>({ ticketId: shown.value!.id })
      if (!hasWorked(reply.data)) showRefusal(reply.data)
      return reply
    },
    { keeps: true },
  )
  watch(shown, now => {
    if (!now || now.isRow) return
    void asked.load()
    void history.load()
    if (now.record.contractId) void products.load()
  })

  return {
    review,
    shown,
    lines: computed(() => (shown.value ? linesOf(shown.value.record) : [])),
    /** What the current node asks for. */
    asked: computed(() => entriesOf(asked.data ?? {})),
    products: computed(() => (shown.value?.record.contractId ? (products.data ?? []) : [])),
    /** What is missing of what the user is to judge. */
    lost: computed(() => [asked, products].find(({ state }) => state === 'failed')),
    history,
    replies: computed(() => ticketReplies(history.data?.ticketReplyList, history.data?.uploadFileList)),
  }
}
