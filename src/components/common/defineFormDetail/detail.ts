import { inject, type InjectionKey } from 'vue'
import type { StoredFileRef } from '@/util/defineForm/detail'
import type { FormSetVo } from '@/util/defineForm/rules'

/** What every part of a record's display has at hand. */
export interface Detail {
  props: { detailId: string; dataType: string; formSetVo?: FormSetVo | null }
  showFile: (file: StoredFileRef) => void
  showUser: (id: string) => void
}

export const detailKey: InjectionKey<Detail> = Symbol('form detail')

export const useDetail = (): Detail => inject(detailKey)!
