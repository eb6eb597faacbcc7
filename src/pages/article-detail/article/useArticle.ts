import { ref } from 'vue'
import { api } from '@/api'
import { isNotRefused, outcomeOf } from '@/api/outcomes'
import { describeLoadFailure } from '@/api/load-failure'
import type { Article } from '@/api/records/article'
import { numberOrZero } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import { articleIn } from './article-reply'

export function useArticle(articleId: string) {
  const article = ref<Article | null>(null)
  const loading = ref(false)
  const loadFailure = ref({ reason: '', isFinal: true })

  /** Loads the article, or loads it again. The old text stays on the screen until the new one has arrived. */
  async function loadArticle() {
    if (!articleId) return
    loading.value = true
    const outcome = await outcomeOf(api.getArticleDetail(articleId))
    // An unreadable reply counts as a failed request, which can be retried. A successful reply without an article
    // means that the article does not exist.
    const found = articleIn(Object(outcome))
    const { reason, isFinal } = describeLoadFailure(outcome)
    if (found) article.value = found
    else reportLoadFailure({ reason, isFinal: isFinal || isNotRefused(outcome) })
    loading.value = false
  }

  function reportLoadFailure({ reason, isFinal }: typeof loadFailure.value) {
    loadFailure.value = { reason, isFinal }
    if (isFinal) showToast({ title: reason || '文章不存在或未通过审核', duration: 3000 })
    // If no article is on the screen, the page itself shows why loading has failed. A toast is only needed if an
    // article is already visible, or if the service has given no reason.
    else if (article.value || !reason) showToast({ title: reason || '网络中断，请重试', duration: 2000 })
  }
  void loadArticle()
  // After a login, this also loads whether the user has liked the article.
  onAppEvent('loginSuccess', loadArticle)

  function changeCommentCount(change: 1 | -1) {
    if (article.value)
      article.value.comment_count = Math.max(0, numberOrZero(article.value.comment_count) + change)
  }

  return { article, loading, loadFailure, loadArticle, changeCommentCount }
}
