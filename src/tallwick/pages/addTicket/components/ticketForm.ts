/**
 * A ticket while it is written: what its template switches on, the template's own fields and sub-forms, and who
 * is to handle the next steps. The address tells what becomes of it.
 */
import { computed, shallowReactive, shallowRef } from 'vue'
import { ticketApi } from '@/api/ticket'
import CustomerField from '@/components/crm/CustomerField.vue'
import ProductsWidget, { type ProductRow } from '@/components/ticket/ProductsWidget.vue'
import type { TicketLinks } from '@/components/ticket/ticketDetail'
import { deadlineField, linkedTicketField } from '@/components/ticket/headFields'
import { contractText } from '@/config/businessTypes'
import { t } from '@/config/i18n'
import { useCustomerContracts } from '@/mixins/records/customerContracts'
import { useDefinedForm } from '@/mixins/forms/definedForm'
import { needed, useFilled } from '@/mixins/forms/filled'
import { pickOf, useFixedForm, type Person, type PickedRecord, type Row } from '@/mixins/forms/fixedForm'
import { useFlowAssignees } from '@/mixins/forms/flowAssignees'
import { useModuleRows, type ModuleFormReply } from '@/components/ticket/moduleMixins'
import { useOpportunityState } from '@/mixins/records/opportunityState'
import { useSubmit } from '@/mixins/server/submit'
import { storedFile, type StoredFile, type UploadFileRef } from '@/mixins/forms/uploads'
import { useScreen } from '@/shell/screen'
import type { AssignNode } from '@/util/assignNodes'
import type { FormStyleVo } from '@/util/defineForm/layout'
import { attributesOf, isOn, type DefineFormContentVo, type DefineFormVo } from '@/util/defineForm/model'
import type { FormSetVo } from '@/util/defineForm/rules'
import type { TimeInput } from '@/util/time'

/**
 * The reply gives each as a number. `offers` takes any but 0 as on, while the deadline field asks
 * for exactly 1.
 */
type Switch =
  | 'isCooperate'
  | 'isCustomer'
  | 'isContract'
  | 'isOpportunity'
  | 'isAssociate'
  | 'isProduct'
  | 'isDeadlines'
  /** Of the shorter form. */
  | 'isProcessor'

/** Members that the form has no control for: they go back as they came. */
interface Carried {
  title?: string
  content?: string
  branchId?: string
  processorId?: string
  projectId?: string
  entryMode?: string
}

export interface StoredTicket extends Carried, TicketLinks {
  id?: string
  priority?: number | null
  ticketTemplateTypeId?: string
  processorUser?: Person | null
  deadlinesTime?: TimeInput
  assistUserList?: Person[] | null
  uploadFileVoList?: StoredFile[] | null
  /**
   * The product's name comes as `productName`; `takeOver` turns it into the `name` that the rows
   * of the widget use.
   */
  productVoList?: (Omit<ProductRow, 'name'> & { productName?: string })[] | null
  flowTaskIn?: Record<string, unknown> | null
  ticketDetailVoList?: (DefineFormContentVo & { defineFormVo?: DefineFormVo })[] | null
  formSetVo?: FormSetVo | null
}

export interface TicketFormReply extends ModuleFormReply {
  ticketTemplate?: {
    defineFormList?: DefineFormVo[]
    formStyleVo?: FormStyleVo | null
    ticketTemplateComponent?: Partial<Record<Switch, number>> | null
  }
  ticket?: StoredTicket | null
  flowTaskIn?: AssignNode[] | null
}

/**
 * `load` asks for the form and hands the reply to `fill`, which spreads it over the fixed fields
 * (`head`), the template's fields (`form`), the sub-forms (`modules`) and the handlers
 * (`assignees`). `submitForm` gathers the same four again through `toSend`. What the address says
 * is read once, here, and decides in `load` and in `endpoint` which call is made.
 */
