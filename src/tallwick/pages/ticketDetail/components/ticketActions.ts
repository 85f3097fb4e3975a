/** What can be done with a ticket, whatever its flow. */
import { systemApi } from '@/api/system'
import { ticketApi } from '@/api/ticket'
import { isOffered, type RecordAction } from '@/components/record/actions'
import type { TicketDetail } from '@/components/ticket/ticketDetail'
import { t } from '@/config/i18n'
import { records } from '@/config/records'
import type { FlowAction } from '@/components/flow/flowOperations'
import type { RecordDetail } from '@/mixins/records/recordDetail'
import type { RecordOperation } from '@/mixins/server/recordActions'
import { navigateTo } from '@/util/navigate'

/** What a reason is asked for first. */
export interface ReasonedOperation {
  title: string
  hint: string
  /**
   * Called with the reason once it has been given; until then nothing is sent.
   */
  send: (cause: string) => ReturnType<typeof ticketApi.closeTicket>
}

interface Host {
  detail: RecordDetail<TicketDetail>
  askReason: (operation: ReasonedOperation) => void
  /** Acts on the ticket's flow. */
  operate: (action: FlowAction) => void
}

/**
 * Sets up the operations once for a ticket and returns a function that lists the actions for its
 * present state. The list has to be made anew when the ticket changes, since `show` is worked out
 * while it is built. The actions either start a request, ask for a reason first, act on the flow
 * or open another page.
 */
export function useTicketActions({ detail, askReason, operate }: Host) {
  const { id, start } = detail

  // Starts an operation that is confirmed first: "领取工单" asks "确认领取工单？". `more` is spread last and
  // can replace any of the defaults.
  const once = (title: string, send: RecordOperation['send'], more: Partial<RecordOperation> = {}) =>
    start({ title, ask: `确认${title}？`, send, done: '操作成功', ...more })

  const suspend: ReasonedOperation = {
    title: '挂起工单',
    hint: '请输入挂起原因',
    send: cause => ticketApi.pendingTicket({ id, cause }),
  }
  const close: ReasonedOperation = {
    title: '关闭工单',
    hint: '请输入关闭原因',
    send: cause => ticketApi.closeTicket({ id, cause }),
  }
  /** Another handler, without a step of the flow. */
  const handOver: FlowAction = {
    id: '',
    type: 'transfer',
    // The flow's names differ from those of this call: the chosen person becomes `processorId` and
    // the comment becomes `cause`.
    send: ({ delegateAssginee, comment }) =>
      systemApi.ticketTransition({ id, processorId: delegateAssginee, cause: comment }),
  }

  // Opens the ticket's form, which picks both its loading and its sending by `operationType`:
  // "updateAll" uses the calls for all fields, while "restart" loads as a new ticket does and
  // sends with `putAddTicket`.
  function toForm(ticket: TicketDetail, operationType: 'updateAll' | 'restart'): void {
    navigateTo(records.ticket.form, {
      id,
      isEdit: 'true',
      templateId: ticket.ticketTemplateId,
      typeId: ticket.ticketTemplateTypeId,
      templateName: ticket.ticketTemplateName,
      operationType,
    })
  }

  // Asks `detail` for the ticket at the tap instead of using the one the list was built from,
  // because `isFollow` decides between following and unfollowing. Without a ticket nothing
  // happens.
  async function follow() {
    const ticket = await detail.now()
    if (!ticket) return
    const send = ticket.isFollow ? ticketApi.unfollowTicket : ticketApi.followTicket
    await start({ send: () => send({ ticketId: id }), done: '操作成功' })
  }

  /** Those that are offered now, in their order. */
  return (ticket: TicketDetail): RecordAction[] => {
    // Without rights in the reply the comparisons with 1 all fail, and those actions are not
    // shown.
    const rights = ticket.ticketAuthVo ?? {}
    const { isSuspend, isClosed, isDraw, reviewStatus } = ticket
    const all: RecordAction[] = [
      {
        type: 'reply',
        text: '写回复',
        icon: 'tianjiagenjinjilu',
        show: rights.isReplyTicket === 1 || rights.isReplyCooperate === 1,
        run: () => navigateTo('/tallwick/pages/ticketDetail/addReply', { tid: id }),
      },
      {
        type: 'get',
        text: '领取',
        icon: 'success',
        show: Boolean(rights.isGetTicket && !isDraw),
        run: () => once('领取工单', () => ticketApi.getTicket({ id }), { asksAgain: true }),
      },
      {
        type: 'attention',
        text: '关注',
        followedText: '已关注',
        icon: 'favorites',
        run: follow,
      },
      { type: 'edit', authority: 'ticket/ticketList:edit', run: () => toForm(ticket, 'updateAll') },
      {
        type: 'assign',
        text: '指定处理人',
        icon: 'customer-search',
        authority: 'ticket/ticketList:transfer',
        show: !isClosed && reviewStatus === 5,
        run: () => operate(handOver),
      },
      {
        type: 'suspend',
        text: '挂起',
        icon: 'pin',
        show: rights.isSuspendTicket === 1 && !isSuspend,
        // Suspending and its reversal each need their own right, and `isSuspend` keeps them from
        // being shown together.
        run: () => askReason(suspend),
      },
      {
        type: 'unsuspend',
        text: '取消挂起',
        icon: 'pin',
        show: rights.isUnSuspendTicket === 1 && Boolean(isSuspend),
        run: () => once('取消挂起工单', () => ticketApi.unpendingTicket({ id }), { asksAgain: true }),
      },
      {
        type: 'close',
        text: '关单',
        icon: 'error',
        show: rights.isCloseTicket === 1,
        // Only opens the question for a reason; `close.send` does the closing.
        run: () => askReason(close),
      },
      {
        type: 'restart',
        text: '重启',
        icon: 'editor',
        show: rights.isModifyTicket === 1,
        run: () => toForm(ticket, 'restart'),
      },
      {
        type: 'del',
        text: t('common.delete'),
        icon: 'ashbin',
        show: rights.isDeleteTicket === 1,
        // The call takes a list of ids, here with this ticket alone.
        run: () =>
          once('删除工单', () => ticketApi.autoDelTicket({ ids: [id] }), { deletes: true, leave: [] }),
      },
    ]
    // `isOffered` has the last word, also on entries that set no `show`, such as `attention` and
    // `edit`. Filtering keeps the order above.
    return all.filter(isOffered)
  }
}
