import type { BusinessCommonPick } from '@/mixins/records/businessCommon'

export interface DataShareItem {
  /** The colleague who gets access. */
  dataShareId: string
  /** "all": every record of that kind under the customer. */
  objectId: string
  objectType: string
}

interface ShareChoice {
  colleagues: string[]
  /** The record itself. */
  record: { id: string; type: string }
  /** Records under it that were picked one by one. */
  picks: (BusinessCommonPick & { dataId?: string })[]
  /** Kinds of record that are shared as a whole. */
  modules: string[]
}

/** What is picked one by one is not shared as a whole as well. */
export function shareRows({ colleagues, record, picks, modules }: ShareChoice): DataShareItem[] {
  const pickedTypes = new Set(picks.map(({ modularType }) => modularType))
  const objects = [
    ...picks.map(({ id, dataId, modularType }) => ({ objectId: dataId || id, objectType: modularType })),
    ...modules.filter(type => !pickedTypes.has(type)).map(objectType => ({ objectId: 'all', objectType })),
    { objectId: record.id, objectType: record.type },
  ]
  return objects.flatMap(object => colleagues.map(dataShareId => ({ dataShareId, ...object })))
}
