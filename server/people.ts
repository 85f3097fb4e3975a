/** Who can sign in. Everybody has this password, and gets this code by SMS. */
export const PASSWORD = 'Pellarin2026'
export const SMS_CODE = '202612'

export const samplePeople = {
  /** A sales manager with every right, who works for two companies and has to choose one. */
  manager: '13800000001',
  /** A salesperson who sees the own records only. */
  salesperson: '13800000002',
  /** Customer service: tickets, to-do and, of the CRM, the customers. */
  service: '13800000003',
  /** An office clerk: no tabs but the messages and the apps. */
  clerk: '13800000004',
  /** A newcomer to whom nobody has given a right yet. */
  newcomer: '13800000005',
  /** Is refused on every device (code 41). */
  strangeDevice: '13800000041',
  /** Works for three companies, one of which has expired (code 432 until one is chosen). */
  consultant: '13800000432',
  /** Is locked out for the first two minutes after each sign-in (code 530). */
  nightOwl: '13800000530',
}

/** Customers of 青屿自动化, who sign in to its portal (identity `qingyu`). */
export const sampleMembers = {
  /** Looks after the machines of a customer with a long history. */
  equipmentManager: '13900000001',
  /** Buys for a customer of 陈志远. */
  purchaser: '13900000002',
}
