import { showToast } from '@/platform/dialogs'
import { copyText } from '@/platform/system'

/** Copies a text to the clipboard and shows a toast with the outcome. Returns whether the text was copied. */
export async function copyWithToast(text: string): Promise<boolean> {
  const isCopied = await copyText(text).then(
    () => true,
    () => false,
  )
  showToast(isCopied ? { title: '复制成功', icon: 'success' } : '复制失败')
  return isCopied
}
