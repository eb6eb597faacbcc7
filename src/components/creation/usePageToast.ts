import { useTimeoutFn } from '@vueuse/core'
import { ref, shallowRef } from 'vue'
import { toastDurationMs } from '@/platform/dialogs'
import type { NoticeKind } from '@/shell/dialogs'

export interface PageToast {
  text: string
  kind: NoticeKind
}

const minDurationMs = 3000

/** Messages that are shown on top of a page for some seconds. A new message replaces the one before. */
export function usePageToast() {
  const toast = shallowRef<PageToast>()
  const hidePageToast = () => void (toast.value = undefined)
  const duration = ref(minDurationMs)
  const { start } = useTimeoutFn(hidePageToast, duration, { immediate: false })

  function showPageToast(text: string, kind: NoticeKind = 'info') {
    toast.value = { text, kind }
    duration.value = Math.max(minDurationMs, toastDurationMs(text))
    start()
  }

  return { toast, showPageToast, hidePageToast }
}
