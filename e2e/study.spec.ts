import { afterEach, describe, expect, inject, it } from 'vitest'
import { loseAnswer, visit, type Visit } from './app'
import { onForm } from './form'

const SELLER = '13800000002'
const EXAMS = '/pages/study/onlineStudy/online'

let app: Visit
afterEach(() => expect(app.problems).toEqual([]))

const start = async (address: string, hasOwnClock = false) => {
  app = await visit({ phone: SELLER })
  // timers that were there before it would go on by the real time
  if (hasOwnClock) await app.page.clock.install()
  await app.open(address)
}
const button = (name: string | RegExp, by = app) => by.top('').getByRole('button', { name }).first()
const answer = (name: string, by = app) =>
  by.page.getByRole('dialog').last().getByRole('button', { name, exact: true })

describe('a chapter', () => {
  const film = () => app.top('video')
  const position = () => film().evaluate((video: HTMLVideoElement) => video.currentTime)

  async function openFilm(hasOwnClock?: boolean) {
    await start('/pages/study/onlineStudy/index', hasOwnClock)
    await button('走进青屿自动化').tap()
    await button('立即学习：一条装箱线怎么工作').tap()
    await film().waitFor()
  }

  it('is learned while it plays, and goes on where it stopped', async () => {
    await openFilm(true)
    const { clock } = app.page
    // on a busy machine the time would run on while the test looks
    await clock.pauseAt((await app.page.evaluate(() => Date.now())) + 1000)
    // opened anew, so that nothing has been counted yet
    const told = app.page.waitForResponse('**/studyCoursePartLearnRecord')
    await button('立即学习：一条装箱线怎么工作').tap()
    await told
    await expect.poll(() => film().evaluate((video: HTMLVideoElement) => video.readyState)).toBeGreaterThan(0)
    await film().evaluate(async (video: HTMLVideoElement) => {
      video.muted = true
      await video.play()
      video.currentTime = 30
      await new Promise(resolve => (video.onseeked = resolve))
      video.pause()
    })
    const reports = () => app.requests('/study/studyCoursePartLearnRecord', 'PUT')
    const before = (await reports()).length
    // one after the other, as they come when nobody turns the clock
    for (let report = 0; report < 6; report++) {
      const answer = app.page.waitForResponse('**/studyCoursePartLearnRecord')
      await clock.runFor(10_000)
      await (await answer).finished()
    }
    await app.says('此章节课程已学习完毕！')
    await app.top('').getByText('已学习 1/1分钟').waitFor()
    expect(await reports()).toHaveLength(before + 6)
    expect(JSON.parse((await reports()).at(-1)!.body)).toMatchObject({
      mobileRate: 50,
      endTime: expect.any(Number),
    })

    // what was played since counts before another chapter is opened, or the same anew
    await button('立即学习：一条装箱线怎么工作').tap()
    await expect.poll(async () => (await reports()).length).toBe(before + 7)

    await clock.resume()
    await app.page.goBack()
    await button('已学完：一条装箱线怎么工作').tap()
    await expect.poll(position).toBe(30)
  })

  it('keeps a note until it is saved', async () => {
    await openFilm()
    await app.top('').getByRole('tab', { name: '学习笔记' }).tap()
    await button('添加学习笔记').tap()
    const text = app.page.getByRole('textbox', { name: '学习笔记' })
    await text.fill('节拍 < 20 箱\n先问气源')
    await app.page.goBack()
    await app.top('').getByRole('tab', { name: '全部章节' }).tap()
    await app.top('').getByRole('tab', { name: '学习笔记' }).tap()
    await button('添加学习笔记').tap()
    await app.server('disturb', { path: '/study/studyCoursePartNote', reply: { msg: '内容包含敏感词' } })
    await answer('确定').tap()
    await app.says('内容包含敏感词')
    // so much later it is no double tap
    await app.page.clock.install()
    await app.page.clock.fastForward(500)
    await answer('确定').tap()
    await app.says('提交成功')
    const note = app.top('.note').filter({ hasText: '先问气源' })
    expect(await note.locator('p').innerText()).toBe('节拍 < 20 箱\n先问气源')

    await note.getByRole('button', { name: '删除' }).tap()
    await answer('确定').tap()
    await app.says('删除成功')
    await expect.poll(() => note.count()).toBe(0)
  })
})

