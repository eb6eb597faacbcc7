import { computed, ref, shallowRef, type Ref } from 'vue'
import type { CastMember, WorldChapterIntel } from '@/api/records/world-story'
import { parseRecord } from '@/api/replies'
import type { EditorText } from '@/components/editor/useEditorText'
import { showPageTip } from '../show-dismissible-alert'
import { fillIntelPortraits } from './fill-portraits'

/** The intel (情报) of a chapter: what AI has found in its text about the plot, relations and new memories. */
export function useIntel({ pendingIntel: intel }: EditorText<WorldChapterIntel>, cast: Ref<CastMember[]>) {
  /** The credits that the user has paid for the chapter's text, which AI has written. */
  const wordCost = ref(0)
  const intelButtonVisible = ref(false)
  const panelOpen = ref(false)
  /**
   * The result of the last sync, in which AI has read the edited text again. Null once the user has saved the
   * chapter.
   */
  const syncedIntel = shallowRef<WorldChapterIntel | null>(null)
  const isSynced = computed(() => syncedIntel.value !== null && syncedIntel.value === intel.value)

  /**
   * Parses what AI has found in a chapter, given as a record or as JSON text, and adds portraits to its characters.
   * Returns null if the value cannot be parsed.
   */
  function readIntel(value: unknown): WorldChapterIntel | null {
    const record = parseRecord(value)
    return record ? fillIntelPortraits(record, cast.value) : null
  }

  function openIntelPanel() {
    // The characters of the chapter may have loaded later than the intel. Their portraits were missing in the intel
    // then, so `readIntel` adds them now.
    if (readIntel(intel.value)) panelOpen.value = true
    else showPageTip('暂无章节情报')
  }

  /**
   * Shows the result of a sync, in which AI has read the edited text again. The next save sends this result to the
   * service together with the text.
   */
  function showSyncedIntel(found: WorldChapterIntel) {
    intel.value = syncedIntel.value = found
    intelButtonVisible.value = true
  }

  function markSaved(saved: WorldChapterIntel | null) {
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
    showSyncedIntel,
    markSaved,
  }
}
