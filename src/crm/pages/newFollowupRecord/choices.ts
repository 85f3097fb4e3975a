/** What a follow-up can name: how it came about, who was spoken to, and the stage that it belongs to. */
import { crmApi } from '@/api/crm'
import type { Envelope } from '@/common/reply'
import { bodyOf, loadable, type Loaded, type Reply } from '@/mixins/loaded'
import { storage } from '@/shell/storage'
import { JSONparse } from '@/util/data'

export interface Choice {
  id: string
  name: string
}

/** The list that a request answers, as choices. */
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

export const followTypes = () =>
  choicesOf(
    () => crmApi.getFollowType<FollowType[]>({ type: 'follow' }),
    types => types.filter(({ isEnable, type }) => isEnable === 1 && type === 'follow'),
  )

interface Contact {
  id: string
  name?: string
  contactsDetailVoList?: { systemField?: string; defineFormContent?: unknown }[]
}

function nameOf({ name, contactsDetailVoList = [] }: Contact): string {
  return (
    name ||
    String(contactsDetailVoList.find(({ systemField }) => systemField === 'name')?.defineFormContent ?? '')
  )
}

const named = (contacts: Contact[]): Choice[] =>
  contacts.map(contact => ({ id: contact.id, name: nameOf(contact) }))

export const contactsOfOpportunity = (opportunityId: string) =>
  choicesOf(() => crmApi.getContactsByOpportunity<Contact[]>({ opportunityId }), named)

export const contactsOfCustomer = (customerId: string) =>
  choicesOf(() => crmApi.contactsList<Contact[]>({ customerId }), named)

/** A stage of the flow that a record goes through, or a stage as such. */
interface Stage {
  id: string
  name?: string
  processId?: string
  processName?: string
  processBoostId?: string
}

/** The detail screen that was opened last lays its record's stages ready: they may be those of another one. */
function stagesAtHand({ processId, processBoostId }: Record<string, string>): Stage[] | undefined {
  const stages = JSONparse<Stage[]>(storage.get('processBoostList'))
  const isCurrent = (stage: Stage) =>
    (!processId || stage.processId === processId) &&
    (!processBoostId || stage.processBoostId === processBoostId)
  return Array.isArray(stages) && stages.some(isCurrent) ? stages : undefined
}

export const stagesOf = (dataType: string, current: Record<string, string>) =>
  choicesOf(
    async (): Promise<Reply<Stage[]>> => {
      const data = stagesAtHand(current)
      return data ? { code: 200, data } : crmApi.getOpportunityProcessFormList<Stage[]>({ type: dataType })
    },
    stages =>
      stages.map(({ id, name = '', processId = id, processName = name }) => ({
        id: processId,
        name: processName,
      })),
  )
