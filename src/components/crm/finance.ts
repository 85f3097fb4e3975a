/** Where money that hangs on another record is entered. */
export const financeForms = {
  collection: '/crm/pages/collection/editCollection',
  plan: '/crm/pages/collection/editPlan',
  invoice: '/crm/pages/newInvoice/newInvoice',
} as const

export type FinanceKind = keyof typeof financeForms
