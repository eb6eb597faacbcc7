import { computed, ref, shallowReactive, shallowRef, watch, type Ref } from 'vue'
import { isRecord } from '@/platform/json'
import { isAppVisible } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import { draftStore, type DraftStore } from './draft-store'

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/**
 * Applies the user's changes to the newest saved values (`stored`). A field that is equal in `opened` (the values
 * when the sheet was opened) and `typed` (the values now) was not changed by the user, so it is taken from `stored`.
 */
function mergeTyped<T>(stored: T, opened: T, typed: T): T {
  if (!isRecord(stored) || !isRecord(opened) || !isRecord(typed))
    return isSame(typed, opened) ? stored : typed
  const fields = Object.keys({ ...stored, ...typed })
    .map((name) => [name, mergeTyped(stored[name], opened[name], typed[name])])
    .filter(([, value]) => value !== undefined)
  return Object.fromEntries(fields) as T
}

/**
 * Whether the draft contains something that the user would not want to lose: a typed text, or a changed list. A text
 * field that the user has only emptied does not count.
 */
function isWorthKeeping(typed: unknown, opened: unknown): boolean {
  if (isRecord(typed) && isRecord(opened))
    return Object.keys(typed).some((name) => isWorthKeeping(typed[name], opened[name]))
  return !isSame(typed, opened) && (Array.isArray(typed) || String(typed ?? '').trim() !== '')
}

/** Returns the text without white space, which the service may change when it saves the text. */
const textIn = (value: unknown) => (typeof value === 'string' ? value.replace(/\s/g, '') : '')

/** Whether the draft hides a newer text: the user has typed one text, and another one was saved since. */
function hidesNewerText(stored: unknown, opened: unknown, typed: unknown): boolean {
  if (isRecord(stored) && isRecord(opened) && isRecord(typed))
    return Object.keys(typed).some((name) => hidesNewerText(stored[name], opened[name], typed[name]))
  const texts = [stored, typed, opened].map(textIn)
  return Boolean(texts[0] && texts[1]) && new Set(texts).size === texts.length
}

export interface SheetDraft<T = any> {
  /** The saved values at the time when the sheet was opened. */
  opened: T
  typed: T
  /**
   * Whether this device may have changed the saved text since: it has replaced the text, or tried to save the draft. Even
   * if that seemed to fail, the service may have saved the text, and changed it while doing so. The user is then not asked
   * about a newer text from another device.
   */
  mayBeReplacedHere?: boolean
}

interface SheetDraftOptions<T> {
  isOpen: () => boolean
  /**
   * Returns the values that the service has saved for the fields of the sheet. In a sheet that creates something new,
   * such as a chapter, these are empty values.
   */
  savedValues: () => T
  /** What the sheet edits, such as the id of a chapter. Each subject has its own draft. */
  subject?: () => unknown
  onClose?: () => void
  /**
   * Stores the draft on the device under this name, such as `outline:${novel}`. Never use it for passwords, phone
   * numbers, addresses, bank cards or amounts.
   *
   * Wizards store all their data on the device themselves. They pass a `DraftStore` that adds the draft to this data.
   */
  storeAs?: string | DraftStore<SheetDraft<T>>
  /**
   * Asks the user which text to show if a draft hides a newer text from another device. If AI or another sheet on this
   * device changes the saved text as well, it has to set `mayBeReplacedHere` in the draft. Otherwise the user is asked about
   * these changes, too.
   */
  offersNewerText?: boolean
}

/**
 * The fields of a sheet in which the user edits something.
 *
 * `close` keeps the draft, which is there when the sheet opens again: the user may only want to look at the page in
 * between. `discard` belongs to the button 取消. Fields that the user has not changed always show the newest stored
 * value.
 */
