/** Writes the plans that stand there from the start, with their visits, results and comments. */
import dayjs from 'dayjs'
import type { Store } from '../crm/store.ts'
import { keepPlan, tellPlan, type Result } from './plans.ts'
import { DAILY_PLANS, dailyPlan, planSeeds, scheduleTypes } from './seeds.ts'

/**
 * Fills a company's store with the plans it starts with, all dated relative to the current day.
 * writePlans turns each seed into a plan through its inner write, which keeps the plan, enters it
 * in the journeys of the linked customers and adds a comment if the seed has one. The daily calls
 * are written first, the listed seeds after them. Whatever is said to have happened already is
 * dated no later than now.
 */
const SECOND = 'YYYY-MM-DD HH:mm:ss'
const place = '浙江省杭州市滨江区江陵路 1760 号:青屿自动化'

const on = (day: number, clock: string) => dayjs().add(day, 'day').format(`YYYY-MM-DD ${clock}:00`)

/** Nothing has happened yet that is still to come. */
const noLaterThanNow = (time: string) => {
  // Both texts have a fixed width and run from year to second, so comparing them as text compares
  // the times.
  const now = dayjs().format(SECOND)
  return time < now ? time : now
}

export function writePlans(store: Store): void {
  const { users, newId } = store.company
  // Positions past the end wrap round: among 4 people, 10 picks the one at 2. The company needs at
  // least one person.
  const userAt = (index: number) => users[index % users.length]!
  // Wrapping can bring two positions to the same person, so repeated ids are dropped.
  const idsOf = (places: number[]) => [...new Set(places.map(place => userAt(place).id))]
  const customers = store.all('customer').filter(({ columns }) => columns.isAssign)

  function write({ day, from, to, days = 0, ...seed }: (typeof planSeeds)[number], index = 0) {
    const by = userAt(seed.by)
    const result = (type: Result['type'], text: string, createTime: string): Result => ({
      id: newId(),
      type,
      content: `<p>${text}</p>`,
      creator: by.id,
      creatName: by.name,
      createTime,
      uploadFileList: [],
      isComplete: type === 1 ? 1 : 0,
    })
    const [startTime, endTime] = [on(day, from), on(day + days, to)]
    // A visit due from 13:30 but written at 10:00 gets 10:00 for both, so its length comes out as
    // 0 seconds.
    const [arrival, departure] = [noLaterThanNow(startTime), noLaterThanNow(endTime)]
    const hasBegun = seed.visit && seed.visit !== 'planned'
    const isOver = seed.visit === 'over'
    // A condition that fails spreads nothing, so a plan without a begun visit has no sign-in keys
    // at all. The last argument dates the plan at 17:20 on the day before it starts, or now if
    // that is still to come.
    const plan = keepPlan(
      store,
      by,
      {
        title: seed.title,
        content: `<p>${seed.content}</p>`,
        typeId: scheduleTypes.find(({ name }) => name === seed.type)!.id,
        level: seed.level ?? 'normal',
        startTime,
        endTime,
        reminderSetting: 900_000,
        playersList: idsOf([seed.by, ...(seed.with ?? [])]),
        ccList: idsOf(seed.copied),
        modularList: customers
          .slice(index, index + (seed.customers ?? 0))
          .map(({ id }) => ({ modularType: 'customer', modularId: id })),
        isOutWorker: seed.visit ? 1 : 0,
        isComplete: seed.isDone ? 1 : 0,
        ...(seed.meetingCode && {
          meeting: {
            title: seed.title,
            meetingStart: startTime,
            meetingDuration: dayjs(endTime).diff(startTime, 'second'),
            meetingCode: seed.meetingCode,
          },
        }),
        ...(hasBegun && { signInTime: arrival, signInLoc: place, lat: 30.2084, lng: 120.2122 }),
        ...(isOver && {
          signOutTime: departure,
          signOutLoc: place,
          signOutLat: 30.2084,
          signOutLng: 120.2122,
          outNumber: dayjs(departure).diff(arrival, 'second'),
        }),
        resultVoList: [
          ...(hasBegun ? [result(2, '已到现场，客户在门口等。', arrival)] : []),
          ...(isOver ? [result(3, '结束，返回公司。', departure)] : []),
          ...(seed.result ? [result(1, seed.result, departure)] : []),
        ],
      },
      noLaterThanNow(on(day - 1, '17:20')),
    )
    const reader = userAt(seed.copied[0]!)
    tellPlan(store, by, plan)
    if (seed.comment)
      plan.talk.push({
        id: newId(),
        replyId: '0',
        userId: reader.id,
        userName: reader.name,
        content: seed.comment,
        createTime: departure,
      })
    return plan
  }

  for (let day = -DAILY_PLANS.before; day <= DAILY_PLANS.after; day++) {
    const title = `回访 ${dayjs().add(day, 'day').format('M 月 D 日')}到期的客户`
    const { collectors } = write({ ...dailyPlan, title, day, isDone: day < 0 })
    collectors.add(userAt(0).id)
  }
  // The store's Map keeps the order of writing, and lastReaders in plans.ts takes the last plan by
  // a creator, so these outrank the daily ones. forEach also hands over the index: the seed at 2
  // asks for two customers and gets those at 2 and 3.
  planSeeds.forEach(write)
}
