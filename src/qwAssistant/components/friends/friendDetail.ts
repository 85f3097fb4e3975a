/** One friend, as the colleagues who have them see them. */
import { computed, ref, shallowRef, watch } from 'vue'
import { systemApi } from '@/api/system'
import { bySuccess } from '@/common/reply'
import { pageNextDataRemove, type BusinessCommonPick } from '@/mixins/records/businessCommon'
import type { Exposed } from '@/mixins/screens/backToFun'
import { useLoaded, useLoadedFor } from '@/mixins/server/loaded'
import { useRecordActions } from '@/mixins/server/recordActions'
import { reloadAfterChange } from '@/mixins/server/recordChanges'
import { useScreen } from '@/shell/screen'
import { navigateTo } from '@/util/navigate'
import { showMessage } from '@/util/toasts'
import type { CrmLink, LinkKind } from './crmLinks'
import type { FriendBook, Relation } from './friendBooks'

/** What the record picker offers for each link. */
const offered: Record<LinkKind, { value: string; name: string }[]> = {
  clue: [
    { value: 'clue', name: '线索' },
    { value: 'cluePool', name: '线索池' },
  ],
  contacts: [{ value: 'contacts', name: '联系人' }],
  customer: [{ value: 'customer', name: '客户' }],
}

/**
 * Leads from the type of a picked record back to its link: 'cluePool' and 'clue' both give 'clue'.
 * A type that is offered nowhere gives undefined, which `determine` turns down.
 */
const linkKindOf = (modularType: string): LinkKind | undefined =>
  (Object.keys(offered) as LinkKind[]).find(kind => offered[kind].some(({ value }) => value === modularType))

const stands = { keeps: true } as const

/**
 * The record comes first, since its `friendsId` is what relations, events and groups are keyed by.
 * The chosen relation then keys the values. Changes go through `start`, which is given `reload` to
 * bring the parts up to date.
 */
export function useFriendDetail(book: FriendBook) {
  const { query } = useScreen()
  const { id = '', typeId = '' } = query

  const fields = useLoaded(book.fields, { once: true })
  // Only the type 'friend' says that the id is the friend's own; otherwise it is that of a
  // friendship.
  const record = useLoaded(() => book.find(id, typeId === 'friend'), { once: true })
  const friend = computed(() => record.data)
  const friendsId = () => friend.value?.friendsId

  const relations = useLoadedFor(friendsId, book.relations, stands)
  const chosenId = shallowRef('')
  // The first relation stands in while nothing is chosen, or when the chosen one is no longer in
  // the list. With no relations it is undefined.
  const relation = computed(() => {
    const { data = [] } = relations.value
    return data.find(relation => relation.id === chosenId.value) ?? data[0]
  })
  /** The colleague's account whose chats are offered. */
  const chat = shallowRef('')
  // An account that is still in the list stays. Otherwise that of the current relation takes over.
  // While no data is there, no relation is either, and the account is left as it was.
  watch(
    () => relations.value.data,
    (data = []) => {
      // read anew, they leave the choice to the user
      if (!data.some(({ accountId }) => accountId === chat.value))
        chat.value = relation.value?.accountId ?? chat.value
    },
  )
  // The key is undefined just when there is no relation, which is what the `!` in the request
  // rests on.
  const values = useLoadedFor(
    () => relation.value?.id,
    () => book.values(relation.value!),
    stands,
  )

  // Part of the key of `events`, as in 'follow 12', so that another kind counts as another
  // question.
  const journeyKind = ref('all')
  /** Those of another kind don't stand in for what was asked for. */
  const events = useLoadedFor(
    () => friendsId() && `${journeyKind.value} ${friendsId()}`,
    () => book.events(friendsId()!, journeyKind.value === 'all' ? '' : journeyKind.value),
    stands,
  )
  const groups = useLoadedFor(friendsId, book.groups, stands)

  /** What a change may have touched. */
  function reload(): void {
    // The values are not among them; `getFriend` loads those.
    for (const part of [record, relations.value, events.value, groups.value]) void part.load()
  }

  // the records that it is linked to may have been untied on screens of their own
  reloadAfterChange({ reload })

  const { start } = useRecordActions(reload, reload)

  const removeTag = ({ id }: Relation, tagId: string) =>
    start({ send: () => book.removeTag(id, tagId), done: '删除成功' })

  // 'Corp' gives `corpFriendsId` and 'Wx' gives `wxFriendsId`.
  const linkId = () => ({ [`${book.network.toLowerCase()}FriendsId`]: friendsId() })

  const untie = ({ kind, id }: CrmLink) =>
    start({
      // The name of the call is put together: 'clue' and 'Corp' make `clueUntieCorpFriends`. A
      // search for the full name does not lead here, nor to its counterpart in `determine`.
      send: () => systemApi[`${kind}Untie${book.network}Friends`]({ id, ...linkId() }),
      succeeded: book.isUntied,
      done: '解绑成功',
    })

  function pickRecord({ kind }: CrmLink): void {
    // what lies there was picked for something else
    pageNextDataRemove()
    // The choices travel to the picker as JSON text, with `value` repeated as `id`.
    const defaultCommon = JSON.stringify(offered[kind].map(module => ({ ...module, id: module.value })))
    navigateTo('/pages/businessCommon/index', { isRadio: true, defaultCommon })
  }

  /** Links the first of the picked records. */
  function determine([picked]: BusinessCommonPick[] = []): void {
    // An empty pick, or none, changes nothing.
    if (!picked?.id) return
    const kind = linkKindOf(picked.modularType)
    if (!kind) return showMessage('不支持关联该类型')
    const name = { [`${book.network.toLowerCase()}FriendsName`]: friend.value?.friends.name }
    void start({
      send: () =>
        systemApi[`${kind}Relevance${book.network}Friends`]({ id: picked.id, ...linkId(), ...name }),
      succeeded: bySuccess,
      done: '关联成功',
    })
  }

  return {
    book,
    typeId,
    fields,
    record,
    friend,
    relations,
    relation,
    // Keeps the id and not the row, so that after a reload the relation is found among the new
    // rows.
    choose: (relation: Relation) => (chosenId.value = relation.id),
    chat,
    values,
    journeyKind,
    events,
    groups,
    reload,
    removeTag,
    untie,
    pickRecord,
    exposed: {
      getFriend: () => values.value.load(),
      determine,
    } satisfies Exposed,
  }
}

export type FriendDetail = ReturnType<typeof useFriendDetail>
