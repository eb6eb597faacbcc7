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
  const missing = ref({ reason: '', isFinal: true })

  /** An article that is shown already stays until the new one is here. */
  async function loadArticle() {
    if (!articleId) return
    loading.value = true
    const outcome = await outcomeOf(api.getArticleDetail(articleId))
    // A reply that nobody can read is as good as none. One that brings nothing says that there is no article.
    const found = articleIn(Object(outcome))
    const { reason, isFinal } = describeLoadFailure(outcome)
    if (found) article.value = found
    else tellMissing({ reason, isFinal: isFinal || isNotRefused(outcome) })
    loading.value = false
  }

  function tellMissing({ reason, isFinal }: typeof missing.value) {
    missing.value = { reason, isFinal }
    if (isFinal) showToast({ title: reason || '文章不存在或未通过审核', duration: 3000 })
    // Otherwise the page says it, where it has nothing else to show.
    else if (article.value || !reason) showToast({ title: reason || '网络中断，请重试', duration: 2000 })
  }
  void loadArticle()
  // What its reader likes and keeps is asked for with it.
  onAppEvent('loginSuccess', loadArticle)

  function countComments(change: 1 | -1) {
    if (article.value)
      article.value.comment_count = Math.max(0, numberOrZero(article.value.comment_count) + change)
  }

  return { article, loading, missing, loadArticle, countComments }
}
