/** A contact while it is created or edited: its fields, its customer, and whose contact it is. */
import { computed, shallowRef } from 'vue'
import { crmApi } from '@/api/crm'
import type { ListedRecord } from '@/mixins/businessRecords'
import { useMapping } from '@/mixins/mapping'
import { useRecordForm, type FormReply } from '@/mixins/recordForm'
import { useSubmit } from '@/mixins/submit'
import { toPc } from '@/mixins/toPc'
import { useScreen } from '@/shell/screen'
import { useRootStore } from '@/store/root'
import { useSetupStore } from '@/store/setup'
import { showMessage } from '@/util/toasts'

interface Person {
  id: string
  name: string
  branchId?: string
}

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
  const root = useRootStore()
  const { submit, isBusy } = useSubmit()

  const customer = shallowRef({ id: query.customerId ?? '', name: query.customerName ?? '' })
  const chosenOwner = shallowRef<Person>()
  const owner = computed<Person>(
    () => chosenOwner.value ?? { id: root.userInfo.id ?? '', name: root.userInfo.name ?? '' },
  )
  /** The owner is then the customer's, and not asked for. */
  const needsCustomer = computed(() => setup.crmConfigData.isContactsCustomer === 1)

  const { form, state, load } = useRecordForm<ContactReply>({
    name: 'contacts',
    id,
    request: () => crmApi.addContactsList({ contactsId: id }),
    prepare({ contacts }) {
      const { customerId, customerName = '', userId, userName = '' } = contacts ?? {}
      if (customerId) customer.value = { id: customerId, name: customerName }
      if (userId) chosenOwner.value = { id: userId, name: userName }
      return takeFromCustomer()
    },
  })
  const changeMapping = useMapping(form, 'contacts')

  /** A new contact starts from what is known of its customer; without an answer it starts empty. */
  async function takeFromCustomer(): Promise<void> {
    if (!id) await changeMapping('customer', customer.value.id).catch(() => undefined)
  }

  /** The owner is replaced by that of the new customer. */
  const losesOwner = ({ userId }: ListedRecord) => !needsCustomer.value && userId !== owner.value.id

  function changeCustomer(customerId: string, name: string, { userVo }: ListedRecord): void {
    customer.value = { id: customerId, name }
    if (userVo) chosenOwner.value = userVo as Person
    void takeFromCustomer()
  }

  function chooseUserPop(userId: string, name: string, branchId: string): void {
    chosenOwner.value = { id: userId, name, branchId }
  }

  function complaint(): string {
    if (needsCustomer.value && !customer.value.id) return '请选择所属客户'
    if (!needsCustomer.value && !owner.value.id) return '请选择所属负责人'
    return form.complaint()
  }

  function send() {
    const contact = {
      customerId: customer.value.id,
      userId: owner.value.id,
      formStyleId: form.formStyleId.value,
      contactsDetailList: form.toSend(id ? { contactsId: id } : {}),
    }
    if (id) return crmApi.updateContacts({ ...contact, id, formSetId: form.settings.value?.id })
    if (!friendsId) return crmApi.addContacts([contact])
    const corpFriendsName = given(query.name) || '企微名称'
    return crmApi.relevanceCorpFriendsCreateContacts({
      ...contact,
      corpFriendsId: friendsId,
      corpFriendsName,
    })
  }

  function submitForm(): void {
    const message = complaint()
    if (message) return showMessage(message)
    void submit({
      send,
      refresh: [
        { key: 'reSetCurrentPage' },
        { key: 'getCustomerContacts' },
        { key: 'getDetails', val: id },
        { key: 'getEventList' },
      ],
      back: Number(query.backPage) || 1,
      next: query.isPc ? () => toPc('sidebar') : undefined,
    })
  }

  // without an answer the settings of the start stand
  void setup.getCrmConfig().catch(() => undefined)

  return {
    id,
    form,
    state,
    load,
    customer,
    /** The customer came with the screen. */
    isCustomerFixed: Boolean(query.customerId),
    owner,
    needsCustomer,
    losesOwner,
    changeCustomer,
    chooseUserPop,
    submitForm,
    isBusy,
  }
}
