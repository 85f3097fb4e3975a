/**
 * A clue while it turns into a customer with a contact and, if the user wants, an opportunity: all in one request.
 * Customer and contact may exist already.
 */
import { shallowReactive } from 'vue'
import { crmApi } from '@/api/crm'
import { useProductRows } from '@/components/crm/products/productRows'
import { contactsOf } from '@/crm/pages/createCustomer/components/customerContacts'
import { processField } from '@/crm/pages/createCustomer/components/processField'
import { useDefinedForm, type DefinedForm } from '@/mixins/forms/definedForm'
import { useFilled } from '@/mixins/forms/filled'
import { useFixedForm, type PickedRecord, type Row } from '@/mixins/forms/fixedForm'
import { useFlowAssignees } from '@/mixins/forms/flowAssignees'
import { fillMapped, getObjectMappingFormList, withWholeNumbers } from '@/mixins/forms/mapping'
import { useLoadedFor } from '@/mixins/server/loaded'
import { useSubmit } from '@/mixins/server/submit'
import { useScreen } from '@/shell/screen'
import { useSetupStore } from '@/store/setup'
import type { AssignNode } from '@/util/assignNodes'
import type { FormStyleVo } from '@/util/defineForm/layout'
import { sourceValues } from '@/util/defineForm/mapping'
import { isLookedUp, type DefineFormContentVo, type DefineFormVo } from '@/util/defineForm/model'
import { orNothing } from '@/util/requests'

/**
 * These names are keys throughout: of `forms` and `mappings`, of the `type` in the reply, and of
 * the `DetailList` members that are sent. Changing one means changing it in all these places.
 */
const targets = ['customer', 'contacts', 'opportunity'] as const

/**
 * Definitions and styles of the three records come in mixed lists, which the loading step sorts
 * out by `type`.
 */
interface ConversionReply {
  clue?: { clueDetailVoList?: DefineFormContentVo[] } | null
  /** Of all three records. */
  defineFormList?: DefineFormVo[]
  formStyleList?: (FormStyleVo & { type?: string })[]
  /** The steps of the new customer's approval whose handlers the user names. */
  flowTaskIn?: AssignNode[] | null
}

const CREATE = 'create'
const ASSOCIATE = 'associate'

/**
 * The two options are keyed by the very words that are sent as the type, so the chosen value needs
 * no translation. Spread into a field, this leaves room for `key`, `shown` and `chosen` beside it.
 */
const choice = (what: string) =>
  ({
    kind: 'radio',
    label: '类型',
    options: { [CREATE]: `新建${what}`, [ASSOCIATE]: `关联${what}` },
    attributes: { mode: 'tiled' },
  }) as const

/**
 * Holds the choices in `values`, one defined form for each record, and the fixed fields above
 * each. Loading fills all three forms; the choices then decide which parts are checked and what is
 * sent.
 */
