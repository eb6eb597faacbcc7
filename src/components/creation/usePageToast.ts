import { useTimeoutFn } from '@vueuse/core'
import { ref, shallowRef } from 'vue'
import { timeToRead } from '@/platform/dialogs'
import type { NoticeKind } from '@/shell/dialogs'

export interface PageToast {
  text: string
  kind: NoticeKind
}

const shortest = 3000

/** The page's own messages; a newer one takes the place of the one before. */
export function usePageToast() {
  const toast = shallowRef<PageToast>()
  const hidePageToast = () => void (toast.value = undefined)
  const duration = ref(shortest)
  const { start } = useTimeoutFn(hidePageToast, duration, { immediate: false })

  function showPageToast(text: string, kind: NoticeKind = 'info') {
    toast.value = { text, kind }
    duration.value = Math.max(shortest, timeToRead(text))
    start()
  }

  return { toast, showPageToast, hidePageToast }
}
