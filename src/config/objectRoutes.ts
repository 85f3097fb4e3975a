/** The detail screen of each kind of record, for links from wherever the record is named. */
export const objectRoutes: Partial<Record<string, string>> = {
  clue: '/crm/pages/customerDetail/clueDetail',
  customer: '/crm/pages/customerDetail/customerDetail',
  contacts: '/crm/pages/contactsDetail/contactsDetail',
  opportunity: '/crm/pages/customerDetail/opportunityDetail',
  agent: '/crm/pages/customerDetail/agentDetail',
  deputy: '/crm/pages/customerDetail/deputyDetail',
  quotation: '/crm/pages/customerDetail/quotationDetail',
  quotation_particular: '/crm/pages/customerDetail/quotationParticularDetail',
  contract: '/crm/pages/contractDetail/contractDetail',
  follow: '/crm/pages/followUpRecordDetails/followUpRecordDetails',
  ticket: '/tallwick/pages/ticketDetail/ticketDetail',
}
