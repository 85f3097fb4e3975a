/** Somebody else who is after the same deal. */
export interface RivalRecord {
  id: string
  name: string
  advantage?: string
  disadvantage?: string
  strategy?: string
  createTime?: string
}
