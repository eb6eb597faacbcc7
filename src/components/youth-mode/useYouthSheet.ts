import { computed, reactive, ref, watch } from 'vue'

/**
 * Shows and hides one of the sheets of youth mode. Several open pages may contain the same sheet, but only the top
 * page shows it.
 *
 * `openCount` grows each time the sheet opens. Use it as a `key` to begin with empty fields.
 *
 * `isRendered` tells whether the sheet has to be in the document. It stays true during the closing animation: call
 * `onClosed` when the animation has ended. If another page opens on top, `isRendered` is false at once.
 */
export function useYouthSheet(isWanted: () => boolean, isOnTop: () => boolean) {
  const show = computed(() => isOnTop() && isWanted())
  const openCount = ref(0)
  const isRendered = ref(false)
  watch(
    [show, isOnTop],
    ([shown, onTop], [wasShown]) => {
      if (shown && !wasShown) openCount.value++
      isRendered.value = shown || (isRendered.value && onTop)
    },
    { immediate: true },
  )
  return reactive({ show, openCount, isRendered, onClosed: () => (isRendered.value = show.value) })
}
