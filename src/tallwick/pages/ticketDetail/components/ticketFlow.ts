/** The flow of a ticket: its history, and what its handler can do with the open task. */
import { computed, watch } from 'vue'
import { systemApi } from '@/api/system'
import { bySuccess } from '@/common/reply'
import { useFlowOperations } from '@/components/flow/flowOperations'
import type { TicketDetail } from '@/components/ticket/ticketDetail'
import { records } from '@/config/records'
import type { RecordDetail } from '@/mixins/records/recordDetail'
import { loadable } from '@/mixins/server/loaded'
import { useRootStore } from '@/store/root'
import type { FlowHistoryEntry, FlowOperation } from '@/util/flow'
import { navigateTo } from '@/util/navigate'

const TO_BE_HANDLED = 5

export function useTicketFlow(detail: RecordDetail<TicketDetail>) {
  const root = useRootStore()
  const task = () => {
    const { taskId = '', processInstanceId: procInsId = '' } = detail.record ?? {}
    return { taskId, procInsId }
  }

  const history = loadable(
    () => systemApi.getProcessTaskList<FlowHistoryEntry[]>({ procInsId: task().procInsId }),
    { keeps: true, succeeded: bySuccess },
  )
  const loadHistory = () => void (task().procInsId && history.load())
  const operations = loadable(() => systemApi.getWorkflowBtn<FlowOperation[]>(task()), {
    succeeded: bySuccess,
  })

  const isHandler = computed(() => {
    const { processorId, processInstanceId, taskId, reviewStatus, isSuspend, isClosed, isDraw } =
      detail.record ?? {}
    return (
      Boolean(processInstanceId && taskId) &&
      processorId === root.knownUser.id &&
      reviewStatus === TO_BE_HANDLED &&
      !isSuspend &&
      !isClosed &&
      isDraw === 1
    )
  })

  watch(
    () => task().taskId,
    () => Object.assign(operations, { data: undefined, state: 'loading' }),
  )
  // those of the same task stand while they are read anew
  watch(
    [() => detail.record, isHandler],
    () => {
      loadHistory()
      if (isHandler.value) void operations.load()
    },
    { immediate: true },
  )

  const dialogs = useFlowOperations({
    task: () => ({ ...task(), operationList: operations.data }),
    reload: detail.reload,
  })

  function fillIn(): void {
    const { ticketTemplateId, ticketTemplateName, ticketTemplateTypeId, customerId } = detail.record ?? {}
    navigateTo(records.ticket.form, {
      id: detail.id,
      templateId: ticketTemplateId,
      templateName: ticketTemplateName,
      typeId: ticketTemplateTypeId,
      ...task(),
      customerId,
    })
  }

  /** The task may have gone on since its operations were drawn. */
  async function operate({ id, type }: FlowOperation): Promise<void> {
    const offered = (await detail.now()) && isHandler.value && (await operations.now())
    const operation = offered && offered.find(other => other.id === id && other.type === type)
    if (!operation) return
    if (type === 'edit') fillIn()
    else dialogs.start(operation)
  }

  return {
    history,
    loadHistory,
    /** None but for whoever has the ticket in hand. */
    operations: computed(() =>
      isHandler.value ? (operations.data ?? []).filter(({ type }) => type !== 'up') : [],
    ),
    /** They are still on their way, or did not come. */
    missing: computed(() =>
      isHandler.value && operations.state !== 'ready' && !operations.data ? operations : undefined,
    ),
    dialogs,
    operate,
  }
}
