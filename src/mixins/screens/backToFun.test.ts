import { beforeEach, expect, it, vi } from 'vitest'
import { navigateBack, screenBelow } from '@/shell/stack'
import { backToFun } from './backToFun'

vi.mock('@/shell/stack', () => ({ navigateBack: vi.fn(), screenBelow: vi.fn() }))

const picks = [{ id: '7', name: '远帆食品', modularType: 'customer' }]
const log: unknown[] = []
const below = {
  currentPage: 3,
  getDataList: (...args: unknown[]) => log.push(['getDataList', below.currentPage, ...args]),
  determine: (...args: unknown[]) => log.push(['determine', ...args]),
}

beforeEach(() => {
  log.length = 0
  below.currentPage = 3
  vi.mocked(navigateBack).mockClear()
  vi.mocked(screenBelow).mockReturnValue(below)
})

it('calls what the screen below has, then sets members on it, then goes back', () => {
  backToFun(
    [{ key: 'determine', val: picks }, { key: 'getConfig' }, { key: 'getDataList' }],
    { currentPage: 1 },
    true,
  )
  expect(log).toEqual([
    ['determine', picks],
    ['getDataList', 3],
  ])
  expect(below.currentPage).toBe(1)
  expect(navigateBack).toHaveBeenCalledOnce()
})

it('goes back also when nothing is below, but not without a call', () => {
  vi.mocked(screenBelow).mockReturnValue(null)
  backToFun('getDataList', {}, true)
  expect(navigateBack).toHaveBeenCalledOnce()
  backToFun([], {}, true)
  backToFun('', {}, true)
  expect(navigateBack).toHaveBeenCalledOnce()
})
