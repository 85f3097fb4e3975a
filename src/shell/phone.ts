/**
 * The phone that the app runs on. A packaged app puts its own `Phone` here; this one does what a browser
 * can, and notes what it can't in `simulator`.
 */
import type { SavedFile } from './files'
import { overlays, type ViewerOptions } from './overlays'
import type { Position } from './position'
import { wanted } from './renewal'

export type { Position, SavedFile, ViewerOptions }

/** What the phone tells about a call that it places or takes. */
export type CallState = 'offhook' | 'ringing' | 'idle'

/** A message to another app on the same phone. */
export interface Broadcast {
  action: string
  packageName: string
  extras: Record<string, unknown>
}

export interface PushMessage {
  /** `receive` marks a message that arrives while the app runs. */
  type?: string
  title?: string
  content?: string
  /** Mostly JSON. */
  payload?: unknown
}

export interface LocalNotification {
  title: string
  content: string
  /** Comes back with the tap. */
  payload: string
}

export interface ChooseOptions {
  /** As an input's `accept`: `image/*`, or endings such as `.pdf,.docx`. */
  accept?: string
  /** At most so many. */
  count?: number
  /** Opens the camera at once. */
  camera?: boolean
}

type Stop = () => void

export interface Phone {
  readonly system: 'android' | 'ios' | 'other'
  /** The app is installed, and no page of a browser. */
  readonly isPackaged: boolean
  /** The maker's name as the phone tells it, or an empty text. */
  readonly maker: string
  /** Pixels that the system's bar covers at the top. */
  readonly statusBarHeight: number
  readonly appId: string
  /** Of the installed package. */
  readonly appVersion: string
  /** Of the screens and scripts, which may have been renewed since. */
  readonly resourceVersion: string
  readonly deviceId: string
  /** Where push messages for this phone are sent; empty where there is no push service. */
  readonly pushClientId: string

  readonly isOnline: boolean
  onOnline(listener: () => void): Stop

  /** Opens the dialler with a number, which the user then calls. */
  dial(number: string): void
  /** Calls a number without asking. */
  call(number: string): void
  onCallState(listener: (state: CallState) => void): Stop
  broadcast(message: Broadcast): void

  onPushClick(listener: (message: PushMessage) => void): Stop
  onPushReceive(listener: (message: PushMessage) => void): Stop
  /** Shows a notification of the app's own; a tap on it arrives as a push click. */
  notify(notification: LocalNotification): void

  /** In GCJ-02, the datum of Chinese maps. Rejects with a `NotAllowedError` when the user refuses. */
  getPosition(timeout: number): Promise<Position>

  /** Empty when the user cancels. */
  chooseFiles(options?: ChooseOptions): Promise<File[]>
  viewImages(images: string[], options?: ViewerOptions): void
  /** Shows a document in the phone's own viewer. */
  openDocument(file: Blob, name: string): Promise<void>

  /** Keeps a file in a folder on the phone and answers its path. */
  saveFile(file: Blob, name: string, folder: string): Promise<string>
  savedFiles(folders: string[]): Promise<SavedFile[]>
  openSavedFile(filePath: string): Promise<void>
  removeSavedFile(filePath: string): Promise<void>

  copyText(text: string): Promise<void>
  /** Opens an address outside the app. */
  openAddress(address: string): void

  /** The phone's own back key. In a browser it walks through the history, which never leaves the last screen. */
  onBackKey(listener: () => void): Stop
  /** Leaves the app running, and shows what was open before it. */
  moveToBack(): void
  lockPortrait(): void
  /** Keeps a downloaded package until it is installed, after a restart at the latest; answers its path. */
  savePackage(file: Blob): Promise<string>
  installPackage(path: string): Promise<void>
  restart(): void
}

type Listeners<T> = Set<(value: T) => void>

const callListeners: Listeners<CallState> = new Set()
const backListeners: Listeners<void> = new Set()
const pushListeners: Record<'click' | 'receive', Listeners<PushMessage>> = {
  click: new Set(),
  receive: new Set(),
}

