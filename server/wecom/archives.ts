/** What was said in chats, with a friend or in a group. */
import { textOf, type Routes, type StaffCall } from '../call.ts'
import { toPage, wantedValues } from '../paging.ts'
import { sentences } from '../phone/seeds/sentences.ts'
import { Refusal } from '../reply.ts'
import { friendIn, groupIn, inBook, type Book, type Member } from './book.ts'
import { accountIdOf } from './seeds/friends.ts'
import { writeArchive, type ArchivedMessage, type Speakers } from './seeds/messages.ts'

/** A chat is written when it is first read. */
function archiveOf({ company }: StaffCall, book: Book, chat: string, speakers: () => Speakers) {
  // speakers is called only if the chat is not known yet. Writing it once keeps the message ids
  // stable, which callIn relies on to find a message again.
  const known = book.archives.get(chat) ?? writeArchive(company.newId, book.name, speakers())
  book.archives.set(chat, known)
  return known
}

function archiveIn(call: StaffCall, book: Book): ArchivedMessage[] {
  // Some routes send the chat in the body and others in the address; where both do, the address
  // wins.
  const asked = { ...call.fields, ...call.query }
  // An empty id counts as none here, so the next name is tried, and after that the chat with a
  // friend.
  const groupId = asked.friendsGroupId || asked.groupId
  if (groupId)
    return archiveOf(call, book, textOf(groupId), () => {
      const { members } = groupIn(book, groupId)
      // At most three speakers of each type are taken, however large the group is: type 1 for
      // colleagues, 2 for customers.
      const ofType = (wanted: Member['type']) =>
        members
          .filter(({ type }) => type === wanted)
          .slice(0, 3)
          .map(({ userId, name, avatar }) => ({ id: userId, name, avatar }))
      return { colleagues: ofType(1), customers: ofType(2) }
    })
  const userId = textOf(asked.userId ?? asked.wxUserId)
  // The key joins friend and colleague, so two colleagues who talk to the same friend have
  // separate archives.
  return archiveOf(call, book, `${textOf(asked.friendsId)}/${userId}`, () => {
    // The id may be that of the user or of the user's account; if neither fits, the speaker has an
    // empty name.
    const colleague = call.company.users.find(({ id }) => id === userId || accountIdOf(id) === userId)
    return {
      colleagues: [{ id: userId, name: colleague?.name ?? '', avatar: colleague?.head }],
      customers: [friendIn(book, asked.friendsId)],
    }
  })
}

/** Newest first. */
function messages(call: StaffCall, book: Book) {
  const { q, startTime, endTime, msgTypeList } = call.fields
  const kinds = wantedValues(msgTypeList)
  // No kinds means all kinds. The search looks through the content as JSON text, and times are
  // compared as text with both ends included.
  const wanted = archiveIn(call, book).filter(
    ({ msgType, content, sendTime }) =>
      (!kinds.length || kinds.includes(msgType)) &&
      (!q || JSON.stringify(content ?? '').includes(textOf(q))) &&
      sendTime >= textOf(startTime) &&
      (!endTime || sendTime <= textOf(endTime)),
  )
  // filter has made a new array, so reversing it leaves the kept archive in its order.
  return toPage(wanted.reverse(), call)
}

/** WeCom keeps the newest messages of some chats to itself. */
function counts({ fields }: StaffCall, { groups }: Book) {
  const place = groups.findIndex(({ id }) => id === fields.friendsGroupId)
  // Groups at 1, 6, 11 and so on get 1. A chat that is no group has place -1, and -1 % 5 is -1, so
  // it gets 0.
  return { isHistory: 1, isNew: place % 5 === 1 ? 1 : 0 }
}

function callIn(book: Book, id?: string): ArchivedMessage {
  // Looks only through chats that have been written, so a message is found once its chat has been
  // read.
  const message = [...book.archives.values()].flat().find(message => message.id === id)
  if (!message) throw new Refusal(500, '消息不存在')
  return message
}

/**
 * The same handlers serve both books; these wrappers settle which one a route works on.
 */
const corp = inBook('corp')
const wx = inBook('wx')

export const archiveRoutes: Routes = {
  'POST /corp/corpMessageDetail/historyCount': corp(counts),
  'POST /corp/corpMessageDetail/pageByFriendsIdAndUserId': corp(messages),
  'POST /corp/corpMessageDetail/page': corp(messages),
  'POST /phone/wxMessageDetail/page': wx(messages),
  'GET /phone/wxMessageDetail/voice/trans': () => '您好，图纸我看过了，输送线的高度还要再低五厘米。',
  'GET /phone/wxMessageDetail/call/trans': wx(({ query }, book) => void (callIn(book, query.id).isTrans = 2)),
  'GET /phone/wxMessageDetail/call/transResult': () => ({
    content: JSON.stringify({ Sentences: sentences }),
  }),
  // asked again and again until it is done
  'GET /phone/wxMessageDetail/call/:id{\\d+}': wx(({ path }, book) => {
    const message = callIn(book, path.id)
    // Asking for a transcript sets 2, and the first look after that moves it to 3, so the caller
    // sees it done at once. Other states stay as they are.
    if (message.isTrans === 2) message.isTrans = 3
    return message
  }),
}
