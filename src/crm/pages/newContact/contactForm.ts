/** A contact while it is created or edited: its customer, whose contact it is, and the company's own fields. */
import { computed, shallowReactive } from 'vue'
import { crmApi } from '@/api/crm'
import { records } from '@/config/records'
import { pickOf, useFixedForm, type Person, type PickedRecord } from '@/mixins/forms/fixedForm'
import { useMapping } from '@/mixins/forms/mapping'
import type { FormReply } from '@/mixins/forms/recordForm'
import { useRecordPage } from '@/mixins/forms/recordPage'
import { onUserKnown } from '@/mixins/people/onUserKnown'
import type { ListedRecord } from '@/mixins/records/businessRecords'
import { toPc } from '@/mixins/screens/toPc'
import { useScreen } from '@/shell/screen'
import { useSetupStore } from '@/store/setup'
import { orNothing } from '@/util/requests'

interface ContactReply extends FormReply {
  contacts?: { customerId?: string; customerName?: string; userId?: string; userName?: string } | null
}

/** Some callers send the name of nothing for a friend that they lack. */
const given = (value = '') => (value === 'undefined' ? '' : value)

export function useContactForm() {
  const { query } = useScreen()
  const id = query.id ?? ''
  const friendsId = given(query.friendsId)

  const setup = useSetupStore()

  const values = shallowReactive({
    customer: pickOf(query.customerId, query.customerName) as PickedRecord | undefined,
    owner: undefined as Person | undefined,
  })
  /** The owner is then the customer's, and not asked for. */
  const needsCustomer = computed(() => setup.crmConfigData.isContactsCustomer === 1)

  /** The owner is replaced by that of the new customer. */
  const losesOwner = ({ userId }: ListedRecord) => !needsCustomer.value && userId !== values.owner?.id

  const head = useFixedForm(values, [
    {
      key: 'customer',
      label: '所属客户',
      kind: 'record',
      required: needsCustomer,
      missing: '请选择所属客户',
      locked: Boolean(query.customerId),
      settings: { msg: id && '修改后，联系人的负责人将被替换为客户负责人', msgShow: losesOwner },
      changed(customer) {
        if (customer?.userVo) values.owner = customer.userVo as Person
        if (!id) mapping.refill('customer', customer?.id)
      },
    },
    {
      key: 'owner',
      label: '负责人',
      kind: 'person',
      hint: '请选择负责人',
      required: true,
      missing: '请选择所属负责人',
      locked: () => Boolean(values.customer),
      shown: () => !needsCustomer.value,
    },
  ])

  const page = useRecordPage<ContactReply>({
    name: 'contacts',
    label: records.contacts.name,
    id,
    head,
    request: () => crmApi.addContactsList({ contactsId: id }),
    prepare({ contacts }) {
      const { customerId, customerName, userId, userName } = contacts ?? {}
      values.customer = pickOf(customerId, customerName) ?? values.customer
      values.owner = pickOf(userId, userName) ?? values.owner
      if (!id) return mapping.fill('customer', values.customer?.id)
    },
    save(record) {
      const contact = { ...record, customerId: values.customer?.id ?? '', userId: values.owner?.id ?? '' }
      if (id) return crmApi.updateContacts(contact)
      if (!friendsId) return crmApi.addContacts([contact])
      const corpFriendsName = given(query.name) || '企微名称'
      return crmApi.relevanceCorpFriendsCreateContacts({
        ...contact,
        corpFriendsId: friendsId,
        corpFriendsName,
      })
    },
    refresh: [
      { key: 'reSetCurrentPage' },
      { key: 'getCustomerContacts' },
      { key: 'getDetails', val: id },
      { key: 'getEventList' },
    ],
    back: Number(query.backPage) || 1,
    next: query.isPc ? () => toPc('sidebar') : undefined,
  })
  /** A new contact starts from what is known of its customer. */
  const mapping = useMapping(page.form, 'contacts')

  onUserKnown(me => (values.owner ??= me))
  // without an answer the settings of the start stand
  void orNothing(setup.getCrmConfig())

  return page
}
