import { ref } from 'vue'
import { api } from '@/api'
import type { Article } from '@/api/records/article'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { replyText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { articleIn } from './article-reply'

export function useArticle(articleId: string) {
  const article = ref<Article | null>(null)
  const loading = ref(false)
  /** It may well exist, but could not be asked for. */
  const failed = ref(false)

  /** An article that is shown already stays until the new one is here. */
  async function loadArticle() {
    if (!articleId) return
    loading.value = true
    const sent = await api.getArticleDetail(articleId).catch(goneReply)
    // A reply that nobody can read is as good as none.
    const reply = typeof sent === 'object' ? sent : null
    const found = reply && articleIn(reply)
    failed.value = !reply
    if (found) article.value = found
    else if (reply) showToast({ title: replyText(reply, '文章不存在或未通过审核'), duration: 3000 })
    else showToast({ title: '网络中断，请重试', duration: 2000 })
    loading.value = false
  }
  void loadArticle()

  function countComments(change: 1 | -1) {
    if (article.value)
      article.value.comment_count = Math.max(0, (Number(article.value.comment_count) || 0) + change)
  }

  return { article, loading, failed, loadArticle, countComments }
}

/** The only failed request that a retry cannot mend. */
const goneReply = ({ response }: ApiError) => (response?.status === 404 ? (response.data as ApiReply) : null)
