/** An opportunity while it is created or edited: whose it is, its process, its products, and its own fields. */
import { shallowReactive } from 'vue'
import { crmApi } from '@/api/crm'
import { useProductRows, type ProductLine } from '@/components/crm/products/productRows'
import { records } from '@/config/records'
import { contactsOf } from '@/crm/pages/createCustomer/components/customerContacts'
import { processField } from '@/crm/pages/createCustomer/components/processField'
import { pickOf, useFixedForm, type PickedRecord, type Row } from '@/mixins/forms/fixedForm'
import { useMapping } from '@/mixins/forms/mapping'
import type { FormReply } from '@/mixins/forms/recordForm'
import { useRecordPage } from '@/mixins/forms/recordPage'
import { useLoadedFor } from '@/mixins/server/loaded'
import { useScreen } from '@/shell/screen'

interface OpportunityReply extends FormReply {
  opportunity?: {
    customerId?: string
    customerName?: string
    processBoostId?: string
    processBoostName?: string
    crmOpportunityProductVoList?: ProductLine[] | null
  } | null
}

/**
 * Sets up the page from the address: a customer or contact named there starts out chosen and
 * locked. The head fields and the products keep their own state, and `save` joins both with the
 * record's own fields. An empty `id` means a new opportunity throughout.
 */
export function useOpportunityForm() {
  const { id = '', customerId, customerName, contactsId, contactsName } = useScreen().query

  const contact = pickOf(contactsId, contactsName)
  const values = shallowReactive({
    customer: pickOf(customerId, customerName) as PickedRecord | undefined,
    contacts: (contact ? [contact] : []) as Row[],
    process: undefined as Row | undefined,
  })
  const products = useProductRows()

  // Depends on the chosen customer, so the offered contacts follow a change of it. An edit gives
  // no customer here, since its contacts field is not shown.
  const contacts = useLoadedFor(() => (id ? undefined : values.customer?.id), contactsOf())

  const head = useFixedForm(values, [
    {
      key: 'customer',
      label: '所属客户',
      kind: 'record',
      required: true,
      missing: '请选择客户',
      locked: Boolean(customerId || id),
      // Contacts chosen so far belong to the former customer and must go before the new one's
      // values are filled in. `mapping` is declared further down, which works because this runs
      // after the setup is through.
      changed(customer) {
        values.contacts = []
        mapping.refill('customer', customer?.id)
      },
    },
    {
      key: 'contacts',
      label: '联系人',
      kind: 'rows',
      hint: '选择联系人',
      rows: contacts,
      locked: Boolean(contactsId),
      shown: () => !id,
    },
    processField(values, { objectType: 'opportunity', id }),
  ])

  const page = useRecordPage<OpportunityReply>({
    name: 'opportunity',
    label: records.opportunity.name,
    heading: '商机信息',
    id,
    head,
    request: () => crmApi.addOpportunityList({ opportunityId: id }),
    // Without a stored opportunity the fields are filled from the customer in the address. With
    // one, its customer and process go into the head, and setting the process is what makes that
    // field show in an edit. The products are awaited so that the form is not ready before its
    // rows are.
    async prepare({ opportunity }) {
      if (!opportunity) return mapping.fill('customer', customerId)
      values.customer = pickOf(opportunity.customerId, opportunity.customerName)
      values.process = pickOf(opportunity.processBoostId, opportunity.processBoostName)
      await products.take(opportunity.crmOpportunityProductVoList ?? [])
    },
    parts: [products],
    // The record's own fields come first, so the members named here win over any of the same name.
    // A missing process is sent as an empty string.
    save: record =>
      (id ? crmApi.updateOpportunity : crmApi.addOpportunity)({
        ...record,
        customerId: values.customer?.id,
        processBoostId: values.process?.id ?? '',
        // an edit never offers them, and unbinds nobody
        contactsIdList: id ? [] : values.contacts.map(row => row.id),
        opportunityProductList: products.toSend(),
      }),
    refresh: id ? [{ key: 'getDetails', val: id }] : [{ key: 'getDataList' }, { key: 'getConfig' }],
    members: id ? {} : { currentPage: 1 },
  })
  /** A new opportunity starts from what is known of its customer. */
  const mapping = useMapping(page.form, 'opportunity')

  return { page, products }
}
