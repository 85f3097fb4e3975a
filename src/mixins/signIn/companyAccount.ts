/** The account that a person has in one company. */
export interface CompanyAccount {
  /** The person's user id in that company. */
  id: string
  companyId: string
  companyName: string
  /** 1 in force, 2 expired. */
  companyStatus: number
}

export const isExpired = ({ companyStatus }: CompanyAccount): boolean => Number(companyStatus) === 2

export const isInForce = ({ companyStatus }: CompanyAccount): boolean => Number(companyStatus) === 1