describe('an exam', () => {
  const sheet = () => app.page.getByRole('dialog').last()

  async function begin() {
    await start(EXAMS)
    await button('开始考试：装箱线选型认证').tap()
    await answer('确定').tap()
    await app.top('.question').waitFor()
  }

  async function sign() {
    await app.page.locator('canvas').tap()
    await sheet().getByRole('button', { name: '保存' }).tap()
  }

  const LOST = 'Failed to load resource: net::ERR_FAILED'

  const handedIn = async () => (await app.requests('/study/examPaper/submitExam')).length

  it('is answered and handed in by one, and marked by another', async () => {
    await begin()
    await app.page.goBack()
    await answer('取消').tap()

    const next = () => button('下一题').tap()
    const option = (name: string) => app.top('').getByText(name).tap()
    await option('龙门式装箱机')
    await next()
    await option('四轴')
    await next()
    await option('纸箱质量')
    await option('气源压力')
    await option('成品输送')
    await next()
    await option('电磁铁')
    await next()
    await option('正确')
    await button('交卷').tap()
    await app.page.getByText('您有2道题未作答，无法交卷！').waitFor()
    await answer('确定').tap()
    await next()
    await app.top('textarea').fill('若 <b>总价</b> 高 & 省 2 人\n算三年')
    await next()
    await app.top('input').first().fill('八五')
    await button('交卷').tap()
    await answer('签名').tap()
    await sign()
    await app.says('上传成功')

    await app.server('disturb', { path: '/study/examPaper/submitExam', reply: { msg: '服务器繁忙' } })
    await button('交卷').tap()
    await answer('确定').tap()
    await app.says('服务器繁忙')
    await app.page.route('**/examPaper/submitExam', loseAnswer, { times: 1 })
    await button('交卷').tap()
    await answer('确定').dblclick()
    await app.says('提交成功')
    expect(app.problems.splice(0)).toEqual([LOST])
    await app.top('.exam-card').filter({ hasText: '装箱线选型认证' }).getByText('考试状态：已考试').waitFor()
    expect(await handedIn()).toBe(2)

    const marker = await visit({ phone: '13800000001', company: '青屿自动化', world: app.world })
    await marker.open('/pages/study/onlineStudy/readOverList')
    await marker.top('').getByText('考试人数：5 | 待阅卷 4').waitFor()
    await button('批阅试卷：装箱线选型认证', marker).tap()
    await button('批阅试卷：陈志远', marker).tap()
    await marker.top('').getByRole('button', { name: '6', exact: true }).tap()
    await marker.top('').getByText('若 <b>总价</b> 高 & 省 2 人').waitFor()
    await button('正确', marker).tap()
    // the caret stands where the finger has put it
    await marker.top('input').tap({ position: { x: 2, y: 4 } })
    await marker.page.keyboard.type('25')
    await button('下一题', marker).tap()
    await marker.top('').getByText('1、八五').first().waitFor()
    await button('提交阅卷', marker).tap()
    await marker.page.getByText('您有1道题未批改，无法提交！').waitFor()
    await answer('确定', marker).tap()
    await button('错误', marker).tap()
    // some phones leave the box only when another is tapped
    const submit = () => button('提交阅卷', marker).evaluate((button: HTMLElement) => button.click())
    await button('上一题', marker).tap()
    await submit()
    await marker.page.getByText('第6题的得分“25”超过了20分').waitFor()
    await answer('确定', marker).tap()
    expect(await marker.top('input').inputValue()).toBe('25')
    await marker.top('input').fill('20')
    await submit()
    await answer('取消', marker).tap()
    await marker.page.route('**/examPaper/correct', loseAnswer, { times: 1 })
    await button('提交阅卷', marker).tap()
    await answer('确定', marker).tap()
    await marker.says('提交成功')
    await marker.top('').getByText('阅卷人： 林晓彤').waitFor()
    await marker.page.goBack()
    await button('查看试卷：陈志远', marker).waitFor()
    await marker.page.goBack()
    await marker.top('').getByText('考试人数：5 | 待阅卷 3').waitFor()
    expect(marker.problems).toEqual([LOST])

    await app.open('/pages/study/onlineStudy/record')
    const card = app.top('.exam-card').filter({ hasText: '陈志远' })
    await expect.poll(() => card.innerText()).toMatch(/考试结果：\s*合格/)
    await card.getByRole('button').tap()
    // 20 of the first type, 15, 10, and 20 of the answer in words
    await expect.poll(() => app.top('.review__head').innerText()).toContain('65')
  })

  const askForOneAnswer = () =>
    app.page.route('**/examPaper/exam/*', async route => {
      const response = await route.fetch()
      const { data, ...reply } = await response.json()
      await route.fulfill({ response, json: { ...reply, data: { ...data, questionsNumber: 1 } } })
    })

  it('keeps the answers where it was handed in on another phone before', async () => {
    await start(EXAMS)
    await askForOneAnswer()
    const opened = app.page.waitForRequest('**/examPaper/exam/*')
    await button('开始考试：装箱线选型认证').tap()
    await answer('确定').tap()
    const examPaperId = (await opened).url().split('/').pop()
    await app.top('').getByText('龙门式装箱机').tap()
    await button('答题卡').tap()
    await sheet().getByRole('button', { name: '签名' }).tap()
    await sign()
    const elsewhere = onForm(app, { phone: SELLER, company: '青屿自动化' })
    await elsewhere.ask('post', '/study/examPaper/submitExam', { examPaperId, signPath: 'a.png' })

    await button('交卷').tap()
    await answer('确定').tap()
    await app.says('试卷已提交，请勿重复交卷')
    await app.top('[aria-checked=true]').getByText('龙门式装箱机').waitFor()
  })

  it('is handed in once when the time is up, whenever that succeeds', async () => {
    await start(EXAMS)
    await app.page.clock.install()
    await app.page.reload()
    await askForOneAnswer()
    await button('开始考试：装箱线选型认证').tap()
    await answer('确定').tap()
    await app.top('').getByText('龙门式装箱机').tap()
    await button('交卷').tap()
    await app.page.getByText('您还未签名，无法交卷！').waitFor()
    // the phone sleeps with the question open
    await app.page.clock.fastForward(3_600_000)
    await app.page.clock.runFor(2000)
    await sheet().getByText('请在空白处横向签名').waitFor()
    expect(await sheet().getByRole('button', { name: '退出' }).count()).toBe(0)
    await app.server('disturb', { path: '/study/examPaper/submitExam', reply: { msg: '服务器繁忙' } })
    await sign()
    await app.says('服务器繁忙')
    await button('交卷').tap()
    await app.says('提交成功')
    await app.page.clock.runFor(3000)
    await app.top('.exam-card').first().waitFor()
    expect(await handedIn()).toBe(2)
    const { userQuestionsList } = JSON.parse((await app.requests('/study/examPaper/submitExam'))[1]!.body)
    expect(userQuestionsList.map((row: { answer: string }) => row.answer).slice(0, 6)).toEqual([
      'B',
      '',
      '[]',
      '[]',
      '',
      '',
    ])
  })
})

