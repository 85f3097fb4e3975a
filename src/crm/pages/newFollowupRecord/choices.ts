/** What a follow-up can name: how it came about, who was spoken to, and the stage that it belongs to. */
import { crmApi } from '@/api/crm'
import { bodyOf, type Envelope, type Reply } from '@/common/reply'
import { loadable, type Loaded } from '@/mixins/server/loaded'
import { storage } from '@/shell/storage'
import { JSONparse } from '@/util/data'

export interface Choice {
  id: string
  name: string
}

type Query = Partial<Record<string, string>>

function choicesOf<Row>(request: () => Promise<Reply<Row[]>>, read: (rows: Row[]) => Choice[]) {
  const choices: Loaded<Choice[]> = loadable(async (): Promise<Envelope<Choice[]>> => {
    const { data, ...envelope } = bodyOf(await request())
    return { ...envelope, data: read(data ?? []) }
  })
  void choices.load()
  return choices
}

interface FollowType extends Choice {
  isEnable: number
  type: string
}

const followTypes = () =>
  choicesOf(
    () => crmApi.getFollowType<FollowType[]>({ type: 'follow' }),
    types => types.filter(({ isEnable, type }) => isEnable === 1 && type === 'follow'),
  )

interface Contact {
  id: string
  name?: string
  contactsDetailVoList?: { systemField?: string; defineFormContent?: string }[]
}

function named({ id, name, contactsDetailVoList: values }: Contact): Choice {
  const ownName = values?.find(({ systemField }) => systemField === 'name')?.defineFormContent
  return { id, name: name || ownName || '' }
}

const contactsOf = ({ dataType, objectId, customerId = '' }: Query) =>
  choicesOf<Contact>(
    () =>
      dataType === 'opportunity'
        ? crmApi.getContactsByOpportunity({ opportunityId: objectId || customerId })
        : crmApi.contactsList({ customerId: customerId || objectId }),
    contacts => contacts.map(named),
  )

/** A step of the flow that a record goes through, or a stage as such. */
interface Stage {
  id: string
  name?: string
  processId?: string
  processName?: string
  processBoostId?: string
}

/** The detail screen that was opened last has laid its stages ready: they may be those of another record. */
function stagesAtHand({
  processId,
  processBoostId,
  dataId,
  objectId,
  customerId,
}: Query): Stage[] | undefined {
  const owner = storage.text('processBoostObject')
  if (owner && owner !== (dataId || objectId || customerId)) return undefined
  const stages = JSONparse<Stage[]>(storage.get('processBoostList'))
  const isCurrent = (stage: Stage) =>
    (!processId || stage.processId === processId) &&
    (!processBoostId || stage.processBoostId === processBoostId)
  return Array.isArray(stages) && stages.some(isCurrent) ? stages : undefined
}

const stagesOf = (query: Query) =>
  choicesOf<Stage>(
    async () => {
      const data = stagesAtHand(query)
      return data
        ? { code: 200, data }
        : crmApi.getOpportunityProcessFormList<Stage[]>({ type: query.dataType })
    },
    stages =>
      stages.map(({ id, name = '', processId, processName }) => ({
        id: processId ?? id,
        name: processName ?? name,
      })),
  )

const withContacts = ['customer', 'opportunity', 'contract']

/** What the screen offers depends on the record that it was opened from. */
export function followChoices(query: Query) {
  const { dataType = '', processId, processBoostId } = query
  const hasStages = dataType === 'opportunity' || (dataType === 'clue' && processId && processBoostId)
  return {
    types: followTypes(),
    contacts: withContacts.includes(dataType) ? contactsOf(query) : undefined,
    stages: hasStages ? stagesOf(query) : undefined,
  }
}
