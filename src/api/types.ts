/** What the server answers to the calls of the app core. */
import type { Id } from './factories'

export interface UserInfo {
  id: string
  name: string
  /** Path of the picture. */
  head?: string
  phone?: string
  email?: string
  companyId: string
  companyName?: string
  companyLogo?: string
  notShowEmployee?: unknown
  /** `language` lists the codes of the languages that the user may choose. */
  auth?: { language?: string[] }
}

/** The company's setting. Pictures are file paths. */
export interface AdminSetting {
  id: string
  /** Titles the app. */
  name: string
  /** The company's name. */
  tname?: string
  logo?: string
  mobileLogo?: string
  loadingLogo?: string
  /** Whether the login screen offers registration and sign-in by SMS. */
  isRegister?: number | boolean
  isMobileSmsLogin?: number | boolean
  /** 1: no company's server, but one with made-up data. */
  isSample?: number
}

/** The user's own settings. Lists add the filters and columns that the user keeps for them. */
export interface MyConfig {
  id: string
  /** Object type to the user's layouts of its list. */
  viewConfigJson: Record<string, unknown>
  /** The systems enabled for the company, in one text. */
  enableSystem: string
  /** 1: a watermark lies over the app. */
  isWatermarke?: number
  watermarkText?: string
  /** The modules of the CRM tab. */
  homePageJson?: unknown
  [setting: string]: unknown
}

/** The company's CRM switches, 1 when on. */
export interface CrmConfig {
  /** A contact must belong to a customer. */
  isContactsCustomer: number
  /** Opportunities carry products. */
  isOpportunityProduct: number
  /** Customers can be linked to WeChat friends. */
  isCustomerBoundWx: number
  /** Customers can be linked to WeCom friends. */
  isCustomerBoundCorp: number
}

export interface CommonModule {
  value: string
  name: string
  /** Equals `value`; added by the app. */
  id?: string
}

/** A user as people pickers show one. */
export interface UserRow {
  id: string
  name: string
  head?: string
  roleId?: string
  roleName?: string
  branchName?: string
}

/** A user as member of a department. */
export interface BranchMember {
  userId: string
  userFormValueVo: Omit<UserRow, 'id'> & { nameLower?: string; roleName?: string; branchName?: string }
}

/** A department. */
export interface Branch {
  id: string
  name?: string
  /** Empty, "0" or "-1" at the top. */
  parentId?: string | null
  userBranchVoList?: BranchMember[]
}

/** A country, province, city, district or street. */
export interface RegionNode {
  adcode: string
  name?: string
  district?: RegionNode[]
}

export interface MapAddress {
  formatted_address?: string
  /** The address with the name of the place. */
  formatted_address_poi?: string
  /** Without a city where the province is one. */
  addressComponent?: Partial<Record<'province' | 'city' | 'district' | 'township' | 'adcode', string>>
}

export interface MapKeyData {
  /** "baidu", or anything else for AMap. */
  mapType?: string
  h5Key?: string
  /** AMap's security code. */
  appKey?: string
}

/** What the WeCom JS-SDK is set up with. */
export interface CorpSignature {
  corpid: string
  /** Only for the set-up of the agent. */
  agentid?: string
  signature: string
  noncestr: string
  timestamp: string | number
}

export interface ScheduleType {
  id: string
  name: string
}

export interface WorkTasksType {
  type: Id
  /** The name shown. */
  remark: string
}
