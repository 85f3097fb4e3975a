import { versionRequest } from '@/common/clients'

export type AppVersionQuery = {
  appId: string
  version: string
}

/** The versions that are newer than this one. The app asks by itself: the user is not told of a failure. */
export const apiVersionCheck = <T = unknown[]>(params: AppVersionQuery) =>
  versionRequest.get<T>('/system/appVersion/newList', params, { quiet: true })
