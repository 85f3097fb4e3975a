/*
 * Checks building, numbering, searching and flattening trees, including which items count as roots
 * and whether the given items are changed.
 */
import { expect, it } from 'vitest'
import { addLevel, findTreeNodeById, listToTree, listToTreePC, treeToListPc } from './tree'

/**
 * The number 10 still finds the parent '10'. Item 14 names a parent that is not in the list and is
 * no root mark, so it drops out.
 */
const products = [
  { id: '10', parentId: '0' },
  { id: '11', parentId: 10 },
  { id: '12', parentId: '11' },
  { id: '13', parentId: '-1' },
  { id: '14', parentId: '99' },
]

it('builds a tree of copies and numbers its levels', () => {
  const tree = addLevel(listToTreePC(products)!, 0)
  expect(tree).toEqual([
    {
      id: '10',
      parentId: '0',
      level: 0,
      children: [{ id: '11', parentId: 10, level: 1, children: [{ id: '12', parentId: '11', level: 2 }] }],
    },
    { id: '13', parentId: '-1', level: 0 },
  ])
  expect(products[0]).toEqual({ id: '10', parentId: '0' })
  expect(findTreeNodeById(tree, '12')).toBe(tree[0]!.children![0]!.children![0])
  expect(findTreeNodeById(tree, '14')).toBeNull()
  expect(listToTreePC([])).toBeUndefined()
})

it('hangs replies under what they answer, and takes an answer to 1 for a root too', () => {
  const replies = [
    { id: 1, replyId: null },
    { id: 2, replyId: 1 },
    { id: 3, replyId: '2' },
  ]
  const roots = listToTree('id', 'replyId', replies)
  // Reply 2 stands both as a root and under reply 1, as the same object: the given items
  // themselves receive `children`, so the expected ones carry them too.
  expect(roots).toEqual([replies[0], replies[1]])
  expect(roots[0]!.children).toEqual([replies[1]])
  expect(roots[1]!.children).toEqual([replies[2]])
})

it('flattens a tree, parents first', () => {
  const tree = [{ id: 1, childrenList: [{ id: 2, childrenList: [{ id: 3 }] }] }, { id: 4 }]
  expect(treeToListPc(tree)).toEqual([{ id: 1 }, { id: 2 }, { id: 3 }, { id: 4 }])
})
