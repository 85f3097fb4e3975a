/** Who handles the next steps of a record that goes into a flow, as its form asks for them. */
import { computed, shallowRef } from 'vue'
import { useRootStore } from '@/store/root'
import { nodeComplaint, nodeIds, type AssignNode, type NodeValue, type NodeValues } from '@/util/assignNodes'
import { orNothing } from '@/util/requests'

export function useFlowAssignees() {
  const root = useRootStore()
  const nodes = shallowRef<AssignNode[]>([])
  const saved = shallowRef<Record<string, unknown>>({})
  const chosen = shallowRef<NodeValues>({})
  /** How often a handler was missing. */
  const refusals = shallowRef(0)

  /** The names of saved handlers may come late: they never take the place of a choice. */
  const values = computed<NodeValues>(() =>
    Object.fromEntries(nodes.value.map(node => [node.taskKey, chosen.value[node.taskKey] ?? valueOf(node)])),
  )

  /** What a node itself is called, and its own id, say nothing of who handles it. */
  function valueOf(node: AssignNode): NodeValue {
    const user = root.userAllList.find(({ id }) => id === saved.value[node.taskKey])
    return { ...node, id: user?.id, name: user?.name }
  }

  /** `savedIds` are those that the record was last sent with. */
  function ask(asked: AssignNode[], savedIds: Record<string, unknown> = {}): void {
    nodes.value = asked
    saved.value = savedIds
    if (Object.keys(savedIds).length) void orNothing(root.needUsers())
  }

  function setAssignNodeValue(taskKey: string, value: NodeValue): void {
    chosen.value = { ...chosen.value, [taskKey]: value }
  }

  function complaint(): string {
    const missing = nodeComplaint(nodes.value, values.value)
    if (missing) refusals.value++
    return missing
  }

  return {
    nodes,
    values,
    refusals,
    ask,
    setAssignNodeValue,
    complaint,
    /** What is sent of them. */
    toSend: () => ({ flowTaskIn: nodeIds(nodes.value, values.value), values: values.value }),
  }
}

export type NextHandlers = ReturnType<typeof useFlowAssignees>
