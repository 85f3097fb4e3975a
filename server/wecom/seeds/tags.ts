/** What chats and those who take part in them can be marked with. */
const tagGroup = (number: number, name: string, tags: string) => ({
  id: `17000000000000010${number}0`,
  name,
  tags: tags.split(' ').map((tag, index) => ({ id: `17000000000000010${number}${index + 1}`, name: tag })),
})

/** For clues and friends. */
export const friendTags = [
  tagGroup(1, '意向程度', '高意向 一般 暂无意向'),
  tagGroup(2, '跟进状态', '待回访 已报价 已寄样'),
  tagGroup(3, '来源渠道', '展会 直播 公众号'),
]
export const groupTags = [tagGroup(4, '群类型', '项目群 售后群 渠道群')]
