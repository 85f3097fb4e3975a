/**
 * Toasts, loading masks, dialogs and action sheets. They belong to the app, not to a screen: `Feedback.vue`
 * draws what stands in `feedback`. A toast and a mask are two things, and closing one leaves the other.
 */
import { reactive } from 'vue'

export type ToastIcon = 'success' | 'error' | 'none'

export interface ToastOptions {
  icon?: ToastIcon
  /** Milliseconds. */
  duration?: number
}

export interface ModalOptions {
  title?: string
  /** Of three pieces, the middle one stands out. */
  content: string | readonly [string, string, string]
  confirmText?: string
  /** An empty text leaves the cancel button out. */
  cancelText?: string
  /** Something is gone for good once it is confirmed. */
  deletes?: boolean
}

interface OpenModal extends ModalOptions {
  id: number
  answer: (confirmed: boolean) => void
}

interface OpenSheet {
  items: string[]
  answer: (index: number) => void
}

interface FeedbackState {
  toast: { id: number; text: string; icon: ToastIcon } | null
  masks: { id: number; text: string }[]
  modals: OpenModal[]
  sheet: OpenSheet | null
}

export const feedback = reactive<FeedbackState>({
  toast: null,
  masks: [],
  modals: [],
  sheet: null,
})

/** Milliseconds for which a notice stands there. */
export const TOAST_TIME = 1500
let toastTimer: ReturnType<typeof setTimeout> | undefined
let lastToast = 0

export function toast(text: string, { icon = 'none', duration = TOAST_TIME }: ToastOptions = {}): void {
  clearTimeout(toastTimer)
  feedback.toast = { id: ++lastToast, text, icon }
  toastTimer = setTimeout(hideToast, duration)
}

export function hideToast(): void {
  clearTimeout(toastTimer)
  feedback.toast = null
}

let lastMask = 0

/** Opens a mask that blocks touches; the returned function closes this mask and no other. */
export function openMask(text = ''): () => void {
  const id = ++lastMask
  feedback.masks.push({ id, text })
  return () => {
    const at = feedback.masks.findIndex(mask => mask.id === id)
    if (at >= 0) feedback.masks.splice(at, 1)
  }
}

/** Holds a mask while the work runs, however it ends. */
export async function withMask<T>(text: string, work: () => Promise<T>): Promise<T> {
  const close = openMask(text)
  try {
    return await work()
  } finally {
    close()
  }
}

let closeShared: (() => void) | null = null

/** The one mask that callers open and close in different places. */
export function showLoading(text = ''): void {
  const close = openMask(text)
  closeShared?.()
  closeShared = close
}

export function hideLoading(): void {
  closeShared?.()
  closeShared = null
}

let lastModal = 0

/** Asks in a dialog; true when the user confirmed. */
export function showModal(options: ModalOptions): Promise<boolean> {
  return new Promise(resolve => {
    const modal: OpenModal = {
      ...options,
      id: ++lastModal,
      answer(confirmed) {
        const at = feedback.modals.findIndex(({ id }) => id === modal.id)
        if (at < 0) return
        feedback.modals.splice(at, 1)
        resolve(confirmed)
      },
    }
    feedback.modals.push(modal)
  })
}

/** Offers a list to choose from; the index of the choice, or -1. */
export function showActionSheet(items: string[]): Promise<number> {
  feedback.sheet?.answer(-1)
  return new Promise(resolve => {
    feedback.sheet = {
      items,
      answer(index) {
        feedback.sheet = null
        resolve(index)
      },
    }
  })
}

/** A question waits for its answer. */
export const isAsking = (): boolean => Boolean(feedback.sheet) || feedback.modals.length > 0

/** What the back key does first: closes the topmost question, and waits while a mask stands. */
export function backClosesFeedback(): boolean {
  if (feedback.masks.length) return true
  if (feedback.sheet) {
    feedback.sheet.answer(-1)
    return true
  }
  const modal = feedback.modals.at(-1)
  modal?.answer(false)
  return Boolean(modal)
}

/** Clears what stands in the way: nothing of an ended sign-in may block or mislead the next one. */
export function clearFeedback(): void {
  feedback.masks.splice(0)
  closeShared = null
  feedback.sheet?.answer(-1)
  for (const modal of [...feedback.modals]) modal.answer(false)
}