function listen<T>(listeners: Listeners<T>, listener: (value: T) => void): Stop {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** Plays what a browser lacks: shows what the phone was asked to do, and reports events as a phone would. */
export const simulator = {
  /** The latest requests, the oldest first. */
  log: [] as { name: string; detail?: unknown }[],
  isPackaged: false,
  push: (event: 'click' | 'receive', message: PushMessage) =>
    pushListeners[event].forEach(listener => listener(message)),
  callState: (state: CallState) => [...callListeners].forEach(listener => listener(state)),
  backKey: () => backListeners.forEach(listener => listener()),
}

const LOG_LENGTH = 50

function note(name: string, detail?: unknown): void {
  simulator.log.push({ name, detail })
  if (simulator.log.length > LOG_LENGTH) simulator.log.shift()
}

function clickLink(link: Partial<HTMLAnchorElement>): void {
  Object.assign(document.createElement('a'), link).click()
}

function openDialler(number: string): void {
  clickLink({ href: `tel:${encodeURIComponent(number)}` })
}

function readSystem(): Phone['system'] {
  if (/android/i.test(navigator.userAgent)) return 'android'
  return /iphone|ipad|ipod/i.test(navigator.userAgent) ? 'ios' : 'other'
}

function randomId(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  return Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('')
}

/** Where there is no clipboard, or none for this page, a selected text can still be copied. */
function copySelected(text: string): void {
  const field = Object.assign(document.createElement('textarea'), { value: text, readOnly: true })
  field.style.cssText = 'position: fixed; opacity: 0'
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  if (!copied) throw new Error('The browser refused to copy')
}

const files = () => wanted(import('./files'))

const browserPhone: Phone = {
  system: readSystem(),
  get isPackaged() {
    return simulator.isPackaged
  },
  maker: '',
  get statusBarHeight() {
    return parseFloat(getComputedStyle(document.documentElement).getPropertyValue('--status-bar')) || 0
  },
  appId: 'pellarin',
  appVersion: __APP_VERSION__,
  resourceVersion: __APP_VERSION__,
  deviceId: randomId(),
  pushClientId: '',

  get isOnline() {
    return navigator.onLine
  },
  onOnline(listener) {
    addEventListener('online', listener)
    return () => removeEventListener('online', listener)
  },

  dial(number) {
    note('dial', number)
    openDialler(number)
  },
  call(number) {
    note('call', number)
    openDialler(number)
  },
  onCallState: listener => listen(callListeners, listener),
  broadcast: message => note('broadcast', message),

  onPushClick: listener => listen(pushListeners.click, listener),
  onPushReceive: listener => listen(pushListeners.receive, listener),
  notify(notification) {
    note('notify', notification)
    const { title, content, payload } = notification
    overlays.banner = { title, content, open: () => simulator.push('click', { title, content, payload }) }
  },

  getPosition: async timeout => (await import('./position')).getPosition(timeout),

  chooseFiles({ accept = '', count = Infinity, camera = false } = {}) {
    const input = Object.assign(document.createElement('input'), {
      type: 'file',
      accept,
      multiple: count > 1,
    })
    if (camera) input.setAttribute('capture', 'environment')
    input.hidden = true
    // an input outside the page may be dropped before the user has chosen
    document.body.append(input)
    return new Promise(resolve => {
      const finish = () => {
        input.remove()
        resolve([...(input.files ?? [])].slice(0, count))
      }
      input.addEventListener('change', finish)
      input.addEventListener('cancel', finish)
      input.click()
    })
  },
  viewImages(images, options = {}) {
    if (images.length) overlays.viewer = { images, ...options }
  },
  openDocument: async (file, name) => (await files()).openDocument(file, name),

  saveFile: async (file, name, folder) => (await files()).saveFile(file, name, folder),
  savedFiles: async folders => (await files()).savedFiles(folders),
  openSavedFile: async filePath => (await files()).openSavedFile(filePath),
  removeSavedFile: async filePath => (await files()).removeSavedFile(filePath),

  async copyText(text) {
    const isCopied = await navigator.clipboard?.writeText(text).then(
      () => true,
      () => false,
    )
    if (!isCopied) copySelected(text)
  },
  openAddress: href => clickLink({ href, target: '_blank', rel: 'noopener' }),

  onBackKey: listener => listen(backListeners, listener),
  moveToBack: () => note('moveToBack'),
  lockPortrait: () => note('lockPortrait'),
  async savePackage(file) {
    note('savePackage', file.size)
    return `packages/${Date.now()}`
  },
  installPackage: async path => note('installPackage', path),
  restart() {
    // without the screens that stand open now
    history.replaceState(null, '', location.pathname)
    location.reload()
  },
}

export const phone = browserPhone

// at hand in the console: phoneSimulator.push('click', { payload: … })
Object.assign(globalThis, { phoneSimulator: simulator })
