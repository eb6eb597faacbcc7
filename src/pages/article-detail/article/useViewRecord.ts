import { useTimeoutFn } from '@vueuse/core'
import { watch, type Ref } from 'vue'
import { api } from '@/api'
import type { Article } from '@/api/records/article'
import { numberOrZero } from '@/api/replies'
import { usePage } from '@/platform/page-hooks'
import { getStorage } from '@/platform/storage'
import { minorModeState } from '@/shell/youth-mode/state'

const duration = 3000

/** Tells the service once what its reader has had before their eyes for three seconds on end. */
export function useViewRecord(article: Ref<Article | null>) {
  const { isPageVisible: shown } = usePage()
  let token = ''
  let recorded = 0
  const articleId = () => numberOrZero(article.value?.id)

  const { start, stop } = useTimeoutFn(
    () => {
      if (minorModeState.on || getStorage('token') !== token) return
      recorded = articleId()
      const view = { content_type: 'article', content_id: recorded, action: 'view', duration_ms: duration }
      api.recordRecommendInteraction(view).catch(() => {})
    },
    duration,
    { immediate: false },
  )

  watch([shown, article], () => {
    stop()
    token = getStorage('token')
    const isNew = articleId() && articleId() !== recorded
    if (shown.value && isNew && token && !minorModeState.on) start()
  })
}
