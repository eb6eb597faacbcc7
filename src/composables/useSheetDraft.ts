import { computed, ref, shallowReactive, shallowRef, watch, type Ref } from 'vue'
import { isRecord } from '@/platform/json'
import { typedWords, type TypedWords } from './typed-words'

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** What was typed since `opened`, over what is stored now: nobody writes back an old text by looking at it. */
function typedOver<T>(stored: T, opened: T, typed: T): T {
  if (!isRecord(stored) || !isRecord(opened) || !isRecord(typed))
    return isSame(typed, opened) ? stored : typed
  const fields = Object.keys({ ...stored, ...typed })
    .map((name) => [name, typedOver(stored[name], opened[name], typed[name])])
    .filter(([, value]) => value !== undefined)
  return Object.fromEntries(fields) as T
}

/** A text that was emptied is given up; a list may well be empty. */
function isTyped(typed: unknown, opened: unknown): boolean {
  if (isRecord(typed) && isRecord(opened))
    return Object.keys(typed).some((name) => isTyped(typed[name], opened[name]))
  return !isSame(typed, opened) && (Array.isArray(typed) || String(typed ?? '').trim() !== '')
}

/** What was typed, and what stood there before it. */
export interface SheetWords<T = any> {
  opened: T
  typed: T
}

interface Sheet<T> {
  isOpen: () => boolean
  stored: () => T
  subject?: () => unknown
  onClose?: () => void
  /**
   * Names what is typed, such as `outline:${novel}`, which then waits on the device. Never for a sheet that takes
   * passwords, phone numbers, addresses, bank cards or amounts. A wizard hands in a place in its own plan.
   */
  keeps?: string | TypedWords<SheetWords<T>>
}

/**
 * What is typed in a sheet. Every opening starts from what is stored, and a slip beside the sheet costs no words: they
 * are there when it opens for the same subject again. Fields that the author has left alone always show what is stored
 * now, also when that changes under the open sheet.
 */
export function useSheetDraft<T>({ isOpen, stored, subject = () => '', onClose, keeps }: Sheet<T>) {
  const draft = ref(stored()) as Ref<T>
  let opened = stored()
  const about = shallowRef(subject())
  const words: TypedWords<SheetWords<T>> =
    typeof keeps === 'string' ? typedWords(keeps) : (keeps ?? new Map<unknown, SheetWords<T>>())

  function keep() {
    if (isTyped(draft.value, opened)) words.set(about.value, { opened, typed: draft.value })
    else words.delete(about.value)
  }

  const underway = shallowReactive(new Set<unknown>())
  /** For the panel: words that are added to what is on its way would go with it. */
  const sending = computed(() => underway.has(about.value))

  let isSlip = false
  watch(
    [isOpen, stored],
    ([open], [wasOpen]) => {
      // Whatever closes it but a slip has saved it or given it up.
      if (wasOpen && !open && !isSlip) words.delete(about.value)
      if (!open) return
      if (!wasOpen) about.value = subject()
      const before = wasOpen ? { opened, typed: draft.value } : words.get(about.value)
      opened = stored()
      draft.value = before ? typedOver(stored(), before.opened, before.typed) : stored()
    },
    { immediate: true },
  )
  if (keeps) watch(draft, () => isOpen() && keep(), { deep: true })

  function close(by: 'mark' | 'slip') {
    // What is on its way may still be refused.
    isSlip = by === 'slip' || sending.value
    if (isSlip) keep()
    else words.delete(about.value)
    onClose?.()
    // Whoever shows the sheet may hear of it only now, or leave it open.
    setTimeout(() => (isSlip = false))
  }

  /**
   * Resolves with what `request` does. Once that is true, what was sent is gone and its sheet closed, whatever the author
   * has turned to since. A request that has to wait for what is stored asks for the `latest` then.
   */
  async function send<Taken>(request: (typed: T, latest: () => T) => Promise<Taken>) {
    if (sending.value) return undefined
    const [place, typed, sent] = [about.value, draft.value, JSON.stringify(draft.value)]
    const latest = () => (subject() === place ? typedOver(stored(), opened, draft.value) : typed)
    underway.add(place)
    const isTaken = await request(typed, latest).finally(() => underway.delete(place))
    if (!isTaken) return isTaken
    if (isOpen() && about.value === place) close('mark')
    else if (JSON.stringify(words.get(place)?.typed) === sent) words.delete(place)
    return isTaken
  }

  return { draft, sending, close, send }
}
