/** What is shown of a CRM record under review, by its kind. */
import { crmApi } from '@/api/crm'
import { systemApi } from '@/api/system'
import type { Envelope } from '@/common/reply'
import type { CustomerRecord } from '@/components/crm/customerRecord'
import { recipientBlock, type InvoiceRecipient } from '@/components/crm/invoices'
import type { Attachment } from '@/components/record/AttachmentRow.vue'
import type { CardLine } from '@/components/record/CardRow.vue'
import type { InfoBlock } from '@/components/record/InfoRows.vue'
import { contractText } from '@/config/businessTypes'
import { t } from '@/config/i18n'
import { invoicingProject, invoicingType } from '@/config/statuses'
import { lookup, type Code } from '@/config/vocabulary'
import { fieldsInOrder, recordFields, type DetailRecord } from '@/mixins/records/recordDetail'
import { storedValue, type DetailEntry } from '@/util/defineForm/detail'
import { kindOf } from '@/util/defineForm/fieldKinds'
import { priceText, type Amount } from '@/util/money'
import { orNothing } from '@/util/requests'
import { orDash, timeText } from '@/util/shownText'
import { formatTime_, type TimeInput } from '@/util/time'
import { kind, namesOf, type Named, type Shown, type ShownReview } from './crmReview'

type Contact = DetailRecord & { contactsDetailVoList?: DetailEntry[] | null }

/** A contact without a layout takes that of the one at this place among those that have any. */
function contactBlocks(contacts: Contact[] | null | undefined, place: 0 | -1): InfoBlock[] {
  const common = contacts?.flatMap(({ formStyleVo }) => formStyleVo ?? []).at(place)
  return (contacts ?? []).map((contact, index) => ({
    title: `联系人信息（${index + 1}）`,
    fields: recordFields('contacts', { ...contact, formStyleVo: contact.formStyleVo ?? common }, []),
  }))
}

type Customer = CustomerRecord & {
  customerDetailVoList?: DetailEntry[] | null
  /** The contacts who were entered with the customer. */
  contractsVoList?: Contact[] | null
}

const customer = kind<Customer>(systemApi.getReviewHistoryCustomerDetail, ({ data }) => ({
  id: data.id,
  title: storedValue(data.customerDetailVoList, 'name'),
  isCustomer: true,
  blocks: [
    {
      title: t('crm.essentialInformation'),
      fields: recordFields('customer', data, ['name', 'secondName']),
    },
    ...contactBlocks(data.contractsVoList, 0),
    {
      title: t('crm.systemInformation'),
      rows: [
        ['所属部门', orDash(namesOf(data.userVo?.branchList, ' | '))],
        ['负责人', orDash(data.userVo?.name)],
        ['创建人', orDash(data.creatorUserVo?.name)],
        ['创建时间', timeText(data.createTime)],
      ],
    },
  ],
}))

const contacts = kind<Contact>(systemApi.getReviewHistoryContactsDetail, ({ dataList }) => ({
  title: (dataList ?? []).map(contact => storedValue(contact.contactsDetailVoList, 'name')).join(' | '),
  blocks: contactBlocks(dataList, -1),
}))

interface Follow {
  createTime?: TimeInput
  creatorUser?: Named | null
  eventPartnerUser?: Named[] | null
  followVo?: {
    contactsName?: string
    /** Rich text. */
    content?: string
    uploadFileVoList?: Attachment[] | null
    followTypeId?: string
    modeTypeId?: string
    nextContactTime?: TimeInput
  } | null
}

/** Of follow-ups, and of the services that are expected after them. */
async function typeNames(): Promise<Map<string, string | undefined>> {
  const reply = await orNothing(crmApi.getFollowType<(Named & { id: string })[]>())
  return new Map(reply?.data.data?.map(({ id, name }) => [id, name]))
}

const follow = async (processInstanceId: string) => {
  const types = await typeNames()
  return kind<Follow>(systemApi.getReviewHistoryFollowDetail, ({ data }) => showFollow(data, types))(
    processInstanceId,
  )
}

function showFollow(data: Follow, types: Awaited<ReturnType<typeof typeNames>>): Shown {
  const { content, uploadFileVoList, followTypeId, modeTypeId, contactsName, nextContactTime } =
    data.followVo ?? {}
  const author = data.creatorUser?.name ?? ''
  return {
    title: `${author} 新增了 跟进记录`,
    // whoever writes one down changes nothing
    operationType: undefined,
    blocks: [
      {
        title: t('crm.essentialInformation'),
        rows: [[t('crm.followUpContent'), content, 'html']],
        files: uploadFileVoList ?? [],
      },
      {
        rows: [
          [t('crm.communicationType'), types.get(followTypeId ?? '')],
          ['预期服务方式', types.get(modeTypeId ?? '')],
          [t('crm.contacts'), contactsName],
          [t('crm.companion'), orDash(namesOf(data.eventPartnerUser, '、'))],
          [t('crm.nextContactTime'), timeText(nextContactTime)],
        ],
      },
      {
        title: t('crm.systemInformation'),
        rows: [
          [t('crm.creator'), author],
          [t('crm.createTime'), formatTime_(data.createTime, 'yyyy-MM-DD HH:mm', 'page')],
        ],
      },
    ],
  }
}

