import { ref } from 'vue'
import { api } from '@/api'
import { replyData } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { copyText } from '@/platform/system'
import { WEBSITE_ORIGIN } from '@/shell/link-router'

export function useShare(articleId: string) {
  const isShareSheetOpen = ref(false)
  const shareLink = ref('')

  /**
   * Opens the share sheet at once with the usual address of the article. It is replaced if the service returns a link
   * of its own.
   */
  async function openShareSheet() {
    shareLink.value = `${WEBSITE_ORIGIN}/article/${articleId}`
    isShareSheetOpen.value = true
    const reply = await api.shareArticle(articleId).catch(() => null)
    const address = reply?.success && replyData(reply).share_url
    if (address) shareLink.value = absoluteUrl(address)
  }

  async function copyShareText(title: string) {
    const lines = [
      '📖 推荐一篇好文章给你',
      `《${title}》`,
      `✨ 点击阅读：${shareLink.value}`,
      '来自「Quillmere」APP',
    ]
    try {
      await copyText(lines.join('\n\n'))
    } catch {
      return showToast('复制失败')
    }
    showToast({ title: '已复制分享文案', icon: 'success' })
    isShareSheetOpen.value = false
  }

  return { isShareSheetOpen, shareLink, openShareSheet, copyShareText }
}

const absoluteUrl = (address: string) =>
  address.startsWith('http') ? address : `${WEBSITE_ORIGIN}/${address.replace(/^\//, '')}`
