/** The sub-forms of a ticket, each in a tab of its own. */
import { watch, type Ref } from 'vue'
import { systemApi } from '@/api/system'
import { bySuccess } from '@/common/reply'
import { moduleGroup, type ModuleRecord } from '@/components/ticket/moduleGroups'
import { masterOf, type ModuleFormStyleVo } from '@/components/ticket/moduleMixins'
import type { TicketDetail } from '@/components/ticket/ticketDetail'
import type { RecordDetail } from '@/mixins/records/recordDetail'
import { loadable, onReturn, readRows, useLoaded } from '@/mixins/server/loaded'

type Ticket = Pick<RecordDetail<TicketDetail>, 'id' | 'record'>

/** The rows of a module are loaded whenever its tab is chosen, and anew when the user comes back to it. */
export function useModuleTabs(ticket: Ticket, chosen: Ref<string>) {
  // Loads the rows of one module and shapes them into a single group, leaving the rest of the
  // envelope as it came so that `bySuccess` can judge it.
  async function requestRows(style: ModuleFormStyleVo) {
    // Prefers the master field for this ticket's template and falls back to one found without
    // naming a template.
    const master = masterOf(style, ticket.record?.ticketTemplateId) ?? masterOf(style)
    const { data = [], ...envelope } = await systemApi.getTicketModuleList<ModuleRecord[]>({
      objectType: style.type,
      systemField: master?.systemField ?? '',
      ticketId: ticket.id,
    })
    // Rows without details get an empty list.
    const rows = data.map(({ detailVoList = [], ...row }) => ({ ...row, detailVoList }))
    return { ...envelope, data: [moduleGroup(style, rows)] }
  }

  // Each tab owns its `loadable`, so a late answer lands in the tab that asked. Building the tabs
  // again would discard the rows they keep.
  const tabs = useLoaded(
    () =>
      readRows(
        systemApi.getModuleFormStyleList<ModuleFormStyleVo[]>({ objectId: ticket.id, systemType: 'ticket' }),
        style => ({
          id: style.type,
          name: style.moduleName ?? '',
          groups: loadable(() => requestRows(style), { keeps: true, succeeded: bySuccess }),
        }),
      ),
    { once: true, succeeded: bySuccess },
  )

  // Does nothing while the tabs have not come or when the chosen tab is not a module's, such as
  // "ticketInfo".
  const loadRows = () => tabs.data?.find(({ id }) => id === chosen.value)?.groups.load()
  watch(chosen, loadRows)
  onReturn(loadRows)

  return tabs
}
