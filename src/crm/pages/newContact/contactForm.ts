/** A contact while it is created or edited: its fields, its customer, and whose contact it is. */
import { computed, shallowRef } from 'vue'
import { crmApi } from '@/api/crm'
import type { Envelope } from '@/common/reply'
import { useDefinedForm } from '@/mixins/definedForm'
import { useMapping } from '@/mixins/mapping'
import { useSubmit } from '@/mixins/submit'
import { toPc } from '@/mixins/toPc'
import { useScreen } from '@/shell/screen'
import { useRootStore } from '@/store/root'
import { useSetupStore } from '@/store/setup'
import type { FormStyleVo } from '@/util/defineForm/layout'
import type { DefineFormContentVo, DefineFormVo } from '@/util/defineForm/model'
import type { FormSetVo } from '@/util/defineForm/rules'
import { showMessage } from '@/util/notices'

interface Person {
  id: string
  name: string
  branchId?: string
}

interface ContactForm {
  contacts?: {
    customerId?: string
    customerName?: string
    userId?: string
    userName?: string
    contactsDetailVoList?: DefineFormContentVo[]
    formSetVo?: FormSetVo
  } | null
  defineFormList?: DefineFormVo[]
  formStyle?: FormStyleVo
}

/** Some callers send the name of nothing for a friend that they lack. */
const given = (value = '') => (value === 'undefined' ? '' : value)

export function useContactForm() {
  const { query } = useScreen()
  const id = query.id ?? ''
  const friendsId = given(query.friendsId)

  const setup = useSetupStore()
  const root = useRootStore()
  const form = useDefinedForm()
  const changeMapping = useMapping(form, 'contacts')
  const { submit } = useSubmit()

  const state = shallowRef<'loading' | 'ready' | 'failed'>('loading')
  const customer = shallowRef({ id: query.customerId ?? '', name: query.customerName ?? '' })
  const chosenOwner = shallowRef<Person>()
  const owner = computed<Person>(
    () => chosenOwner.value ?? { id: root.userInfo.id ?? '', name: root.userInfo.name ?? '' },
  )
  /** The owner is then the customer's, and not asked for. */
  const needsCustomer = computed(() => setup.crmConfigData.isContactsCustomer === 1)

  async function load(): Promise<void> {
    state.value = 'loading'
    try {
      const { data } = (await crmApi.addContactsList<ContactForm>({ contactsId: id })).data
      const { contacts, defineFormList, formStyle } = data ?? {}
      if (!defineFormList) throw new Error('The form did not come')
      if (contacts?.customerId)
        customer.value = { id: contacts.customerId, name: contacts.customerName ?? '' }
      if (contacts?.userId) chosenOwner.value = { id: contacts.userId, name: contacts.userName ?? '' }
      await form.fill(
        {
          defineFormList,
          formStyle,
          detailList: contacts?.contactsDetailVoList,
          formSetVo: contacts?.formSetVo,
        },
        id ? { noCleanUp: true } : { objectType: 'contacts' },
      )
      await takeFromCustomer()
      state.value = 'ready'
    } catch {
      state.value = 'failed'
    }
  }

  /** A new contact starts from what is known of its customer; without an answer it starts empty. */
  const takeFromCustomer = async () => {
    if (!id) await changeMapping('customer', customer.value.id).catch(() => undefined)
  }

  function changeCustomer(customerId: string, name: string, record: { userVo?: Person }): void {
    customer.value = { id: customerId, name }
    if (record.userVo) chosenOwner.value = record.userVo
    void takeFromCustomer()
  }

  function chooseUserPop(userId: string, name: string, branchId: string): void {
    chosenOwner.value = { id: userId, name, branchId }
  }

  async function send(): Promise<Envelope> {
    const contact = {
      customerId: customer.value.id,
      userId: owner.value.id,
      formStyleId: form.formStyleId.value,
      contactsDetailList: form.toSend(id ? { contactsId: id } : {}),
    }
    if (id) return (await crmApi.updateContacts({ ...contact, id, formSetId: form.settings.value?.id })).data
    if (!friendsId) return (await crmApi.addContacts([contact])).data
    const corpFriendsName = given(query.name) || '企微名称'
    return crmApi.relevanceCorpFriendsCreateContacts({
      ...contact,
      corpFriendsId: friendsId,
      corpFriendsName,
    })
  }

  function complaint(): string {
    if (needsCustomer.value && !customer.value.id) return '请选择所属客户'
    if (!needsCustomer.value && !owner.value.id) return '请选择所属负责人'
    return form.complaint()
  }

  async function submitForm(): Promise<void> {
    const message = complaint()
    if (message) return showMessage(message)
    await submit({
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

  void setup.getCrmConfig()
  void load()

  return {
    id,
    form,
    state,
    load,
    customer,
    /** The customer came with the screen. */
    isCustomerFixed: Boolean(query.customerId),
    changeCustomer,
    owner,
    needsCustomer,
    chooseUserPop,
    submitForm,
  }
}
