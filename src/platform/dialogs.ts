import { shallowReactive, shallowRef } from 'vue'
import { addBackLayer } from './back'
import { topPage } from './pages'

export interface ModalOptions {
  title?: string
  /** Line breaks show. */
  content?: string
  showCancel?: boolean
  confirmText?: string
  cancelText?: string
  confirmColor?: string
  /** A tap beside it counts as cancel. */
  closesOnOutsideTap?: boolean
  /** Asked only while this holds, also once its turn has come: the answer before it may have been to leave. */
  isWanted?: () => boolean
  input?: { placeholder?: string; value?: string; maxlength?: number }
}
export interface ModalAnswer {
  confirm: boolean
  cancel: boolean
  /** What stood in the input when the user confirmed. */
  text?: string
}
export interface ActionSheetOptions {
  title?: string
  items: string[]
  /** The place of the one that holds now. */
  current?: number
}

interface Open<Options, Answer> {
  id: number
  options: Options
  answer(answer: Answer): void
  cancel(): void
}
export type OpenModal = Open<ModalOptions, ModalAnswer>
export type OpenActionSheet = Open<ActionSheetOptions, number | null>
export type OpenDialog = ({ kind: 'modal' } & OpenModal) | ({ kind: 'sheet' } & OpenActionSheet)

/** The first one shows, the others wait for their turn. */
export const openDialogs = shallowReactive<OpenDialog[]>([])
let lastId = 0
let stopBack: (() => void) | undefined

function dropUnwanted() {
  const next = openDialogs[0]
  if (next?.kind === 'modal' && next.options.isWanted?.() === false) next.cancel()
}

function open<Options, Answer>(kind: OpenDialog['kind'], options: Options, whenCancelled: Answer) {
  return new Promise<Answer>((resolve) => {
    const answer = (value: Answer) => {
      const place = openDialogs.indexOf(dialog)
      if (place < 0) return
      openDialogs.splice(place, 1)
      if (!openDialogs.length) stopBack?.()
      resolve(value)
      // Whoever asked acts on the answer first.
      setTimeout(dropUnwanted)
    }
    const dialog = {
      kind,
      id: ++lastId,
      options,
      answer,
      cancel: () => answer(whenCancelled),
    } as OpenDialog & Open<Options, Answer>
    // A notice in the middle would cover the question.
    hideToast()
    openDialogs.push(dialog)
    if (openDialogs.length > 1) return
    stopBack = addBackLayer(() => {
      openDialogs[0]?.cancel()
      return true
    })
  })
}

const no: ModalAnswer = { confirm: false, cancel: true }
/** Stays open when the page below changes. Back counts as cancel. */
export const showModal = async (options: ModalOptions): Promise<ModalAnswer> =>
  options.isWanted?.() === false ? no : open('modal', options, no)

/** Resolves with the index of the tapped item, or null. */
export const showActionSheet = (options: ActionSheetOptions): Promise<number | null> =>
  open('sheet', options, null)

/** The title of the indicator that stops touches while it shows; undefined when it is down. */
export const loadingTitle = shallowRef<string>()
export const hideLoading = () => void (loadingTitle.value = undefined)
/** Until it is hidden, or the page is left: whoever goes back can use the app at once. */
export function showLoading(title = '') {
  loadingTitle.value = title
  topPage()?.hooks.unload.add(hideLoading)
}

export type ToastIcon = 'none' | 'success' | 'error' | 'loading'
export interface ToastOptions {
  title?: string
  icon?: ToastIcon
  duration?: number
  /** Stops touches while it shows. */
  mask?: boolean
}
interface IconToast {
  title: string
  icon: Exclude<ToastIcon, 'none'>
  mask: boolean
}
interface GlobalToast {
  id: number
  text: string
  leaving: boolean
}

const shortestReading = 2200
const longestReading = 12_000
/** Of a character; short texts have the shortest time all the same. */
const readingTime = 120
const iconDuration = 1500
const longestIconTitle = 7
const fading = 300

export const timeToRead = ({ length }: string) =>
  Math.min(Math.max(length * readingTime, shortestReading), longestReading)

export const iconToast = shallowRef<IconToast>()
export const globalToast = shallowRef<GlobalToast>()
let iconTimer: ReturnType<typeof setTimeout> | undefined
let globalTimers: ReturnType<typeof setTimeout>[] = []

interface GlobalToastOptions {
  duration?: number
  /** Only the text of the one before changes, such as a number that counts up. */
  inPlace?: boolean
}

/**
 * A short text near the top that takes no touches; a newer one takes its place at once. Without a time of its own it
 * stays until it can have been read.
 */
export function showGlobalToast(text: unknown, options: GlobalToastOptions = {}) {
  const shown = String(text ?? '')
  if (!shown) return
  const duration = options.duration ?? timeToRead(shown)
  const id = (options.inPlace && globalToast.value?.id) || ++lastId
  hideGlobalToast()
  const toast = { id, text: shown, leaving: false }
  globalToast.value = toast
  globalTimers = [
    setTimeout(() => (globalToast.value = { ...toast, leaving: true }), Math.max(duration - fading, 0)),
    setTimeout(() => (globalToast.value = undefined), duration),
  ]
}

function hideGlobalToast() {
  globalTimers.forEach(clearTimeout)
  globalToast.value = undefined
}

/**
 * Short titles with an icon show in the middle; all others are texts to read and go to the global toast. The newest
 * takes the place of the one before, wherever that shows.
 */
export function showToast(toast: string | ToastOptions = {}) {
  const {
    title,
    icon = 'none',
    duration,
    mask = false,
  } = typeof toast === 'string' ? { title: toast } : toast
  const text = String(title ?? '')
  const isText = icon === 'none' || (icon !== 'loading' && text.length > longestIconTitle)
  hideToast()
  if (isText) return showGlobalToast(text, { duration: duration || undefined })
  hideGlobalToast()
  iconToast.value = { title: text, icon, mask }
  iconTimer = setTimeout(hideToast, duration || iconDuration)
}

export function hideToast() {
  clearTimeout(iconTimer)
  iconToast.value = undefined
}
