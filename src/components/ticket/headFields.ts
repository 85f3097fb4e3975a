/** What the desk's form and the portal's ask for alike above the fields of a ticket's template. */
import type { ListQuery } from '@/common/reply'
import { t } from '@/config/i18n'
import LinkedTicketWidget from './LinkedTicketWidget.vue'

/** `ownId`: a ticket is not linked with itself. */
export const linkedTicketField = (
  request: (query: ListQuery) => Promise<unknown>,
  shown: () => boolean,
  settings: { ownId?: string; needsWord?: boolean } = {},
) =>
  ({
    key: 'linked',
    label: '关联工单',
    kind: 'row',
    widget: LinkedTicketWidget,
    settings: {
      ...settings,
      request: (asked: object) =>
        request({ ...asked, permission: { dataPermission: 'all', dataPermissions: '' } }),
    },
    shown,
  }) as const

/** Tickets know no earlier dates. */
export const FIRST_YEAR = 2021

export const deadlineField = (shown: () => boolean) =>
  ({
    key: 'deadline',
    label: t('ticket.deadlines'),
    kind: 'date',
    hint: t('ticket.deadlines'),
    attributes: { dateFormat: 'Y-m-d H:i:s', firstYear: FIRST_YEAR },
    shown,
  }) as const
