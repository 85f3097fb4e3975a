/** A clue while it is created or edited: where it waits or whose it is, its process and tags, and its own fields. */
import { shallowReactive } from 'vue'
import { crmApi } from '@/api/crm'
import { records } from '@/config/records'
import { processField } from '@/crm/pages/createCustomer/components/processField'
import { pickOf, useFixedForm, type Person, type PickedRecord, type Row } from '@/mixins/forms/fixedForm'
import type { FormReply } from '@/mixins/forms/recordForm'
import { useRecordPage } from '@/mixins/forms/recordPage'
import { onUserKnown } from '@/mixins/people/onUserKnown'
import { toPc } from '@/mixins/screens/toPc'
import { loadable } from '@/mixins/server/loaded'
import { useScreen } from '@/shell/screen'

/**
 * What the form takes over from a clue that exists already; `takeOver` spreads it over the visible
 * values and the unseen ones.
 */
interface StoredClue {
  entryMode?: string
  creditCode?: string
  userId?: string
  userName?: string
  processBoostId?: string
  processBoostName?: string
  poolId?: string
  /** Through whom it came. */
  channel?: 'agent' | 'deputy' | ''
  agentId?: string
  agentName?: string
  deputyId?: string
  deputyName?: string
  tagVoList?: { id: string }[] | null
}

export function useClueForm() {
  // `pageType` tells three entrances apart: an owned clue by default, `cluePool` for one in a
  // pool, and `toClue`, where the owner may be left out and the page is marked `unchecked`.
  const { id = '', pageType = 'clue', poolId, friendsId, name: friendsName, pc } = useScreen().query
  const isPool = pageType === 'cluePool'
  const waits = pageType === 'toClue'

  const values = shallowReactive({
    pool: pickOf(id ? '' : poolId) as Row | undefined,
    tagIdList: [] as string[],
    process: undefined as Row | undefined,
    agent: undefined as PickedRecord | undefined,
    deputy: undefined as PickedRecord | undefined,
    owner: undefined as Person | undefined,
  })
  /** What the form sends, but does not show. */
  const unseen = shallowReactive({ entryMode: 'tyc', creditCode: '', channel: '' })

  const pools = loadable(() => crmApi.getCluePoolSetAuthList<Row[]>())
  // Only the pool entrance shows the pool field, so elsewhere the request is spared.
  if (isPool) void pools.load()

  const head = useFixedForm(values, [
    {
      key: 'pool',
      label: '公海',
      kind: 'row',
      hint: '请选择公海',
      required: true,
      rows: pools,
      shown: () => isPool,
    },
    { key: 'tagIdList', label: '标签', kind: 'tags' },
    processField(values, { objectType: 'clue', id }),
    {
      key: 'agent',
      label: '代理商',
      kind: 'record',
      settings: { dataType: 'agent' },
      // The channel cannot be chosen here. It comes from a stored clue alone, so a new clue shows
      // neither agent nor partner, and an edited one shows at most one of them.
      shown: () => unseen.channel === 'agent',
    },
    {
      key: 'deputy',
      label: '合伙人',
      kind: 'record',
      settings: { dataType: 'deputy' },
      shown: () => unseen.channel === 'deputy',
    },
    {
      key: 'owner',
      label: '负责人',
      kind: 'person',
      hint: '请选择负责人',
      required: !waits,
      locked: Boolean(id),
      // A clue in a pool has no owner to name, so pool and owner are never shown together. With an
      // id the owner is visible but locked.
      shown: () => !isPool,
    },
  ])

  // The defaults apply to members that are absent; a `null` from the server would be taken over as
  // it is. Tags are reduced to their ids, since that is what the field holds and `save` sends.
  function takeOver(clue: StoredClue): void {
    const { entryMode = 'tyc', creditCode = '', channel = '' } = clue
    Object.assign(unseen, { entryMode, creditCode, channel })
    Object.assign(values, {
      pool: pickOf(clue.poolId),
      tagIdList: clue.tagVoList?.map(tag => tag.id) ?? [],
      process: pickOf(clue.processBoostId, clue.processBoostName),
      agent: pickOf(clue.agentId, clue.agentName),
      deputy: pickOf(clue.deputyId, clue.deputyName),
      owner: pickOf(clue.userId, clue.userName),
    })
  }

  // A new clue belongs to the current user unless told otherwise. The user may become known late,
  // so `??=` keeps an owner who was picked in the meantime. Stored clues and the other two
  // entrances are left alone.
  if (!id && pageType === 'clue') onUserKnown(me => (values.owner ??= me))

  // Decided by the entrance, not by whether a pool has been chosen: `toClue` is created with the
  // same call as an ordinary clue.
  const create = isPool ? crmApi.saveClueUnAllot : crmApi.addClue

  return useRecordPage<FormReply & { clue?: StoredClue | null }>({
    name: 'clue',
    label: records.clue.name,
    id,
    head,
    unchecked: waits,
    // Asked for a new clue as well, with an empty id, since the reply also brings the definition
    // of the form; `clue` is then missing and `prepare` does nothing.
    request: () => crmApi.addClueList({ clueId: id }),
    prepare: ({ clue }) => clue && takeOver(clue),
    // The unseen members and the fixed fields are spread after the record, so they win where names
    // coincide.
    save(record) {
      const clue = {
        ...record,
        ...unseen,
        poolId: values.pool?.id ?? '',
        tagIdList: values.tagIdList,
        processBoostId: values.process?.id,
        agentId: values.agent?.id ?? '',
        deputyId: values.deputy?.id ?? '',
        userId: values.owner?.id ?? '',
      }
      // Coming from a `friendsId`, the clue is sent together with that friend in a single request,
      // and neither `create` nor `updateClue` is called.
      if (friendsId) {
        // `||` rather than a default, so that an empty name is replaced as well as an absent one.
        const corpFriendsName = friendsName || '企微名称'
        return crmApi.clueRelevanceCorpFriendsCreateClue({
          ...clue,
          corpFriendsId: friendsId,
          corpFriendsName,
        })
      }
      // An id always means an update; `create` counts only without one.
      return (id ? crmApi.updateClue : create)(clue)
    },
    refresh: [id ? { key: 'getDetails', val: id } : { key: 'searchData', val: '' }],
    next: pc ? () => toPc(pc) : undefined,
  })
}