export function useTicketForm() {
  const { query } = useScreen()
  // A parameter missing from the address becomes an empty text, so the conditions below can simply
  // test for truth.
  const { id = '', autoId = '', templateId = '', typeId = '', operationType = '' } = query
  const { taskId = '', procInsId = '', taskDefKey = '' } = query
  const isClone = Boolean(query.isClone)
  const isRestart = operationType === 'restart'
  /** What belongs to the ticket itself is settled when it sets out. */
  const isAssemblyEdit = !id || isRestart

  // Only the replacing of a member is noticed, not a change inside one: lists such as `products`
  // have to be assigned anew. A customer named in the address is picked from the start.
  const values = shallowReactive({
    helpers: [] as Person[],
    customer: pickOf(query.customerId, query.customerName) as PickedRecord | undefined,
    contract: undefined as Row | undefined,
    opportunity: undefined as Row | undefined,
    linked: undefined as Row | undefined,
    products: [] as ProductRow[],
    deadline: '',
  })
  // Empty until the reply has come, so until then none of the fields that depend on a switch is
  // shown.
  const switches = shallowRef<Partial<Record<Switch, number>>>({})
  const files = shallowRef<UploadFileRef[]>([])
  // Not reactive, as nothing on the screen shows it: `takeOver` fills it and `toSend` reads it.
  let carried: Carried & { id?: string; priority?: number | null } = { title: '' }
  let storedHandlers: Record<string, unknown> = {}

  const contracts = useCustomerContracts(() => values.customer?.id)
  const opportunities = useOpportunityState(() => values.customer?.id)

  // Makes a `shown` test that needs every named switch. With `isCustomer` 1 and `isContract` 0 the
  // customer is shown and the contract is not. For a ticket that has an `id` and is not being
  // restarted the answer is no, whatever the switches say. They are read at each call, so the
  // fields follow a later `fill`.
  const offers =
    (...names: Switch[]) =>
    () =>
      isAssemblyEdit && names.every(name => switches.value[name])

  const head = useFixedForm(values, [
    {
      key: 'helpers',
      label: '协作人',
      kind: 'people',
      hint: '请选择协作人',
      settings: { isAll: true },
      shown: offers('isCooperate'),
    },
    {
      key: 'customer',
      label: t('crm.belongCustomer'),
      kind: 'record',
      widget: CustomerField,
      settings: { title: '关联客户', right: 'crm' },
      shown: offers('isCustomer'),
      // Contract and opportunity are chosen from those of the customer. Left standing, the former
      // customer's would be sent along with the new one.
      changed() {
        values.contract = undefined
        values.opportunity = undefined
      },
    },
    {
      key: 'contract',
      label: `关联${contractText}`,
      kind: 'row',
      hint: `请选择${contractText}`,
      rows: contracts,
      settings: { title: `选择${contractText}` },
      shown: offers('isCustomer', 'isContract'),
    },
    {
      key: 'opportunity',
      label: '关联商机',
      kind: 'row',
      hint: '请选择商机',
      rows: opportunities,
      settings: { title: '选择商机' },
      shown: offers('isCustomer', 'isOpportunity'),
    },
    linkedTicketField(ticketApi.allTicketList, offers('isAssociate'), { ownId: id, needsWord: true }),
    { key: 'products', label: '关联产品', kind: 'rows', widget: ProductsWidget, shown: offers('isProduct') },
    deadlineField(() => isAssemblyEdit && switches.value.isDeadlines === 1),
  ])

  const form = useDefinedForm()
  const modules = useModuleRows()
  const assignees = useFlowAssignees()

  // Copies a stored or drafted ticket into the form's state. `fill` calls it only if the reply has
  // a ticket; otherwise the starting values stay, with the customer from the address.
  function takeOver(ticket: StoredTicket): void {
    const { title, content, branchId, processorId, projectId, entryMode, priority } = ticket
    carried = { title, content, branchId, processorId, projectId, entryMode, priority, id: ticket.id }
    // Only a clone takes the handlers over as a base of what is sent; otherwise `toSend` has just
    // what `assignees` gives.
    storedHandlers = (isClone && ticket.flowTaskIn) || {}
    files.value = (ticket.uploadFileVoList ?? []).map(storedFile)
    // Assigned through the reactive object, so the fields follow. If the ticket yields no
    // customer, the one from the address is kept.
    Object.assign(values, {
      helpers: ticket.assistUserList ?? [],
      customer: pickOf(ticket.customerId, ticket.customerName) ?? values.customer,
      contract: pickOf(ticket.contractId, ticket.contractName),
      opportunity: pickOf(ticket.opportunityId, ticket.opportunityName),
      linked: pickOf(
        ticket.associateTicketId,
        `${ticket.associateTicketName ?? ''}${ticket.associateTicketNum ?? ''}`,
      ),
      products: (ticket.productVoList ?? []).map(({ id, productName: name, typeId, typeName }) => ({
        id,
        name,
        typeId,
        typeName,
      })),
    })
  }

  async function fill(data: TicketFormReply): Promise<void> {
    const { ticket } = data
    const ticketTemplate = needed(data.ticketTemplate)
    if (ticket) takeOver(ticket)
    switches.value = ticketTemplate.ticketTemplateComponent ?? {}

    // Only a ticket with an `id` counts as having stored fields; otherwise the template's list is
    // used. The template also steps in when `ticketDetailVoList` is null, but not when it is an
    // empty list.
    const stored = ticket?.id ? ticket.ticketDetailVoList : undefined
    const fields =
      stored?.flatMap(({ defineFormVo }) => defineFormVo ?? []) ?? ticketTemplate.defineFormList ?? []
    // while it is worked on all of a ticket can be filled in, else what it starts with
    const isOffered = (field: DefineFormVo) => Boolean(id && procInsId) || isOn(attributesOf(field).isCreate)
    // Stored values of a clone are handed over without their ids, which belong to the rows of the
    // ticket it was copied from. The list of values is not narrowed by `isOffered`; only the
    // definitions are.
    form.fill(
      {
        defineFormList: fields.filter(isOffered),
        formStyle: ticketTemplate.formStyleVo,
        detailList: stored?.map(item => (isClone ? { ...item, id: undefined } : item)),
        formSetVo: ticket?.formSetVo,
      },
      { noCleanUp: true },
    )
    // With an `id` the settings are those in `formSetVo`, handed over just above. Without one they
    // are asked for by template, and the sub-forms and handlers wait for that.
    if (!id) await form.askSettings('ticket', templateId)
    // In a step the styles come from the first row of each module: two rows of one module and none
    // of another give a single style. Outside a step the reply's own styles are passed on as they
    // are.
    modules.getModuleFormStyleVo(procInsId ? stylesOfRows(data) : data, templateId, {
      isClone,
      isStep: Boolean(procInsId),
    })
    assignees.ask(data.flowTaskIn ?? [], ticket?.flowTaskIn ?? {})
  }

  const { state, load } = useFilled(() => {
    // A draft's id goes before that of a ticket, and `taskId` is left out altogether when there is
    // none.
    const asked = { ticketTemplateId: templateId, ticketId: autoId || id, ...(taskId && { taskId }) }
    if (autoId) return ticketApi.getAutoTicket<TicketFormReply>(asked)
    if (operationType === 'updateAll') return ticketApi.getAllFieldForm<TicketFormReply>(asked)
    return ticketApi.addTicket<TicketFormReply>(asked)
  }, fill)

  // Builds the body for whichever call `endpoint` picks. The `id` is the draft's if there is one,
  // empty for a clone so that the source is not named, and else that of the loaded ticket. A
  // priority that is missing, null or 0 goes out as "1", and 3 as "3". An empty deadline is left
  // out rather than sent empty.
  function toSend() {
    const { helpers, customer, contract, opportunity, linked, products, deadline } = values
    // `carried` has to be spread first: the members after it, `id` and `priority` among them,
    // replace its raw ones. In the same way newly chosen handlers replace those a clone brought
    // along.
    return {
      ...carried,
      id: autoId || (isClone ? '' : (carried.id ?? '')),
      ticketTemplateId: templateId,
      ticketTemplateTypeId: typeId,
      priority: String(carried.priority || 1),
      customerId: customer?.id ?? '',
      contractId: contract?.id ?? '',
      opportunityId: opportunity?.id ?? '',
      associateTicketId: linked?.id ?? '',
      productId: products.map(product => product.id),
      assistUserId: helpers.map(helper => helper.id),
      uploadFileId: files.value.map(file => file.id),
      flowTaskIn: { ...storedHandlers, ...assignees.toSend().flowTaskIn },
      ...(deadline && { deadlinesTime: deadline }),
      ticketDetailList: form.toSend(),
      ...(modules.styles.value.length && modules.toSend()),
      ...(procInsId && { processInstanceId: procInsId, taskId }),
    }
  }

  /** "subAuto" makes a ticket of what was drafted from a chat. */
  function endpoint(kind?: 'subAuto') {
    // The order decides, as several conditions can hold at once: a restarted ticket may still bear
    // a `procInsId` and would go out as a step of its flow if that were tested first. Unlike in
    // loading, a draft comes after these.
    if (isRestart) return ticketApi.putAddTicket
    if (operationType === 'updateAll') return ticketApi.upAllFieldForm
    if (procInsId) return ticketApi.reviewUpdateTicket
    // The one place where `kind` matters; on the other ways it changes nothing.
    if (autoId) return kind ? ticketApi.updateGeneratedTicket : ticketApi.editAutoTicket
    // A clone bears the `id` of its source in the address, so `id` alone would overwrite the
    // source instead of making a new ticket.
    return id && !isClone ? ticketApi.putAddTicket : ticketApi.newAddTicket
  }

  const { submit, isBusy } = useSubmit()

  const submitForm = (kind?: 'subAuto'): Promise<void> =>
    submit({
      forms: [assignees, head, form, modules],
      // Call and body are worked out only when `submit` runs this, so they hold what has been
      // entered by then.
      send: () => endpoint(kind)(toSend()),
      refresh: taskDefKey
        ? [{ key: 'getFlowRecord', val: { taskId, procInsId, taskDefKey } }, { key: 'searchData' }]
        : [{ key: 'searchData' }],
    })

  return {
    title: query.templateName ?? '',
    isAutomatic: Boolean(autoId),
    state,
    load,
    head,
    form,
    modules,
    assignees,
    files: computed(() => files.value),
    // Sets a new array, because a shallow ref does not notice a removal within the old one. An
    // index outside the list removes nothing.
    removeAttach: (index: number) => (files.value = files.value.filter((_, place) => place !== index)),
    submitForm,
    isBusy,
  }
}

/** In a step of its flow a ticket has the modules of which it has rows. */
const stylesOfRows = (data: TicketFormReply): TicketFormReply =>
  data.moduleList
    ? { ...data, moduleFormStyleVo: data.moduleList.flatMap(rows => rows[0]?.formStyleVo ?? []) }
    : data
