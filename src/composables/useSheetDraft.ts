import { ref, watch, type Ref } from 'vue'

type Fields = Record<string, unknown>
const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** What was typed since `opened`, over what is stored now: nobody writes back an old text by looking at it. */
function typedOver<T>(stored: T, opened: T, typed: T): T {
  if (!isFields(stored) || !isFields(opened) || !isFields(typed))
    return isSame(typed, opened) ? stored : typed
  const fields = Object.keys({ ...stored, ...typed })
    .map((name) => [name, typedOver(stored[name], opened[name], typed[name])])
    .filter(([, value]) => value !== undefined)
  return Object.fromEntries(fields) as T
}

/**
 * What is typed in a sheet. Every opening starts from what is stored, and a slip beside the sheet costs no words: they
 * are there when it opens for the same subject again. Fields that the author has left alone always show what is stored
 * now, also when that changes under the open sheet.
 */
export function useSheetDraft<T>(sheet: {
  isOpen: () => boolean
  stored: () => T
  subject?: () => unknown
  onClose?: () => void
}) {
  const { isOpen, stored, subject = () => '', onClose } = sheet
  const draft = ref(stored()) as Ref<T>
  let opened = stored()
  const kept = new Map<unknown, { opened: T; typed: T }>()

  watch([isOpen, stored], ([open], [wasOpen]) => {
    if (!open) return
    const before = wasOpen ? { opened, typed: draft.value } : kept.get(subject())
    kept.delete(subject())
    opened = stored()
    draft.value = before ? typedOver(stored(), before.opened, before.typed) : stored()
  })

  function close(by: 'mark' | 'slip') {
    if (by === 'slip') kept.set(subject(), { opened, typed: draft.value })
    else kept.delete(subject())
    onClose?.()
  }

  return { draft, close }
}
