/** Trees from flat lists with a parent key, and back. Ids are compared as texts. */
import { deepcopy } from './data'

export type Tree<Item> = Item & { children?: Tree<Item>[] }

type Key<Item> = Extract<keyof Item, string>

const isNone = (id: unknown): boolean => ['', '0', 'null', 'undefined'].includes(String(id))

/** Hangs each item under its parent and answers those that stand at the top. */
function grow<Item extends object>(
  list: Item[],
  id: Key<Item>,
  parent: Key<Item>,
  topMarks: string[],
): Tree<Item>[] {
  const items = new Map(list.map((item: Tree<Item>) => [String(item[id]), item]))
  for (const item of list) {
    const owner = isNone(item[parent]) ? undefined : items.get(String(item[parent]))
    if (owner) (owner.children ??= []).push(item)
  }
  return list.filter(item => isNone(item[parent]) || topMarks.includes(String(item[parent])))
}

/** Builds a tree out of the given items themselves. */
export const listToTree = <Item extends object>(
  id: Key<Item>,
  parent: Key<Item>,
  list: Item[],
): Tree<Item>[] => grow(list, id, parent, ['1', '-1'])

/** Builds a tree out of copies of the items. */
export function listToTreePC<Item extends object>(
  list: Item[] | null | undefined,
  id = 'id' as Key<Item>,
  parent = 'parentId' as Key<Item>,
): Tree<Item>[] | undefined {
  return list?.length ? grow(deepcopy(list), id, parent, ['-1']) : undefined
}

type ChildList<Item> = Item & { childrenList?: ChildList<Item>[] }

/** Each node followed by its descendants; the nodes lose their `childrenList`. */
export function treeToListPc<Item extends object>(tree: ChildList<Item>[]): Item[] {
  return tree.flatMap(node => {
    const children = node.childrenList ?? []
    delete node.childrenList
    return [node, ...treeToListPc(children)]
  })
}

export function findTreeNodeById<Item extends { id: unknown }>(
  tree: Tree<Item>[],
  id: Item['id'],
): Tree<Item> | null {
  for (const node of tree) {
    const found = node.id === id ? node : findTreeNodeById(node.children ?? [], id)
    if (found) return found
  }
  return null
}

/** Numbers the levels of a tree, from the top down. */
export function addLevel<Item extends object>(
  tree: Tree<Item>[],
  level: number,
): Tree<Item & { level: number }>[] {
  for (const node of tree) {
    Object.assign(node, { level })
    addLevel(node.children ?? [], level + 1)
  }
  return tree as Tree<Item & { level: number }>[]
}
