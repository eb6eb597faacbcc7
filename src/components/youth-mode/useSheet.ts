import { computed, reactive, ref, watch } from 'vue'

/**
 * Shows and hides one of the sheets of youth mode. Several open pages contain a copy of the sheet, and only the top
 * page shows it.
 *
 * `openCount` grows each time the sheet opens. Use it as a `key` to begin with empty fields.
 *
 * `isRendered` stays true while the sheet slides out. Call `onClosed` afterwards to set it to false. If the user leaves
 * the page, the sheet is removed at once.
 */
export function useSheet(isWanted: () => boolean, isOnTop: () => boolean) {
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
