import { useTimeoutFn } from '@vueuse/core'
import { watch, type Ref } from 'vue'
import { api } from '@/api'
import type { Article } from '@/api/records/article'
import { numberOrZero } from '@/api/replies'
import { usePage } from '@/platform/page-hooks'
import { getStorage } from '@/platform/storage'
import { youthModeState } from '@/shell/youth-mode/state'

const viewDurationMs = 3000

/**
 * Reports a view of the article, which the service uses for recommendations. The article has to be visible for three
 * seconds without a break.
 */
export function useViewTracking(article: Ref<Article | null>) {
  const { isPageVisible } = usePage()
  let tokenAtStart = ''
  let recordedId = 0
  const articleId = () => numberOrZero(article.value?.id)

  const { start, stop } = useTimeoutFn(
    () => {
      if (youthModeState.on || getStorage('token') !== tokenAtStart) return
      recordedId = articleId()
      const view = {
        content_type: 'article',
        content_id: recordedId,
        action: 'view',
        duration_ms: viewDurationMs,
      }
      api.recordRecommendInteraction(view).catch(() => {})
    },
    viewDurationMs,
    { immediate: false },
  )

  watch([isPageVisible, article], () => {
    stop()
    tokenAtStart = getStorage('token')
    const isNew = articleId() && articleId() !== recordedId
    if (isPageVisible.value && isNew && tokenAtStart && !youthModeState.on) start()
  })
}
