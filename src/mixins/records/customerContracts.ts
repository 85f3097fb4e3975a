/** The contracts of the customer that a form is about. */
import { crmApi } from '@/api/crm'
import { contractText } from '@/config/businessTypes'
import type { Row } from '@/mixins/forms/fixedForm'
import { readRows, useLoadedFor } from '@/mixins/server/loaded'

export interface ContractRow extends Row {
  generateNum?: string
  /** In thousandths. */
  contractMoney?: number | string
}

type Listed = ContractRow & { contractName: string }

export const useCustomerContracts = (customerId: () => string | undefined) =>
  useLoadedFor(customerId, id =>
    readRows(
      crmApi.getCustomerContracts<Listed[]>({ customerId: id }),
      ({ id, contractName: name, generateNum, contractMoney }): ContractRow => ({
        id,
        name,
        generateNum,
        contractMoney,
      }),
    ),
  )

/** Stands below the field of a contract. */
export const contractNote = (contract?: ContractRow): string =>
  contract?.generateNum ? `${contractText}编号 ：${contract.generateNum}` : ''