export function useConversionForm() {
  const { id = '', processFlowId } = useScreen().query
  const setup = useSetupStore()

  // The start is a new customer with a new contact and no opportunity. Switching a part off only
  // leaves it out of checking and sending; its form is not cleared, so what was typed is there
  // again when it is switched back on.
  const values = shallowReactive({
    withCustomer: true,
    toCustomerType: CREATE,
    customer: undefined as PickedRecord | undefined,
    toContactsType: CREATE,
    contact: undefined as Row | undefined,
    withOpportunity: false,
    process: undefined as Row | undefined,
  })
  const forms = { customer: useDefinedForm(), contacts: useDefinedForm(), opportunity: useDefinedForm() }
  const assignees = useFlowAssignees()
  const products = useProductRows()

  // Contacts are listed for the chosen customer and follow it when it changes.
  const contacts = useLoadedFor(() => values.customer?.id, contactsOf({ isClueTo: 0 }))

  // Looks at the type alone. Whether a customer is wanted at all is in `withCustomer`, so callers
  // that care have to ask for both, as `parts` and `toSend` do.
  const isNewCustomer = () => values.toCustomerType === CREATE
  const isNewContact = () => values.toContactsType === CREATE

  // All three share one `values` object, so a choice made above the customer can show or hide
  // fields above the contact.
  const heads = {
    customer: useFixedForm(values, [
      {
        key: 'toCustomerType',
        ...choice('客户'),
        // a new customer knows none of the old contacts
        chosen(type) {
          // Needed because the contact's type is hidden for a new customer: left at "associate",
          // it would demand an old contact with no way to switch back.
          if (type === CREATE) values.toContactsType = CREATE
        },
      },
      {
        key: 'customer',
        label: '选择客户',
        kind: 'record',
        required: true,
        missing: '请选择客户',
        settings: { isClueTo: true },
        shown: () => !isNewCustomer(),
        // The contact belonged to the former customer.
        changed: () => (values.contact = undefined),
      },
    ]),
    contacts: useFixedForm(values, [
      { key: 'toContactsType', ...choice('联系人'), shown: () => !isNewCustomer() },
      {
        key: 'contact',
        label: '选择联系人',
        kind: 'row',
        hint: '请选择联系人',
        required: true,
        rows: contacts,
        settings: { title: '请选择联系人' },
        shown: () => !isNewContact(),
      },
    ]),
    opportunity: useFixedForm(values, [processField(values)]),
  }

  const { state, load } = useFilled(
    () => crmApi.getClueTransForm<ConversionReply>({ id }),
    async ({ clue, defineFormList = [], formStyleList = [], flowTaskIn }) => {
      const mappings = await getObjectMappingFormList('clue', targets.join())
      // Not awaited here: this is one promise, started once and awaited in each round of the loop,
      // so the conversion is not repeated for every target.
      const source = withWholeNumbers(sourceValues(clue?.clueDetailVoList), Object.values(mappings).flat(), {
        objectType: 'clue',
        objectId: id,
      })
      for (const target of targets) {
        // The form has to be filled with its definitions before the clue's values can be mapped
        // onto its fields. A target without a mapping gets an empty list and keeps its fields as
        // defined.
        const form = forms[target]
        form.fill({
          defineFormList: defineFormList.filter(({ type }) => type === target),
          formStyle: formStyleList.find(({ type }) => type === target),
        })
        fillMapped(form, mappings[target] ?? [], await source)
      }
      // a default stands where the clue has filled in what it hangs on
      await Promise.all(targets.map(target => forms[target].askSettings(target)))
      // the clue's own name needs no search before it is changed
      const { registry, fields } = forms.customer
      // One looked-up field is enough to count the name as coming from the registry; with none it
      // counts as entered by hand.
      Object.assign(registry, { isTyc: true, entryMode: fields.value.some(isLookedUp) ? 'tyc' : 'enter' })
      assignees.ask(flowTaskIn ?? [])
    },
  )
  // without an answer the settings of the start stand
  void orNothing(setup.getCrmConfig())

  // Shaped like a form with only a `complaint`, so that it can stand in the list of `parts`.
  // Loading sets `isTyc`, so this speaks up only after that mark has been withdrawn.
  const isRegistered = {
    complaint: () => (forms.customer.registry.isTyc ? '' : '请先搜索客户名称！'),
  }

  /** What of the screen is sent, in the order in which it complains. */
  function parts(): { complaint: () => string }[] {
    // An existing customer with an existing contact and no opportunity leaves just the two heads.
    // A new customer adds the name check, the approvers and the customer's form, in that order,
    // before the contact is looked at.
    const { withCustomer, withOpportunity } = values
    return [
      ...(withCustomer ? [heads.customer] : []),
      ...(withCustomer && isNewCustomer() ? [isRegistered, assignees, forms.customer] : []),
      heads.contacts,
      ...(isNewContact() ? [forms.contacts] : []),
      ...(withOpportunity ? [heads.opportunity, forms.opportunity, products] : []),
    ]
  }

  // The style id goes along even when the record is not wanted; only the list of details is
  // emptied then. For `customer` that list is called `customerDetailList`.
  const recordOf = (name: (typeof targets)[number], form: DefinedForm, isSent: boolean) => ({
    formStyleId: form.formStyleId.value,
    [`${name}DetailList`]: isSent ? form.toSend() : [],
  })

  // Parts switched off are still present, but marked: no customer gives a type of `null`, no
  // opportunity an empty type, and an existing contact an empty `contactsList`. Approvers are
  // included only when a customer is created.
  function toSend() {
    const { withCustomer, toCustomerType, toContactsType, withOpportunity } = values
    const createsCustomer = withCustomer && isNewCustomer()
    const { isTyc, businessMsg, entryMode, creditCode } = forms.customer.registry
    return {
      id,
      ...(processFlowId && { processFlowId }),
      toCustomerType: withCustomer ? toCustomerType : null,
      customerId: values.customer?.id ?? '',
      toContactsType,
      contactsId: values.contact?.id ?? '',
      toOpportunityType: withOpportunity ? CREATE : '',
      isTyc,
      businessMsg,
      customer: {
        ...recordOf('customer', forms.customer, createsCustomer),
        entryMode,
        creditCode,
        businessMsg,
        source: 'app',
        ...(createsCustomer && { flowTaskIn: assignees.toSend().flowTaskIn }),
        contactsList: isNewContact() ? [recordOf('contacts', forms.contacts, true)] : [],
      },
      opportunity: {
        ...recordOf('opportunity', forms.opportunity, withOpportunity),
        processBoostId: values.process?.id ?? '',
        opportunityProductList: products.toSend(),
      },
    }
  }

  const { submit, isBusy } = useSubmit()
  const submitForm = () =>
    submit({
      forms: parts(),
      // Passed as a function, so the body is put together only when `submit` calls for it and
      // holds the values of that moment.
      send: () => crmApi.clueTransCustomer(toSend()),
      refresh: [{ key: 'getDetails', val: id }],
    })

  return {
    values,
    heads,
    forms,
    assignees,
    products,
    isNewCustomer,
    isNewContact,
    state,
    load,
    submitForm,
    isBusy,
  }
}