it('shows each record of learning under its own day, in whatever order they come', async () => {
  const records = ['20 09:00', '21 10:00', '20 08:00'].map((time, id) => ({
    id: `${id}`,
    learnTime: `2026-05-${time}:00`,
    coursePart: { name: time, learnTime: 5 },
  }))
  app = await visit({ phone: SELLER })
  const reply = { code: 200, data: { records, total: 3, pages: 1 } }
  await app.server('disturb', { path: '/study/studyCoursePartLearnRecord/page', reply })
  await app.open('/pages/study/onlineStudy/studyRecord')
  await app.top('h3').first().waitFor()
  expect(await app.top(':is(h3, h4) > :first-child, h3').allInnerTexts()).toEqual([
    '2026/05/20',
    '20 09:00',
    '20 08:00',
    '2026/05/21',
    '21 10:00',
  ])
})

it('can play its videos in the player of Alibaba Cloud', async () => {
  app = await visit()
  const files: Record<string, string> = {
    'aliplayer-min.js': `window.Aliplayer = class {
      constructor(options) { document.title = JSON.stringify(options) + options.components[0].args[1]('film') }
      getCurrentTime() { return 12.5 }
    }`,
    'aliplayercomponents-1.0.9.min.js': 'window.AliPlayerComponent = {}',
    'aliplayer-min.css': '',
  }
  await app.page.route('**/aliplayer*', route =>
    route.fulfill({
      body: files[route.request().url().split('/').pop()!],
      contentType: route.request().url().endsWith('css') ? 'text/css' : 'text/javascript',
    }),
  )
  await app.page.clock.install()
  const query = new URLSearchParams({
    url: '{"SD":"https://films.test/1.mp4","HD":"javascript:alert(1)"}',
    cover: 'https://films.test/1.png',
    time: '300',
  })
  await app.page.goto(`${inject('appUrl')}static/aliyun_player/index.html?${query}`)
  const title = await app.page.title()
  expect(title).toContain('{\\"SD\\":\\"https://films.test/1.mp4\\",\\"HD\\":\\"\\"}')
  expect(title).toMatch(/"autoplay":false.*300$/)
  const seconds = app.page.evaluate(
    () => new Promise(resolve => addEventListener('message', ({ data }) => resolve(data))),
  )
  await app.page.clock.runFor(10_000)
  expect(await seconds).toBe(12.5)
})
