/*
 * Checks that groupByContract gathers A0, B1 and A2 into two groups, each named after the first
 * invoice of its contract.
 */
import { expect, it } from 'vitest'
import { groupByContract } from './invoices'

it('puts the invoices of a contract together, in the order of first appearance', () => {
  const invoices = ['A', 'B', 'A'].map((contractId, index) => ({
    id: String(index),
    contractId,
    contractName: `${contractId}${index}`,
  }))
  expect(groupByContract(invoices).map(({ name, list }) => [name, list.length])).toEqual([
    ['A0', 2],
    ['B1', 1],
  ])
})
