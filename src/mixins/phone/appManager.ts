/** Finds newer versions of the app: fetches one in the background, or opens the dialog that offers it. */
import { apiVersionCheck } from '@/api/appVersion'
import { appConfig } from '@/config/app'
import { withQuery } from '@/shell/address'
import { phone } from '@/shell/phone'
import { currentRoute } from '@/shell/stack'
import { storage } from '@/shell/storage'
import { navigateTo } from '@/util/navigate'
import { compareVersions } from '@/util/version'

/** Android's package, Apple's, or the app's screens and scripts alone. */
export type PackageType = 'apk' | 'ipa' | 'wgt'

/** A version as the server lists it. */
export interface AppVersion {
  /** File id of the package. */
  file: string
  versionNum: string
  type: PackageType
  /** 0 silent, 1 optional, 2 mandatory, 3 mandatory up to `forceVersion`. */
  forceWay?: number | string | null
  forceVersion?: string | null
  title?: string
  /** A line for each novelty. */
  content?: string
  /** On the button that starts the update. */
  comfirm?: string
}

/** A version that this app can be brought to. */
export interface AppUpdate extends Omit<AppVersion, 'forceWay'> {
  /** Address of the package. */
  file: string
  version: string
  forceWay?: number
}

const SILENT = 0
const OPTIONAL = 1
export const MANDATORY = 2
const MANDATORY_UP_TO = 3

export const VERSION_DIALOG_PAGE = '/pages/app-manager/version'
/** The update that the dialog offers. */
export const KEY_UPDATE_DATA = 'KEY_UPDATE_DATA'
/** Path of a package that was fetched in the background. */
const KEY_LOCAL_WGT = 'KEY_LOCAL_WGT'
const KEY_LOCAL_VERSION = 'KEY_LOCAL_VERSION'

/** The screens and scripts may have been renewed since the app was installed, or the app since they were. */
const currentVersion = (): string =>
  compareVersions(phone.appVersion, phone.resourceVersion) > 0 ? phone.appVersion : phone.resourceVersion

function howToOffer({ type, forceWay, forceVersion }: AppVersion, current: string): number | undefined {
  if (forceWay === '' || forceWay == null) return undefined
  if (Number(forceWay) !== MANDATORY_UP_TO || !forceVersion) return Number(forceWay)
  if (compareVersions(current, forceVersion) <= 0) return MANDATORY
  return type === 'wgt' ? SILENT : OPTIONAL
}

/** A new package for this phone goes before new screens and scripts; in each kind the first listed wins. */
export function chooseUpdate(
  versions: AppVersion[],
  current: string,
  platformType: PackageType,
): AppUpdate | undefined {
  const newer = versions.filter(({ versionNum }) => compareVersions(versionNum, current) > 0)
  const chosen = newer.find(({ type }) => type === platformType) ?? newer.find(({ type }) => type === 'wgt')
  return (
    chosen && {
      ...chosen,
      file: withQuery(`${appConfig.BASE_API}/system/files/apkDownload`, { id: chosen.file }),
      version: chosen.versionNum,
      forceWay: howToOffer(chosen, current),
    }
  )
}

/** True when a package that was fetched earlier is being installed. */
async function installFetched(): Promise<boolean> {
  const path = storage.text(KEY_LOCAL_WGT)
  const version = storage.text(KEY_LOCAL_VERSION)
  storage.remove(KEY_LOCAL_WGT)
  storage.remove(KEY_LOCAL_VERSION)
  // the app may have been renewed by other means meanwhile
  if (!path || compareVersions(version, currentVersion()) <= 0) return false
  const { install } = await import('./appPackage')
  await install(path)
  return true
}

async function fetchInBackground({ file, version }: AppUpdate): Promise<void> {
  const { download } = await import('./appPackage')
  storage.set(KEY_LOCAL_WGT, await download(file))
  storage.set(KEY_LOCAL_VERSION, version)
}

async function askServer(): Promise<void> {
  const { code, data } = await apiVersionCheck<AppVersion[]>({
    appId: phone.appId,
    version: phone.appVersion,
  })
  if (code !== 200 || !data?.length) return
  const update = chooseUpdate(data, currentVersion(), phone.system === 'android' ? 'apk' : 'ipa')
  if (!update) return
  if (update.forceWay === SILENT) return fetchInBackground(update)
  storage.set(KEY_UPDATE_DATA, update)
  if (`/${currentRoute()}` !== VERSION_DIALOG_PAGE) navigateTo(VERSION_DIALOG_PAGE)
}

/** Nobody asked for the check, so its failures are nobody's concern but the developer's. */
const report = (error: unknown) => console.warn('No update:', error)

let waitsForNetwork = false

function askWhenOnline(): void {
  if (!waitsForNetwork) phone.onOnline(() => void askServer().catch(report))
  waitsForNetwork = true
}

async function findUpdate(): Promise<void> {
  if (await installFetched()) return
  if (phone.isOnline) await askServer()
  else askWhenOnline()
}

export const AppManager = {
  /** Starts a check. Its outcome is no concern of the caller's. */
  update: (): Promise<void> => findUpdate().catch(report),
}
