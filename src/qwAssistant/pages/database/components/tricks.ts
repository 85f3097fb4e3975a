import type { TreeNode } from '@/components/common/basics/NavTree.vue'

/** A folder of prepared replies, or one of them with its answers. */
export interface TrickNode extends TreeNode {
  contentList?: { content?: string }[] | null
}

/** Every folder closed. */
export const folded = (nodes: readonly TrickNode[]): TrickNode[] =>
  nodes.map(node => ({ ...node, status: false, childrenList: folded(node.childrenList ?? []) as never }))

/** One answer goes out as it stands, several with their numbers. */
export function answerText({ contentList }: TrickNode): string {
  const answers = (contentList ?? []).map(({ content = '' }) => content)
  if (answers.length < 2) return answers[0] ?? ''
  return answers.map((content, index) => `回答${index + 1}：\n${content}\n`).join('')
}
