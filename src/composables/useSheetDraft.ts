import { ref, watch, type Ref } from 'vue'

/**
 * What is typed in a sheet. Every opening starts from what is stored, except after a slip beside the sheet: it costs
 * no words, they are there when the sheet opens for the same subject again.
 */
export function useSheetDraft<T>(sheet: {
  isOpen: () => boolean
  stored: () => T
  subject?: () => unknown
  onClose: () => void
}) {
  const { isOpen, stored, subject = () => '', onClose } = sheet
  const draft = ref(stored()) as Ref<T>
  const kept = new Map<unknown, T>()

  watch(isOpen, (open) => {
    if (!open) return
    draft.value = kept.get(subject()) ?? stored()
    kept.delete(subject())
  })

  function close(by: 'mark' | 'slip') {
    if (by === 'slip') kept.set(subject(), draft.value)
    onClose()
  }

  return { draft, close }
}
