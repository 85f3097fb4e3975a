import type { Asker } from '@/util/asker'
import { memberApi } from './member'
import { systemApi } from './system'

type SharedCalls = Pick<
  typeof systemApi,
  | 'companyScheduleDetail'
  | 'getFormSetFindNew'
  | 'getAddress'
  | 'getMapPlaceText'
  | 'aroundLocation'
  | 'getListDistrictTree'
  | 'getStreetListByDistrictcode'
  | 'getUserList'
  | 'getBranchList'
>

/** What forms, maps and pickers ask for staff and for members alike, through the client of whoever asks. */
export const apiFor = (asker: Asker): SharedCalls =>
  asker === 'staff'
    ? systemApi
    : { ...memberApi, companyScheduleDetail: memberApi.memberCompanyScheduleDetail }
