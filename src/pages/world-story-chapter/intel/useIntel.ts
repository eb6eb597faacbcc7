import { computed, ref, shallowRef, type Ref } from 'vue'
import type { ChapterCharacter, WorldChapterIntel } from '@/api/records/world-story'
import { parseRecord } from '@/api/replies'
import type { EditorText } from '@/components/editor/useEditorText'
import { showPageTip } from '../show-page-tip'
import { fillIntelPortraits } from './fill-portraits'

/** What the service has read out of the text in the editor. */
export function useIntel(
  { pendingIntel: intel }: EditorText<WorldChapterIntel>,
  cast: Ref<ChapterCharacter[]>,
) {
  /** Words charged for the text. */
  const wordCost = ref(0)
  const intelButtonVisible = ref(false)
  const panelOpen = ref(false)
  /** Of the last progress sync, until it is saved. */
  const syncedIntel = shallowRef<WorldChapterIntel | null>(null)
  const isSynced = computed(() => syncedIntel.value !== null && syncedIntel.value === intel.value)

  /** JSON text or a record; null for what cannot be read. */
  function readIntel(value: unknown): WorldChapterIntel | null {
    const record = parseRecord(value)
    return record ? fillIntelPortraits(record, cast.value) : null
  }

  function openIntelPanel() {
    // The cast may have come later.
    if (readIntel(intel.value)) panelOpen.value = true
    else showPageTip('暂无章节情报')
  }

  /** The text keeps its own until the next save, run or version. */
  function takeSynced(found: WorldChapterIntel) {
    intel.value = syncedIntel.value = found
    intelButtonVisible.value = true
  }

  function settle(saved: WorldChapterIntel | null) {
    if (syncedIntel.value === saved) syncedIntel.value = null
  }

  return {
    intel,
    wordCost,
    intelButtonVisible,
    panelOpen,
    isSynced,
    readIntel,
    openIntelPanel,
    takeSynced,
    settle,
  }
}
