import { useDocumentVisibility, useTimeoutFn } from '@vueuse/core'
import { watch } from 'vue'
import { usePage } from '@/platform/page-hooks'
import { writingV2Request } from '../../../request'
import { session } from '../../../session'
import type { Manuscript } from '../manuscript'
import { writingManuscriptHistory } from './seen'

/** So long does nobody look at what they only pass. */
const glance = 650

/** Whoever has looked at a manuscript is shown others first. */
export function useSeenMarks(shown: () => Manuscript | undefined) {
  const visibility = useDocumentVisibility()
  const page = usePage()
  const marked = new Set<string>()

  const { start, stop } = useTimeoutFn(
    (id: unknown) => {
      marked.add(String(id))
      writingManuscriptHistory(Number(id))
      if (session.token) writingV2Request('manuscript_seen', {}, { post_id: id }).catch(() => {})
    },
    glance,
    { immediate: false },
  )
  const looksAt = () => (page.isPageVisible.value && visibility.value === 'visible' ? shown()?.id : undefined)
  watch(looksAt, (id) => {
    stop()
    if (id && !marked.has(String(id))) start(id)
  })
}
