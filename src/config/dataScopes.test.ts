/*
 * Checks the scopes offered for lists and figures by joining their names, so that order counts as
 * well as content. Scopes without an entry must offer nothing.
 */
import { expect, it } from 'vitest'
import { figureScopeOptions, listScopeOptions } from './dataScopes'

it.each([
  ['all', '全部 我负责的 共享给我的 本部门负责的 本部门及下属部门'],
  ['self', '全部 我负责的 共享给我的'],
  ['branch', '全部 我负责的 本部门负责的 共享给我的'],
  ['branchandsub', '全部 本部门及下属部门 共享给我的'],
  ['defined', ''],
  ['', ''],
])('a list whose scope is %j offers: %s', (scope, offered) => {
  expect(
    listScopeOptions(scope)
      .map(({ name }) => name)
      .join(' '),
  ).toBe(offered)
})

// In the third row the view `branch` rules out `branchandsub`, so three of the four scopes of
// `all` remain.
it.each([
  ['all', '', [], '全部 我负责的 本部门的 本部门及下属部门'],
  ['defined', '', [], '全部 我负责的 自定义权限'],
  ['all', 'branch', [], '全部 我负责的 本部门的'],
  ['all', 'branchandsub', ['all'], '我负责的 本部门及下属部门'],
  ['nobody', '', [], ''],
])('a figure offers a user of scope %j under a view of %j, without %j: %s', (own, view, hidden, offered) => {
  expect(
    figureScopeOptions(own, view, hidden)
      .map(({ name }) => name)
      .join(' '),
  ).toBe(offered)
})
