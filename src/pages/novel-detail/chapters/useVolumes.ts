import { computed, onScopeDispose, ref } from 'vue'
import { api } from '@/api'
import { tryThreeTimes } from '@/api/auto-retry'
import type { NovelChapter, NovelVolume } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { afterNextPaint } from '@/platform/after-paint'
import type { Chapters } from './useChapters'
import { useVolumeChanges } from './useVolumeChanges'

/** The volumes of a novel, the newest first, and the chapters in each of them. */
export function useVolumes(novelId: string, chapters: Chapters) {
  const { sortedChapters, loadVolumeChapters } = chapters
  const {
    rows,
    status,
    empty: hasNoVolumes,
    error,
    loading,
    ...volumeList
  } = usePagedList<NovelVolume>(() => tryThreeTimes(() => api.getVolumes({ novel_id: novelId })), {
    pageSize: Infinity,
  })
  const sortedVolumes = computed(() => [...rows.value].reverse())
  const expandedVolumeId = ref<Id>()
  const isExpanded = ({ id }: NovelVolume) => isSameId(id, expandedVolumeId.value)

  /**
   * The chapters of each volume, by its id. Chapters without a volume are `loose`, and so are those whose volume was
   * deleted.
   */
  const chaptersByVolume = computed(() => {
    const volumes = new Map<string, NovelChapter[]>(rows.value.map(({ id }) => [String(id), []]))
    const loose: NovelChapter[] = []
    for (const chapter of sortedChapters.value)
      (volumes.get(String(chapter.volume_id)) ?? loose).push(chapter)
    return { volumes, loose }
  })
  const looseChapters = computed(() => chaptersByVolume.value.loose)
  const chaptersIn = ({ id }: NovelVolume) => chaptersByVolume.value.volumes.get(String(id)) ?? []

  /**
   * Loads the volumes, and then the chapters of each volume.
   *
   * If the chapter list is being loaded at the same time, pass its promise as `chaptersLoad`. Only chapters that are
   * already in the list can be assigned to a volume, so this function waits for them.
   */
  async function loadVolumes(chaptersLoad?: Promise<unknown>) {
    await volumeList.reload()
    await chaptersLoad
    if (loading.value || error.value) return
    if (!sortedVolumes.value.some(isExpanded)) expandedVolumeId.value = sortedVolumes.value[0]?.id
    void reloadAllVolumeChapters()
  }

  let newestReload = 0
  onScopeDispose(() => newestReload++, true)

  /**
   * Loads the chapters of each volume, one volume after another. Until the reply for a volume arrives, the volume
   * shows the chapters that have its `volume_id` in the chapter list.
   */
  async function reloadAllVolumeChapters() {
    const thisReload = ++newestReload
    // First let the page show the list of all chapters. Processing the replies for each volume would delay that.
    await new Promise<void>((resolve) => afterNextPaint(resolve))
    for (const { id } of sortedVolumes.value) {
      if (thisReload !== newestReload) return
      await loadVolumeChapters(id)
    }
  }

  function toggle(volume: NovelVolume) {
    expandedVolumeId.value = isExpanded(volume) ? undefined : volume.id
    if (isExpanded(volume)) void loadVolumeChapters(volume.id)
  }

  return {
    sortedVolumes,
    status,
    hasNoVolumes,
    looseChapters,
    chaptersIn,
    isExpanded,
    loadVolumes,
    toggle,
    ...useVolumeChanges(novelId, chapters, {
      all: () => (rows.value.length || hasNoVolumes.value ? rows.value : null),
      reload: loadVolumes,
      removeRow: volumeList.removeRow,
      isGoneAfterRefresh: volumeList.isGoneAfterRefresh,
    }),
  }
}
