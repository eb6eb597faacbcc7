import { useDocumentVisibility, useTimeoutFn } from '@vueuse/core'
import { watch } from 'vue'
import { usePage } from '@/platform/page-hooks'
import { writingV2Request } from '../../../request'
import { session } from '../../../session'
import type { Manuscript } from '../manuscript'
import { storeSeenManuscript } from './seen'

/** A card that is visible for a shorter time was only swiped past, and does not count as seen. */
const minViewTimeMs = 650

/** Reports the manuscripts that the reader has seen, so that the service recommends others the next time. */
export function useSeenMarks(shownRow: () => Manuscript | undefined) {
  const visibility = useDocumentVisibility()
  const page = usePage()
  const markedIds = new Set<string>()

  const { start: queueReelView, stop: cancelReelView } = useTimeoutFn(
    (id: unknown) => {
      markedIds.add(String(id))
      storeSeenManuscript(Number(id))
      if (session.token) writingV2Request('manuscript_seen', {}, { post_id: id }).catch(() => {})
    },
    minViewTimeMs,
    { immediate: false },
  )
  const viewedId = () =>
    page.isPageVisible.value && visibility.value === 'visible' ? shownRow()?.id : undefined
  watch(viewedId, (id) => {
    cancelReelView()
    if (id && !markedIds.has(String(id))) queueReelView(id)
  })
}
