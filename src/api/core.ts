/**
 * The calls on which the app itself stands. They are members of the endpoint sets too, and have a module of
 * their own so that the first screens do not load hundreds of others.
 */
import type { DefineFormVo } from '@/util/defineForm/model'
import { get, getInst, list } from './factories'
import type {
  AdminSetting,
  Branch,
  CommonModule,
  CorpSignature,
  CrmConfig,
  MapAddress,
  MapKeyData,
  MyConfig,
  RegionNode,
  ScheduleType,
  UserInfo,
  UserRow,
  WorkTasksType,
} from './types'

const getDefinitions = getInst<DefineFormVo[]>('/system/defineForm/formList')

export const systemCore = {
  // The signed-in user
  getJurisdiction: getInst<string[]>('/auth/getAuth'),
  getpersonal: getInst<UserInfo>('/system/user/getMyInfo'),
  getMyDataPermission: getInst('/system/user/my/dataPermission'),
  getUnReadCount: getInst<number>('/system/consoleMessage/unReadCount', { quiet: true }),
  getPing: getInst('/auth/ping', { quiet: true }),
  getPublicKey: getInst<string>('/auth/getPublicKey'),

  // Settings and forms
  adminSettingGet: getInst<AdminSetting>('/system/admin/setting/get'),
  getCommonList: getInst<CommonModule[]>('/system/common/modular'),
  /** The fields of an object type's form, or of a template's. */
  getDefineFormList: <T extends DefineFormVo[] = DefineFormVo[]>({
    type,
    tableId,
  }: { type?: string; tableId?: string } = {}) => getDefinitions<T>({ type: type || 'customer', tableId }),

  // Calls placed by the server
  commonCallPhone: getInst('/system/common/call'),
  commonCallByMasked: getInst('/system/common/callByMasked'),
  getPhoneByMasked: getInst<string>('/system/common/getPhoneByMasked'),

  // Places
  getGaoDeKey: getInst<MapKeyData>('/system/common/getGaoDeKey', { quiet: true }),
  commonLisgetAddresst: getInst<MapAddress>('/system/common/getAddress'),
  getAddress: getInst<MapAddress>('/system/common/getAddress'),
  getListDistrictTree: getInst<RegionNode[]>('/system/district/listDistrictTree'),
  getStreetListByDistrictcode: getInst<RegionNode[]>('/system/district/streetListByDistrictcode'),

  // WeCom JS-SDK
  corpInformJsSdk: getInst<CorpSignature>('/system/corpInform/jsSdk', { quiet: true }),
  corpInformJsTicket: getInst<CorpSignature>('/system/corpInform/jsTicket', { quiet: true }),
}

export const crmCore = {
  getUserList: get<UserRow[]>('/system/user/formList'),
  getBranchList: get<Branch[]>('/system/branch/formList'),
  getMyConfig: get<MyConfig>('/system/userConfig/getMyConfig'),
  getCrmConfig: getInst<CrmConfig>('/crm/config/findConfig'),
  getCustomerOpportunityList: get<unknown[]>('/crm/opportunity/formList'),
  getOpportunityList: list('/crm/opportunity/page'),
}

export const ticketCore = {
  getReviewHomeCount: get<number>('/flowable/task/toDoNum', { quiet: true }),
}

export const scheduleCore = {
  getWorkTasksMyUnFinishCount: getInst<number>('/system/workTasks/myUnFinishCount', { quiet: true }),
  getScheduleTypeList: getInst<ScheduleType[]>('/system/scheduleType/list'),
  getWorkTasksTypeList: getInst<WorkTasksType[]>('/system/workTasks/typeList'),
}

export const coreApi = { ...systemCore, ...crmCore, ...ticketCore, ...scheduleCore }