export function useSheetDraft<T>({
  isOpen,
  savedValues,
  subject = () => '',
  onClose,
  storeAs,
  offersNewerText = false,
}: SheetDraftOptions<T>) {
  const draft = ref(savedValues()) as Ref<T>
  let valuesAtOpening = savedValues()
  const openSubject = shallowRef(subject())
  const drafts: DraftStore<SheetDraft<T>> =
    typeof storeAs === 'string' ? draftStore(storeAs) : (storeAs ?? new Map<unknown, SheetDraft<T>>())

  let mayBeReplacedHere = false
  function storeDraft() {
    if (isWorthKeeping(draft.value, valuesAtOpening))
      drafts.set(openSubject.value, { opened: valuesAtOpening, typed: draft.value, mayBeReplacedHere })
    else drafts.delete(openSubject.value)
  }

  const sendingSubjects = shallowReactive(new Set<unknown>())
  /**
   * True while the fields of this sheet are being sent. Pass it to the sheet's panel, which then disables the fields:
   * text that is typed during this time would not be sent.
   */
  const sending = computed(() => sendingSubjects.has(openSubject.value))

  /**
   * Whether the sheet shows a draft from an earlier opening, or from before the user has left the app, and the user was not
   * asked about it yet.
   */
  let isEarlierDraft = false
  watch(isAppVisible, () => void (isEarlierDraft ||= isOpen()), { flush: 'sync' })
  /**
   * The user may have finished the text on another device since. Saving the earlier draft would replace it unnoticed, so
   * asks which of them to show.
   */
  async function offerNewerText(opened: T) {
    isEarlierDraft = false
    const shownSubject = openSubject.value
    const question = '云端有更新的内容，是否显示？\n显示的话，未保存的修改会被替换。'
    const isAccepted = await showConfirm(question, {
      confirmText: '显示',
      closesOnOutsideTap: false,
      isWanted: isOpen,
    })
    // Fields that were not saved since keep what the user has typed.
    if (isAccepted && isOpen() && openSubject.value === shownSubject)
      draft.value = mergeTyped(draft.value, opened, savedValues())
  }

  let keepsDraft = false
  watch(
    [isOpen, savedValues],
    ([open], [wasOpen]) => {
      if (wasOpen && !open && !keepsDraft) drafts.delete(openSubject.value)
      if (!open) return
      if (!wasOpen) openSubject.value = subject()
      const previous: SheetDraft<T> | undefined = wasOpen
        ? { opened: valuesAtOpening, typed: draft.value, mayBeReplacedHere }
        : drafts.get(openSubject.value)
      mayBeReplacedHere = previous?.mayBeReplacedHere ?? false
      if (!wasOpen) isEarlierDraft = previous !== undefined
      valuesAtOpening = savedValues()
      draft.value = previous ? mergeTyped(savedValues(), previous.opened, previous.typed) : savedValues()
      if (
        offersNewerText &&
        isEarlierDraft &&
        !mayBeReplacedHere &&
        hidesNewerText(valuesAtOpening, previous!.opened, previous!.typed)
      )
        void offerNewerText(previous!.opened)
    },
    { immediate: true },
  )
  if (storeAs) watch(draft, () => isOpen() && storeDraft(), { deep: true })

  function close() {
    keepsDraft = true
    storeDraft()
    onClose?.()
    // When `onClose` has hidden the sheet, the watcher above reads `keepsDraft`. Vue runs this watcher only after the
    // present function has ended, so `keepsDraft` is reset with a timeout.
    setTimeout(() => (keepsDraft = false))
  }

  /** Closes the sheet and deletes the draft. A draft that is being sent is kept, since the service may refuse it. */
  function discard() {
    if (sending.value) return close()
    drafts.delete(openSubject.value)
    onClose?.()
  }

  /**
   * Sends the draft with `request` and returns the result. After a success, the draft is deleted and its sheet is
   * closed.
   *
   * The saved values may have changed since the sheet was opened. `request` can load them again, so that
   * `savedValues` returns the newest ones. Then `mergeWithStored` returns these with the user's changes.
   */
  async function send<Result>(request: (typed: T, mergeWithStored: () => T) => Promise<Result>) {
    if (sending.value) return undefined
    const [sentSubject, typed, sentText] = [openSubject.value, draft.value, JSON.stringify(draft.value)]
    const mergeWithStored = () =>
      subject() === sentSubject ? mergeTyped(savedValues(), valuesAtOpening, draft.value) : typed
    sendingSubjects.add(sentSubject)
    mayBeReplacedHere = true
    storeDraft()
    const result = await request(typed, mergeWithStored).finally(() => sendingSubjects.delete(sentSubject))
    if (!result) return result
    if (isOpen() && openSubject.value === sentSubject) discard()
    else if (JSON.stringify(drafts.get(sentSubject)?.typed) === sentText) drafts.delete(sentSubject)
    return result
  }

  return { draft, sending, close, discard, send }
}
