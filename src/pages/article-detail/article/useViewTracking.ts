import { useTimeoutFn } from '@vueuse/core'
import { watch, type Ref } from 'vue'
import { api } from '@/api'
import type { Article } from '@/api/records/article'
import { numberOrZero } from '@/api/replies'
import { usePage } from '@/platform/page-hooks'
import { getStorage } from '@/platform/storage'
import { minorModeState } from '@/shell/youth-mode/state'

const viewDurationMs = 3000

/**
 * Reports a view of the article, which the service uses for recommendations. The article has to be visible for three
 * seconds without a break.
 */
export function useViewTracking(article: Ref<Article | null>) {
  const { isPageVisible } = usePage()
  let tokenAtStart = ''
  let recorded = 0
  const articleId = () => numberOrZero(article.value?.id)

  const { start, stop } = useTimeoutFn(
    () => {
      if (minorModeState.on || getStorage('token') !== tokenAtStart) return
      recorded = articleId()
      const view = {
        content_type: 'article',
        content_id: recorded,
        action: 'view',
        duration_ms: viewDurationMs,
      }
      api.recordRecommendInteraction(view).catch(() => {})
    },
    viewDurationMs,
    { immediate: false },
  )

  function scheduleArticleView() {
    stop()
    tokenAtStart = getStorage('token')
    const isNew = articleId() && articleId() !== recorded
    if (isPageVisible.value && isNew && tokenAtStart && !minorModeState.on) start()
  }
  watch([isPageVisible, article], scheduleArticleView)
}
