import { showToast } from '@/platform/dialogs'
import { copyText } from '@/platform/system'

export async function copyWithToast(text: string): Promise<boolean> {
  const isCopied = await copyText(text).then(
    () => true,
    () => false,
  )
  showToast(isCopied ? { title: '复制成功', icon: 'success' } : '复制失败')
  return isCopied
}
