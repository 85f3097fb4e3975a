/** An agent or a partner while it is created or edited: above whom it stands, whose it is, and its own fields. */
import { shallowReactive } from 'vue'
import { crmApi } from '@/api/crm'
import { records } from '@/config/records'
import { pickOf, useFixedForm, type Person, type PickedRecord } from '@/mixins/forms/fixedForm'
import type { FormReply } from '@/mixins/forms/recordForm'
import { useRecordPage } from '@/mixins/forms/recordPage'
import { useScreen } from '@/shell/screen'
import { isRegistryName } from '@/util/defineForm/model'

interface Channel {
  parentId?: string
  parentName?: string
  userId?: string
  userName?: string
}

/**
 * The stored record comes under the name of its kind, which is how `prepare` can pick it out with
 * the same `name` that chose the calls.
 */
interface ChannelReply extends FormReply {
  agent?: Channel | null
  deputy?: Channel | null
}

/**
 * All that differs between the two kinds. The keys must match those of `records`, since the label
 * is looked up there by the same name. `refresh` names what is to be renewed after saving,
 * separately for creating and updating.
 */
const kinds = {
  agent: {
    needsOwner: true,
    request: crmApi.addAgentList<ChannelReply>,
    create: crmApi.addAgent,
    update: crmApi.updateAgent,
    refresh: { create: ['searchData'], update: ['searchData'] } as const,
  },
  deputy: {
    needsOwner: false,
    request: crmApi.addDeputyList<ChannelReply>,
    create: crmApi.addDeputy,
    update: crmApi.updateDeputy,
    refresh: { create: ['searchData', 'getDeputyList'], update: ['getDetails', 'getDeputyList'] } as const,
  },
}

/**
 * An id in the address means editing, none means creating; `mode` then selects both the call and
 * the refresh keys.
 */
export function useChannelForm(name: 'agent' | 'deputy') {
  const { needsOwner, request, refresh, ...calls } = kinds[name]
  const label = records[name].name
  const { id = '', parentId, parentName } = useScreen().query
  const mode = id ? 'update' : 'create'

  // The parent from the address is only a start: `prepare` overwrites it when a stored record
  // arrives.
  const values = shallowReactive({
    parent: pickOf(parentId, parentName) as PickedRecord | undefined,
    owner: undefined as Person | undefined,
  })
  const head = useFixedForm(values, [
    {
      key: 'parent',
      label: `上级${label}`,
      kind: 'record',
      settings: { dataType: name, removeSonId: id },
      // Choosing a parent also makes its user the owner, in place of anyone picked before. The
      // owner can still be changed afterwards.
      changed: parent => (values.owner = pickOf(parent?.userId as string, parent?.userName as string)),
    },
    { key: 'owner', label: '负责人', kind: 'person', hint: '请选择负责人', required: needsOwner },
  ])

  /** Where the name comes from; one that is as it was stored keeps its source. */
  function nameSource(): object {
    // `page` is declared further down. That works because this function runs only from `save`,
    // after setup; called earlier, it would throw.
    const entry = page.form.findBySystemField('name')
    const isNew = entry && isRegistryName(entry.filedData) && entry.defineFormContent !== entry.stored
    return isNew ? page.form.registry : {}
  }

  const page = useRecordPage<ChannelReply>({
    name,
    label,
    id,
    head,
    request: () => request({ [`${name}Id`]: id }),
    // For a new record nothing is stored, and the parent from the address has to stay.
    prepare({ [name]: stored }) {
      if (!stored) return
      values.parent = pickOf(stored.parentId, stored.parentName)
      values.owner = pickOf(stored.userId, stored.userName)
    },
    // Order matters: the name's source is spread after the record's own fields and wins over them.
    // A parent or owner that is not chosen is sent as empty text.
    save: record =>
      calls[mode]({
        ...record,
        ...nameSource(),
        parentId: values.parent?.id ?? '',
        userId: values.owner?.id ?? '',
      }),
    refresh: refresh[mode].map(key => ({ key })),
  })
  return page
}
