import { showToast } from '@/platform/dialogs'
import { copyText } from '@/platform/system'

/** Onto the clipboard. Resolves with whether it got there, which the user reads. */
export async function copyWithToast(text: string): Promise<boolean> {
  const isCopied = await copyText(text).then(
    () => true,
    () => false,
  )
  showToast(isCopied ? { title: '复制成功', icon: 'success' } : '复制失败')
  return isCopied
}
