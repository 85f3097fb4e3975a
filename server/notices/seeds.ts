/** What the user finds in the messages tab and in the feed of followed records. */
import dayjs from 'dayjs'
import type { Company, User } from '../company.ts'
import type { Row } from '../crm/store.ts'
import { mayFind } from '../crm/tables.ts'
import { taskNotice } from './tasks.ts'

export interface Notice {
  id: string
  title: string
  /** HTML. */
  content: string
  createTime: string
  /**
   * A number, since the filter of the lists compares it with the number made from the text '0' or
   * '1'.
   */
  isRead: 0 | 1
  /** What raised it. */
  scene: string
  associateType: string
  objectType: string
  /** Tells of a record that the user follows. */
  isAttention: boolean
  /**
   * What the notice leads to. Its keys differ by origin: ids of a record here, ids of process and
   * task for a task.
   */
  jsonStr: Record<string, unknown>
}

interface NoticeSeed {
  title: string
  /** `by`: a colleague. */
  content: (name: string, by: string) => string
  scene: string
  associateType: string
  /**
   * The table whose records lend their name. A user who looks after no record there gets no notice
   * from this seed.
   */
  about?: string
  /** Nobody else hears of it. */
  right?: string
}

const general: NoticeSeed[] = [
  {
    title: '客户转移提醒',
    content: (name, by) => `${by}将客户 <b>${name}</b> 转移给您，请及时跟进。`,
    scene: 'customerTransfer',
    associateType: 'crm',
    about: 'customer',
  },
  {
    title: '待审批提醒',
    content: (_name, by) => `${by}提交的 <b>折扣申请</b> 等待您审批。`,
    scene: 'pendingApproval',
    associateType: 'flowable',
  },
  {
    title: '跟进提醒',
    content: name => `您计划今天联系 <b>${name}</b>。`,
    scene: 'commonNotice',
    associateType: 'crm',
    about: 'customer',
  },
  {
    title: '新线索',
    content: name => `官网咨询进来一条线索 <b>${name}</b>。`,
    scene: 'cluePoolCreate',
    associateType: 'crm',
    about: 'clue',
  },
  {
    title: '订单到期提醒',
    content: name => `订单 <b>${name}</b> 将在 15 天后到期。`,
    scene: 'contractExpireWarn',
    associateType: 'crm',
    about: 'contract',
  },
  {
    title: '系统维护通知',
    content: () => '本周六 22:00 至 24:00 系统维护，期间可能短暂无法访问。',
    scene: 'systemNotice',
    associateType: 'system',
  },
  {
    title: '好友分配提醒',
    content: () => '有 3 位客户待您添加为企微好友。',
    scene: 'corpAllot',
    associateType: 'corp',
    right: 'corp',
  },
]

const followed: NoticeSeed[] = [
  {
    title: '客户有新的跟进',
    content: (name, by) =>
      `${by}跟进了客户<b>[${name}]</b>，请关注<br/>跟进方式：电话 下次联系：明天 状态：跟进中`,
    scene: 'customerFollow',
    associateType: 'crm',
    about: 'customer',
  },
  {
    title: '商机阶段变更',
    content: (name, by) => `${by}更新了商机<b>[${name}]</b>的阶段<br/>由 方案报价 变更为商务谈判`,
    scene: 'opportunityProcess',
    associateType: 'crm',
    about: 'opportunity',
  },
  {
    title: '联系人信息变更',
    content: (name, by) => `${by}修改了联系人<b>[${name}]</b>的信息<br/>职务 已更新`,
    scene: 'contactsModify',
    associateType: 'crm',
    about: 'contacts',
  },
]

/**
 * `newId` is taken out of the company and called on its own, so it must work without `this`.
 */
export function writeNotices({ newId, store, users }: Company, user: User): Notice[] {
  // May be empty; the modulo below then gives NaN, no colleague is found, and the user's own name
  // stands in.
  const colleagues = users.filter(other => other !== user && other.rights.includes('crm'))

  // Turns round the filtered copy, so the order in the store stays as it is.
  const recordsOf = (table = ''): Row[] =>
    store
      .all(table)
      .filter(({ columns }) => mayFind(user, table) && columns.userId === user.id)
      .reverse()
  // Only processes with an open step that this user may handle yield a task. The list is made once
  // and serves both the choice of seeds and their content.
  const tasks = [...store.flow.processes.values()].flatMap(process => {
    const step = store.flow.openStep(process)
    return step?.candidates.includes(user.id) ? [taskNotice(process, step)] : []
  })
  const tasksOf = (scene: string) => tasks.filter(task => task.scene === scene)
  /** Nobody hears of records that others look after, nor of approvals while none waits. */
  const concerns = ({ about, scene, right }: NoticeSeed) =>
    about
      ? recordsOf(about).length > 0
      : (scene !== 'pendingApproval' || tasksOf(scene).length > 0) && (!right || user.rights.includes(right))
  // Goes round the fitting seeds until the list is long enough. Index 0 is the newest, so the
  // unread ones are the most recent; `unread` does not shrink with the list, and a list shorter
  // than that is wholly unread.
  const write = (all: NoticeSeed[], count: number, unread: number, isAttention: boolean) => {
    const seeds = all.filter(concerns)
    // Keeps the share of each seed when some fall away: with 4 of the 7 general seeds, 32 * 4 / 7
    // rounds to 18. With none left the length is 0, so the modulo by zero below is not reached.
    const length = Math.round((count * seeds.length) / all.length)
    return Array.from({ length }, (_, index): Notice => {
      // `right` is taken out under another name merely to keep it off the notice; `about` returns
      // as `objectType`.
      const { about, content, right: _right, ...seed } = seeds[index % seeds.length]!
      // One hour ago for the first, then five hours further back each time: index 3 lies 16 hours
      // back.
      const createTime = dayjs()
        .subtract(index * 5 + 1, 'hour')
        .format('YYYY-MM-DD HH:mm:ss')
      // Nobody can be told of a record before it exists. The times are compared as text, which
      // needs the year first and padded digits on both sides.
      const rows = recordsOf(about).filter(({ columns }) => String(columns.createTime) < createTime)
      // Grows by one with each pass through the seeds, so that a repeated seed moves on to another
      // record: with 7 seeds, indexes 0, 7 and 14 give rounds 0, 1 and 2.
      const round = Math.floor(index / seeds.length)
      const row = rows[round % rows.length]
      // Filled for approvals only, as no other seed shares a scene with a task. When empty, the
      // last spread adds nothing; otherwise it replaces title, content and link together, so they
      // tell of the same task.
      const waiting = tasksOf(seed.scene)
      const allotted = seed.scene === 'corpAllot' ? { allotUserId: users[0]!.id } : {}
      return {
        ...seed,
        id: newId(),
        content: content(
          row ? store.nameOf(row) : '',
          colleagues[index % colleagues.length]?.name ?? user.name,
        ),
        createTime,
        isRead: index < unread ? 0 : 1,
        objectType: about ?? '',
        isAttention,
        jsonStr: row ? { id: row.id, objectId: row.id, objectType: about } : allotted,
        // what is told of an approval leads to one that waits
        ...waiting[round % waiting.length],
      }
    })
  }
  // nobody writes to a person without rights, or about a company without customers
  if (user.rights.length === 0 || store.all('customer').length === 0) return []
  // Each part runs from new to old, but the two together do not; readers first split them by
  // `isAttention`.
  return [...write(general, 32, 6, false), ...write(followed, 24, 9, true)]
}