interface ContractParts {
  uploadFileList?: Attachment[] | null
  contractDetailVoList?: DetailEntry[] | null
  contractProductVoList?: { productVo?: { productDetailVoList?: unknown } | null }[] | null
}

type Contract = DetailRecord &
  ContractParts & {
    approvalId?: string
    approvalName?: string
  }

const productsOf = ({ contractProductVoList }: ContractParts): object[] =>
  (contractProductVoList ?? []).flatMap(({ productVo }) => (productVo?.productDetailVoList ? productVo : []))

const contract = kind<Contract>(systemApi.getReviewHistoryContractDetail, ({ data }) => {
  const title = storedValue(data.contractDetailVoList, 'name')
  const formStyleList = data.formStyleList?.slice(0, 1)
  return {
    id: data.id,
    title,
    lines: [
      ...(title ? [{ label: contractText, text: title, type: 'contract', id: data.id } as const] : []),
      ...approvalLine(data),
    ],
    blocks: [
      {
        title: t('crm.essentialInformation'),
        fields: recordFields('contract', { ...data, formStyleList }, []),
        files: data.uploadFileList ?? [],
      },
    ],
    products: productsOf(data),
  }
})

const approvalLine = ({ approvalId: id, approvalName: text }: Contract): CardLine[] =>
  id ? [{ label: '审批单', text, type: 'approval', id }] : []

type Approval = DetailRecord & {
  name?: string
  /** "contract": the contract comes with it. */
  flowType?: string
  /** Rich text. */
  content?: string
  approvalTemplateId?: string
  approvalTemplateName?: string
  approvalTemplateTypeId?: string
  uploadFileList?: Attachment[] | null
  assistUserUserList?: Named[] | null
  approvalContractVo?: ContractParts | null
}

const approval = kind<Approval>(systemApi.getReviewHistoryApprovalDetail, ({ data }) => {
  const ofContract = data.flowType === 'contract' ? data.approvalContractVo : undefined
  const values = (ofContract?.contractDetailVoList ?? []).filter(
    ({ defineFormVo }) => defineFormVo && !kindOf(defineFormVo).isBox,
  )
  return {
    id: data.id,
    formQuery: {
      templateId: data.approvalTemplateId,
      templateName: data.approvalTemplateName,
      typeId: data.approvalTemplateTypeId,
    },
    title: data.name ?? '',
    blocks: [
      {
        title: t('crm.essentialInformation'),
        people: { label: t('crm.relatedPerson'), list: data.assistUserUserList ?? [] },
        rows: [[t('crm.approvalContent'), data.content, 'html']],
        fields: recordFields('approval', data, []),
        files: data.uploadFileList ?? [],
      },
      ...(values.length
        ? [
            {
              title: contractText,
              fields: fieldsInOrder(data.id, values),
              files: ofContract?.uploadFileList ?? [],
            },
          ]
        : []),
    ],
    products: values.length ? productsOf(ofContract!) : undefined,
  }
})

interface Invoice {
  id: string
  money?: Amount
  makeTime?: TimeInput
  makeItem?: Code
  type?: Code
  /** Rich text. */
  remark?: string
  creatorUser?: Named | null
  createTime?: TimeInput
  uploadFileList?: Attachment[] | null
  contractId?: string
  contractName?: string
  invoice?: Partial<
    Record<
      'invoiceRise' | 'payTaxesNumber' | 'openingBank' | 'openingAccount' | 'openingAddress' | 'phone',
      string
    >
  > | null
  invoiceRecipients?: InvoiceRecipient | null
}

const make_invoice = kind<Invoice>(systemApi.getReviewHistoryInvoiceDetail, ({ data }) => {
  const { money, makeTime, makeItem, type, remark, invoice, invoiceRecipients } = data
  return {
    id: data.id,
    title: '开票记录审核',
    lines: data.contractId
      ? [{ label: contractText, text: data.contractName, type: 'contract', id: data.contractId }]
      : [],
    blocks: [
      {
        title: '开票记录',
        rows: [
          ['开票金额', priceText(money, '¥')],
          ['开票日期', timeText(makeTime, 'YYYY-MM-DD')],
          ['开票项目', orDash(lookup(invoicingProject, makeItem))],
          ['开票类型', orDash(lookup(invoicingType, type))],
          ['备注', remark, 'html'],
          ['创建人', data.creatorUser?.name],
          ['创建时间', formatTime_(data.createTime, 'yyyy-MM-DD HH:mm', 'page')],
        ],
        files: data.uploadFileList ?? [],
      },
      {
        title: '开票信息',
        rows: [
          ['抬头', orDash(invoice?.invoiceRise)],
          ['纳税识别号', orDash(invoice?.payTaxesNumber)],
          ['开户行', orDash(invoice?.openingBank)],
          ['账号', orDash(invoice?.openingAccount)],
          ['地址', orDash(invoice?.openingAddress)],
          ['电话', orDash(invoice?.phone)],
        ],
      },
      recipientBlock(invoiceRecipients),
    ],
  }
})

export const crmReviews: Partial<
  Record<string, (processInstanceId: string) => Promise<Envelope<ShownReview>>>
> = {
  customer,
  contacts,
  follow,
  contract,
  approval,
  make_invoice,
}
