/** A CRM record under review, whatever its kind: how it is asked for, and what its screen is told. */
import type { Envelope } from '@/common/reply'
import type { ReviewedRecord } from '@/components/flow/flowEdit'
import type { CardLine } from '@/components/record/CardRow.vue'
import type { InfoBlock } from '@/components/record/InfoRows.vue'
import { t } from '@/config/i18n'
import type { Code } from '@/config/vocabulary'
import type { Params } from '@/shell/address'

export interface Named {
  name?: string
}

/** What the server says of every record under review. */
interface CrmReview<Data> {
  /** What is to happen to the record. */
  operationType?: string
  status?: Code
  customerId?: string
  customerName?: string
  contractId?: string
  contractName?: string
  data: Data
  /** Several contacts go through one review. */
  dataList?: Data[] | null
}

export interface ShownReview extends ReviewedRecord {
  title: string
  operationType?: string
  status?: Code
  lines: CardLine[]
  blocks: InfoBlock[]
  /** What a contract sells. */
  products?: object[]
}

export type Shown = Omit<ShownReview, 'lines'> & {
  /** After the customer, who always has one. */
  lines?: CardLine[]
  /** Where it is the record itself. */
  isCustomer?: boolean
}

/** How a kind is asked for, and what its screen makes of the answer. */
export const kind =
  <Data>(
    request: <Review extends CrmReview<Data>>(query: Params) => Promise<Envelope<Review>>,
    show: (review: CrmReview<Data>) => Shown,
  ) =>
  async (processInstanceId: string): Promise<Envelope<ShownReview>> => {
    const { data: review, ...reply } = await request({ processInstanceId })
    if (!review?.data && !review?.dataList) return reply
    const { operationType, status, customerId, customerName } = review
    const { isCustomer, lines = [], ...shown } = show(review)
    const customer: CardLine = {
      label: t('crm.customer'),
      text: isCustomer ? shown.title : customerName,
      type: 'customer',
      id: isCustomer ? shown.id : customerId,
    }
    return { ...reply, data: { operationType, status, ...shown, lines: [customer, ...lines] } }
  }

export const namesOf = (list: Named[] | null | undefined, separator: string): string =>
  (list ?? []).map(({ name }) => name).join(separator)
