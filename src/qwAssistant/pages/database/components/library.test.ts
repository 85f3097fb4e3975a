import { expect, it, vi } from 'vitest'
import { wecomApi } from '@/api/wecom'
import { messageOf, pictureOf, type Material } from './materials'
import { answerText, treeOf, type TrickNode } from './tricks'

const agent = { corpid: 'c&1', agentid: '7' }
const material = (changes: Partial<Material>): Material => ({
  id: '9',
  type: 'file',
  sourceType: 2,
  ...changes,
})
const upload = (fileName: string) => ({ id: '5', fileName, filePath: '/a/b.png' })

it.each<[Partial<Material>, string]>([
  [{ uploadFile: upload('slides.pptx') }, 'file_pdf'],
  [{ uploadFile: upload('REPORT.PDF') }, 'txt'],
  [{ type: 'image', sourceType: 1, uploadFile: upload('a.png') }, 'file_img'],
  [{ type: 'image', uploadFile: upload('a.png') }, 'path=a/b.png'],
  [{ type: 'link', title: 'notes.docx' }, 'file_doc'],
])('%o has its picture', (changes, picture) => {
  expect(pictureOf(material(changes))).toContain(picture)
})

it('sends basic materials as they are, and others as a link to their preview', async () => {
  const wxUpload = vi
    .spyOn(wecomApi, 'wxUpload')
    .mockResolvedValue({ statusCode: 200, header: {}, data: { code: 200, data: 'media1' } })
  expect(await messageOf(material({ type: 'video', uploadFile: upload('a.mp4') }), agent)).toEqual({
    msgtype: 'video',
    video: { mediaid: 'media1' },
  })
  const { news } = (await messageOf(material({ type: 'video', sourceType: 1 }), agent)) as never as {
    news: { link: string }
  }
  expect(news.link).toContain('/#/preview?corpid=c%261&userId=&materialId=9&agentid=7')
  expect(wxUpload).toHaveBeenCalledOnce()
})

it('sends nothing that could not be uploaded', async () => {
  vi.spyOn(wecomApi, 'wxUpload').mockResolvedValue({
    statusCode: 200,
    header: {},
    data: { code: 500, msg: '文件已过期' },
  })
  await expect(messageOf(material({ type: 'file' }), agent)).rejects.toThrow('文件已过期')
})

it.each([
  [['A'], 'A'],
  [['A', 'B'], '回答1：\nA\n回答2：\nB\n'],
  [[], ''],
])('answers %j as one text', (answers, text) => {
  expect(answerText({ id: '1', contentList: answers.map(content => ({ content })) })).toBe(text)
})

it('puts replies into the folders beside which they came, and loses none', () => {
  const lines = (nodes: readonly TrickNode[]): string[] =>
    nodes.flatMap(({ id, childrenList }) => [id, ...lines(childrenList ?? []).map(line => `- ${line}`)])
  const tree = treeOf([
    { id: '11', parentId: '1' },
    { id: '1', parentId: '0', status: true, childrenList: [{ id: '10', parentId: '7' }] },
    { id: '100', parentId: 10 },
    { id: '2', parentId: 'gone' },
    { id: '3', parentId: '4' },
    { id: '4', parentId: '3' },
    { id: '5' },
  ])
  expect(lines(tree)).toEqual(['1', '- 10', '- - 100', '- 11', '2', '4', '- 3', '5'])
  expect(tree.some(({ status }) => status)).toBe(false)
})
