import { expect, it } from 'vitest'
import { cutPlace, invitation, totalScore } from './plan'

const linksOf = (scores: unknown[]) =>
  scores.map((score, index) => ({
    modularType: 'customer',
    modularId: String(index),
    score: score as string,
  }))

it.each([
  [[], 0],
  [[3, 4], 7],
  [[3.5, 2.25], '5.8'],
  [[0.1, 0.2], '0.3'],
  [['2.5', null, '', 'x', 0], 2.5],
])('the scores %j make %j', (scores, total) => {
  expect(totalScore(linksOf(scores))).toBe(total)
})

it('cuts a place into its address and its name', () => {
  expect(cutPlace('江陵路 1760 号:青屿自动化:二楼')).toEqual({
    address: '江陵路 1760 号',
    name: '青屿自动化',
  })
  expect(cutPlace('江陵路 1760 号')).toEqual({ address: '江陵路 1760 号' })
  expect(cutPlace(null)).toEqual({ address: '' })
})

it('invites to a meeting that goes on past midnight', () => {
  const meeting = {
    title: '复盘',
    meetingStart: '2026-05-06 23:30:00',
    meetingDuration: 3600,
    meetingCode: '482 016 735',
  }
  expect(invitation('林晓彤', meeting).join('\n')).toBe(
    `林晓彤 邀请您参加企业微信会议
会议主题：复盘
会议时间：2026-05-06 23:30 - 00:30 (GMT+08:00) 中国标准时间 - 北京

#企业微信会议：482 016 735
入会方式：进入企业微信和腾讯会议客服端，输入会议号即可`,
  )
})
