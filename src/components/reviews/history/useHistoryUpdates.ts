import { computed, watch, type Ref } from 'vue'
import type { GenerationHistoryItem } from '@/api/records/generation'
import { usePoll } from '@/composables/usePoll'
import { usePage } from '@/platform/page-hooks'

interface HistoryList {
  rows: GenerationHistoryItem[]
  refresh: () => Promise<void>
}

const intervalMs = 5000

/**
 * Loads the open history of a text again every few seconds until AI has finished all versions in it. AI may still be
 * writing a version after the app has lost the connection.
 */
export function useHistoryUpdates(
  isHistoryOpen: Ref<boolean>,
  list: HistoryList,
  isUnfinished: (version: GenerationHistoryItem) => boolean,
) {
  const { isPageVisible } = usePage()
  const showsUnfinished = computed(
    () => isHistoryOpen.value && isPageVisible.value && list.rows.some(isUnfinished),
  )
  const { start, stop } = usePoll(list.refresh, {
    handleReply: () => false,
    intervalMs,
    delayMs: intervalMs,
  })
  watch(showsUnfinished, (isWaiting) => (isWaiting ? void start() : stop()))
}
