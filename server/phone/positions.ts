/** Where the company's work phones are, and who uses them. */
import type { Routes, StaffCall } from '../call.ts'
import type { Company } from '../company.ts'
import { remember } from '../memory.ts'
import { toPage } from '../paging.ts'
import { Refusal } from '../reply.ts'
import { usersInScope } from '../staff/index.ts'

/**
 * Taken in turn by user and phone, starting over after the last.
 */
const models = ['HUAWEI Mate 60', 'Xiaomi 14', 'HONOR Magic6', 'OPPO Find X7']

/**
 * Gives each user two phones. Remembering them keeps the ids stable: the details are looked up by
 * an id from an earlier list, which new ids would break. Users who join after the first request
 * get no phones.
 */
const positionsOf = remember(({ newId, users }: Company) =>
  users.flatMap((user, index) =>
    [0, 1].map(second => {
      const id = newId()
      // Counts phones across all users and spreads them on the map without chance: the second
      // phone of the second user is number 3, at 30.2116 and 120.2048.
      const number = index * 2 + second
      return {
        id: `${id}1`,
        lat: 30.21 + ((number * 37) % 11) * 0.0016,
        lng: 120.2 + ((number * 53) % 13) * 0.0016,
        phoneInfo: {
          id,
          userId: user.id,
          imei: `8650410${String(number).padStart(2, '0')}123456${second ? '' : ',865041091234567'}`,
          userStatus: (index + second) % 3 ? 1 : 0,
          phoneStatus: second ? 0 : 1,
          phoneModel: models[(index + second) % models.length],
          userName: user.name,
          userBranchName: user.branchName,
        },
      }
    }),
  ),
)

function positions(call: StaffCall) {
  // Filters by scope before paging, so the total leaves out phones of users beyond it.
  const users = usersInScope(call)
  return toPage(
    positionsOf(call.company).filter(({ phoneInfo }) => users.has(phoneInfo.userId)),
    call,
  )
}

export const positionRoutes: Routes = {
  'POST /phone/loc/page': positions,
  'GET /phone/info/:id': ({ company, path }) => {
    // Compares with the phone's own id; that of the position has a '1' appended and would not
    // match.
    const position = positionsOf(company).find(({ phoneInfo }) => phoneInfo.id === path.id)
    if (!position) throw new Refusal(500, '设备不存在')
    return position.phoneInfo
  },
}
