/** A contract while it is created or edited, also in the midst of its approval. Its amount follows its products. */
import { shallowReactive, shallowRef } from 'vue'
import { crmApi } from '@/api/crm'
import { bodyOf } from '@/common/reply'
import { useProductRows, type ProductLine } from '@/components/crm/products/productRows'
import { t } from '@/config/i18n'
import { records } from '@/config/records'
import { useFixedForm } from '@/mixins/forms/fixedForm'
import { useMapping } from '@/mixins/forms/mapping'
import type { FormReply } from '@/mixins/forms/recordForm'
import { useRecordPage } from '@/mixins/forms/recordPage'
import { storedFile, type StoredFile, type UploadFileRef } from '@/mixins/forms/uploads'
import type { ScreenCall } from '@/mixins/screens/backToFun'
import { useScreen } from '@/shell/screen'
import { multiplyNum } from '@/util/money'
import { redirectTo } from '@/util/navigate'
import { formatTime_ } from '@/util/time'
import { useContractOrigin, type StoredOrigin } from './components/contractOrigin'

/**
 * Extends the origin, so the same object can be handed to origin.takeOver as it is.
 */
interface StoredContract extends StoredOrigin {
  userId?: string
  signCustomerName?: string
  creditCode?: string
  customerContractType?: string
  uploadFileList?: StoredFile[] | null
  contractProductVoList?: ProductLine[] | null
}

/**
 * What prepare receives, whether the form was fetched directly or by way of a review.
 */
interface ContractReply extends FormReply {
  contract?: StoredContract | null
  /** Set where nothing may follow from the contract yet. */
  validatorStartUp?: unknown
}

/** Under review, the contract stands in the record of its review. */
type ReviewReply = ContractReply & { reviewHistory?: { data?: StoredContract } | null }

/**
 * Brings the reply of a review into the shape of the ordinary one, so that prepare needn't know
 * the difference. The contract from the review is set after the spread and replaces one that
 * stands in data itself; without data the envelope passes through.
 */
async function formUnderReview(processInstanceId: string) {
  const { data, ...envelope } = bodyOf(await crmApi.getReviewContractForm<ReviewReply>({ processInstanceId }))
  return { ...envelope, data: data && { ...data, contract: data.reviewHistory?.data } }
}

export function useContractForm() {
  const { id = '', taskId, procInsId, taskDefKey } = useScreen().query

  // The callbacks here and in the origin refer to page, mapping and moneyEntries, which are
  // declared further down. That works as long as none of them runs during setup; calling one
  // before those declarations would throw.
  const products = useProductRows({ recount: total => page.form.setFieldValue('money', total) })
  const origin = useContractOrigin({
    products,
    // Reads the first amount field; a form without one gives undefined.
    money: () => moneyEntries()[0]?.defineFormContent,
    setMoney: money => page.form.setFieldValue('money', money),
    expectMoney: work => page.form.expect(moneyEntries(), work),
    // An existing contract keeps its fields when the customer changes; a new one is filled again
    // from the new customer.
    customerChanged: () => id || mapping.refill('customer', origin.values.customer?.id),
  })
  // Makes a list of whatever the search returns: nothing becomes an empty list, one field a list
  // of one, and several stay as they are.
  const moneyEntries = () => [page.form.findBySystemField('money') ?? []].flat()
  // Kept apart from the origin's fields, because the attachments are returned as a group of their
  // own.
  const attached = shallowReactive({ files: [] as UploadFileRef[] })
  const attachments = useFixedForm(attached, [
    { key: 'files', label: t('common.attachment'), kind: 'upload' },
  ])

  /** What the form sends, but does not show. */
  let unseen = { userId: '', signCustomerName: '', creditCode: '', customerContractType: '' }
  /** Its payments can be planned as soon as it is saved. */
  const canPlan = shallowRef(false)

  // Spreads a stored contract over its holders: the unseen values, the origin, the files and the
  // products. The products are awaited, so prepare ends after they are in place; without a list
  // the rows stay untouched.
  async function takeOver(contract: StoredContract): Promise<void> {
    const { userId = '', signCustomerName = '', creditCode = '', customerContractType = '' } = contract
    unseen = { userId, signCustomerName, creditCode, customerContractType }
    origin.takeOver(contract)
    attached.files = (contract.uploadFileList ?? []).map(storedFile)
    if (contract.contractProductVoList) await products.take(contract.contractProductVoList)
  }

  // A review reloads its flow record, an edit nothing, a new contract the search. The review is
  // asked first, since it decides regardless of the id.
  const refresh = (): ScreenCall[] => {
    if (procInsId) return [{ key: 'getFlowRecord', val: { taskId, procInsId, taskDefKey } }]
    return id ? [] : [{ key: 'searchData' }]
  }

  const page = useRecordPage<ContractReply, string>({
    name: 'contract',
    label: records.contract.name,
    heading: t('crm.contractInformation'),
    id,
    head: origin.head,
    // The process decides before the id, here as in save, so a contract under review is loaded and
    // stored through the calls for reviews.
    request: () => (procInsId ? formUnderReview(procInsId) : crmApi.addContractList({ contractId: id })),
    // A stored contract ends the matter. Otherwise the customer's values are filled in first and
    // the opportunity's products and amount come after, so the mapping can't overwrite that
    // amount. The first call of takeOpportunity clears the rows, the second fetches the products.
    async prepare({ contract, validatorStartUp }) {
      canPlan.value = !id && !validatorStartUp
      if (contract) return takeOver(contract)
      const { customer, opportunity } = origin.values
      if (!id) await mapping.fill('customer', customer?.id)
      if (opportunity) await origin.takeOpportunity(opportunity)()
    },
    parts: [products],
    // Later spreads win: the unseen values over the record, and the origin over both.
    save(record) {
      const save = procInsId ? crmApi.reviewUpdateContract : id ? crmApi.updateContract : crmApi.addContract
      // Each line's total is worked out anew on sending: a unit price of 20 and a count of 3 give
      // 60, and a missing count gives 0.
      return save<string>({
        ...record,
        ...unseen,
        ...origin.toSend(),
        tallyType: '',
        // an edit never offers them, and unbinds nobody
        contactsIdList: [],
        chargeTime: formatTime_('', 'YYYY-MM-DD HH:mm:ss'),
        uploadFileId: attached.files.map(file => file.id),
        contractProductList: products
          .toSend()
          .map(line => ({ ...line, totalPrice: multiplyNum(line.unitPrice, line.count ?? 0) })),
        ...(procInsId && { processInstanceId: procInsId }),
      })
    },
    refresh: refresh(),
  })
  /** A new contract starts from what is known of its customer. */
  const mapping = useMapping(page.form, 'contract')

  /** Saves it, and goes on to plan its payments. */
  const saveAndPlan = () =>
    page.submitForm({
      refresh: [],
      isSilent: true,
      // The reply to saving carries the contract's id as its data, which the planning screen
      // needs; hence it opens after the save and not beside it.
      next: ({ data: contractId }) =>
        redirectTo('/crm/pages/collection/batchAdd', { contractId, contractType: 1 }),
    })

  return { page, products, attachments, canPlan, saveAndPlan }
}
