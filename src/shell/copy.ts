import { showToast } from '@/platform/dialogs'
import { copyText } from '@/platform/system'

/** Onto the clipboard; the user reads whether it got there. */
export const copyAndTell = (text: string) =>
  copyText(text).then(
    () => showToast({ title: '复制成功', icon: 'success' }),
    () => showToast('复制失败'),
  )
