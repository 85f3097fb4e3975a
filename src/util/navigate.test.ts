/*
 * Checks what reaches the shell when a screen is opened, and how a parameter is read from an
 * address. The shell's stack is replaced by a mock, so no screen opens and its recorded calls are
 * what the cases compare.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { feedback } from '@/shell/feedback'
import * as shell from '@/shell/stack'
import { storage } from '@/shell/storage'
import { getQueryString, navigateTo, openNavigation } from './navigate'

vi.mock('@/shell/stack', () => ({ openScreen: vi.fn() }))

// The cases count calls and read the last one, so none may be left from the case before.
beforeEach(() => {
  vi.mocked(shell.openScreen).mockClear()
})

it('opens every route with the tenant’s app id', () => {
  navigateTo('/pages/login/login?x=1')
  storage.set('orvane_appid', 'app7')
  navigateTo('/pages/file/fileList', { id: '5' })
  expect(vi.mocked(shell.openScreen).mock.calls).toEqual([
    ['/pages/login/login?x=1', { appId: '' }],
    ['/pages/file/fileList', { id: '5', appId: 'app7' }],
  ])
})

it('shows a place on the map, if it has one', () => {
  openNavigation({ lat: '31.2', lng: 121.4, name: 'A&B' })
  expect(vi.mocked(shell.openScreen).mock.lastCall![1]).toEqual({
    type: 'openLocation',
    longitude: 121.4,
    latitude: 31.2,
    name: 'A&B',
    address: '',
    signInTime: '',
    appId: '',
  })
  // A latitude of 0 counts as missing: a toast appears, and the count stays at the one call above.
  openNavigation({ lat: 0, lng: 121.4 })
  expect(shell.openScreen).toHaveBeenCalledOnce()
  expect(feedback.toast?.text).toBe('地址解析错误！')
})

// The dot in 'a.c' is taken literally, 'ab' does not match the start of 'abc', and a lone %
// survives unescaping.
it.each([
  ['code', 'https://a.cn/?code=%E5%BC%A0+%E4%B8%89&b=1', '张 三'],
  ['b', 'https://a.cn/?abc=1&b#x', ''],
  ['a.c', 'https://a.cn/?abc=1', null],
  ['rate', 'https://a.cn/#/x?rate=50%', '50%'],
  ['ab', 'https://a.cn/?abc=1', null],
])('reads %s from %s', (name, address, value) => {
  expect(getQueryString(name, address)).toBe(value)
})
