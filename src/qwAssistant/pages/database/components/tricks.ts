import type { TreeNode } from '@/components/common/basics/NavTree.vue'

/** A folder of prepared replies, or one of them with its answers. */
export interface TrickNode extends TreeNode {
  parentId?: string | number | null
  contentList?: { content?: string }[] | null
}

interface Folder extends TrickNode {
  childrenList: this[]
}

const folded = (nodes: readonly TrickNode[]): Folder[] =>
  nodes.map(node => ({ ...node, status: false, childrenList: folded(node.childrenList ?? []) }))

const withAllBelow = (node: Folder): Folder[] => [node, ...node.childrenList.flatMap(withAllBelow)]

/** Every folder closed. What came beside its folder is put into it; without one it stands at the top. */
export function treeOf(nodes: readonly TrickNode[]): TrickNode[] {
  const tops = folded(nodes)
  const byId = new Map(tops.flatMap(withAllBelow).map(node => [String(node.id), node]))
  return tops.filter(node => {
    const folder = byId.get(String(node.parentId ?? ''))
    // two that name each other would both be out of sight
    if (!folder || withAllBelow(node).includes(folder)) return true
    folder.childrenList.push(node)
    return false
  })
}

/** One answer goes out as it stands, several with their numbers. */
export function answerText({ contentList }: TrickNode): string {
  const answers = (contentList ?? []).map(({ content = '' }) => content)
  if (answers.length < 2) return answers[0] ?? ''
  return answers.map((content, index) => `回答${index + 1}：\n${content}\n`).join('')
}
