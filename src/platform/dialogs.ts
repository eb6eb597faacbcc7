import { shallowReactive, shallowRef } from 'vue'
import { addBackHandler } from './back'
import { topPage } from './pages'

export interface ModalOptions {
  title?: string
  /** Line breaks are kept. */
  content?: string
  showCancel?: boolean
  confirmText?: string
  cancelText?: string
  confirmColor?: string
  /** Whether a tap outside the dialog cancels it. False by default. */
  closesOnOutsideTap?: boolean
  /**
   * Checked right before the dialog is shown, also if it had to wait for an earlier one. If it returns false, for
   * example because the user has left the page, the dialog is cancelled.
   */
  isWanted?: () => boolean
  input?: { placeholder?: string; value?: string; maxlength?: number }
}
export interface ModalAnswer {
  confirm: boolean
  cancel: boolean
  /** The content of the input field, if the dialog has one. */
  text?: string
}
export interface ActionSheetOptions {
  title?: string
  items: string[]
  /** The index of the item that is selected now. */
  current?: number
}

interface Queued<Options, Answer> {
  id: number
  options: Options
  answer(answer: Answer): void
  cancel(): void
}
export type QueuedModal = Queued<ModalOptions, ModalAnswer>
export type QueuedActionSheet = Queued<ActionSheetOptions, number | null>
export type QueuedDialog = ({ kind: 'modal' } & QueuedModal) | ({ kind: 'sheet' } & QueuedActionSheet)

/** All open dialogs. Only the first one is shown, the others wait until it is answered. */
export const dialogQueue = shallowReactive<QueuedDialog[]>([])
let lastId = 0
let removeBackHandler: (() => void) | undefined

function cancelUnwanted() {
  const next = dialogQueue[0]
  if (next?.kind === 'modal' && next.options.isWanted?.() === false) next.cancel()
}

function open<Options, Answer>(kind: QueuedDialog['kind'], options: Options, whenCancelled: Answer) {
  return new Promise<Answer>((resolve) => {
    const answer = (value: Answer) => {
      const index = dialogQueue.indexOf(dialog)
      if (index < 0) return
      dialogQueue.splice(index, 1)
      if (!dialogQueue.length) removeBackHandler?.()
      resolve(value)
      // After this function has returned, the caller handles the answer and may close pages. `setTimeout` waits for
      // that, then cancels the next dialog in the queue if its page was closed.
      setTimeout(cancelUnwanted)
    }
    const dialog = {
      kind,
      id: ++lastId,
      options,
      answer,
      cancel: () => answer(whenCancelled),
    } as QueuedDialog & Queued<Options, Answer>
    // A toast in the middle of the screen would cover the dialog.
    hideIconToast()
    dialogQueue.push(dialog)
    if (dialogQueue.length > 1) return
    removeBackHandler = addBackHandler(() => {
      dialogQueue[0]?.cancel()
      return true
    })
  })
}

const cancelledAnswer: ModalAnswer = { confirm: false, cancel: true }
/**
 * Asks the user a question, or shows a notice. The dialog stays open if the page below changes, and Back cancels it.
 */
export const showModal = async (options: ModalOptions): Promise<ModalAnswer> =>
  options.isWanted?.() === false ? cancelledAnswer : open('modal', options, cancelledAnswer)

/** Lets the user choose from a list. Resolves with the index of the tapped item, or with null if the user cancels. */
export const showActionSheet = (options: ActionSheetOptions): Promise<number | null> =>
  open('sheet', options, null)

/** The title of the loading indicator, which blocks taps. Undefined while the indicator is hidden. */
export const loadingTitle = shallowRef<string>()
export const hideLoading = () => void (loadingTitle.value = undefined)
/**
 * Shows the loading indicator until `hideLoading` is called. Closing the page hides it as well, so that users who go
 * back can use the app at once.
 */
export function showLoading(title = '') {
  loadingTitle.value = title
  topPage()?.hooks.unload.add(hideLoading)
}

export type ToastIcon = 'none' | 'success' | 'error' | 'loading'
export interface ToastOptions {
  title?: string
  icon?: ToastIcon
  duration?: number
  blocksTaps?: boolean
}
interface IconToast {
  title: string
  icon: Exclude<ToastIcon, 'none'>
  blocksTaps: boolean
}
interface TextToast {
  id: number
  text: string
  leaving: boolean
}

const minReadingMs = 2200
const maxReadingMs = 12_000
const readingMsPerCharacter = 120
const iconToastMs = 1500
const maxIconTitleLength = 7
const fadeMs = 300

export const toastDurationMs = ({ length }: string) =>
  Math.min(Math.max(length * readingMsPerCharacter, minReadingMs), maxReadingMs)

export const iconToast = shallowRef<IconToast>()
export const textToast = shallowRef<TextToast>()
let iconTimer: ReturnType<typeof setTimeout> | undefined
let textToastTimers: ReturnType<typeof setTimeout>[] = []

interface TextToastOptions {
  duration?: number
  /** Changes only the text of the current toast, without animating it again. Used for numbers that count up. */
  inPlace?: boolean
}

/**
 * Shows a short text near the top of the screen, which does not block taps. A new text replaces the previous one at
 * once. Without a `duration`, the text is shown long enough to be read.
 */
export function showGlobalToast(text: unknown, options: TextToastOptions = {}) {
  const toastText = String(text ?? '')
  if (!toastText) return
  const duration = options.duration ?? toastDurationMs(toastText)
  const id = (options.inPlace && textToast.value?.id) || ++lastId
  hideTextToast()
  const toast = { id, text: toastText, leaving: false }
  textToast.value = toast
  textToastTimers = [
    setTimeout(() => (textToast.value = { ...toast, leaving: true }), Math.max(duration - fadeMs, 0)),
    setTimeout(() => (textToast.value = undefined), duration),
  ]
}

function hideTextToast() {
  textToastTimers.forEach(clearTimeout)
  textToast.value = undefined
}

/**
 * Shows a title with an icon in the middle of the screen. If there is no icon, or if the title is too long to fit
 * below it, the title is shown near the top instead. Only with the icon `loading`, a long title stays in the middle.
 * A new toast replaces the previous one.
 */
export function showToast(toast: string | ToastOptions = {}) {
  const {
    title,
    icon = 'none',
    duration,
    blocksTaps = false,
  } = typeof toast === 'string' ? { title: toast } : toast
  const text = String(title ?? '')
  const isText = icon === 'none' || (icon !== 'loading' && text.length > maxIconTitleLength)
  hideIconToast()
  if (isText) return showGlobalToast(text, { duration: duration || undefined })
  hideTextToast()
  iconToast.value = { title: text, icon, blocksTaps }
  iconTimer = setTimeout(hideIconToast, duration || iconToastMs)
}

export function hideIconToast() {
  clearTimeout(iconTimer)
  iconToast.value = undefined
}
