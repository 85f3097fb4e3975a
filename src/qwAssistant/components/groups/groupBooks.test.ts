/*
 * Holds `corpGroups.find` to telling a failed request for tags from a group without tags. The
 * first is returned as the failure that it is, though the group itself came.
 */
import { expect, it, vi } from 'vitest'
import { wecomApi } from '@/api/wecom'
import type { HttpReply } from '@/common/reply'
import { corpGroups } from './groupBooks'

const replyOf = (data: HttpReply['data']) => Promise.resolve({ statusCode: 200, data } as HttpReply<never>)

it('a group whose tags were refused is not one without tags, which the next save would make it', async () => {
  vi.spyOn(wecomApi, 'corpFriendsGroupId').mockImplementation(() => replyOf({ code: 200, data: { id: '1' } }))
  const tags = vi.spyOn(wecomApi, 'listByFriendsGroupId')
  tags.mockImplementation(() => replyOf({ code: 500, msg: '系统繁忙' }))
  expect(await corpGroups.find('1')).toEqual({ code: 500, msg: '系统繁忙' })
  // A reply that worked but brought no data does mean no tags.
  tags.mockImplementation(() => replyOf({ code: 200 }))
  expect((await corpGroups.find('1')).data?.tags).toEqual([])
})
