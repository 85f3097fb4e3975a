/** Numbers that an administrator has given the user to add as friends. */
import { textOf, type Routes } from '../call.ts'
import type { Company } from '../company.ts'
import { remember } from '../memory.ts'
import { toPage } from '../paging.ts'

/**
 * Serves a made-up list of 52 phone numbers per company, by page and state, and moves a number on
 * from to add to awaiting approval.
 */
const TO_ADD = '1'
const TO_PASS = '2'

/**
 * The test for 7 comes first: 0 and 35 get state 3, while 5 and 10 get TO_PASS.
 */
const numbersOf = remember(({ newId }: Company) =>
  Array.from({ length: 52 }, (_, index) => ({
    id: newId(),
    mobile: String(13700000000 + index * 7919),
    state: index % 7 === 0 ? '3' : index % 5 === 0 ? TO_PASS : TO_ADD,
  })),
)

export const allottedRoutes: Routes = {
  'POST /corp/corpAddFriends/page': call =>
    toPage(
      numbersOf(call.company).filter(
        ({ state }) => !call.fields.state || state === textOf(call.fields.state),
      ),
      call,
    ),
  'GET /corp/corpAddFriends/notAddCountByAllotUserId': ({ company }) => ({
    userName: company.users[0]!.name,
  }),
  'GET /corp/corpAddFriends/updateNotPassState': ({ company, query }) => {
    const number = numbersOf(company).find(({ id }) => id === query.id)
    // A number in another state, or an unknown id, is left alone, so repeating the call changes
    // nothing.
    if (number?.state === TO_ADD) number.state = TO_PASS
  },
}
