import { computed, onScopeDispose, ref } from 'vue'
import { api } from '@/api'
import { threeTries } from '@/api/auto-retry'
import type { NovelChapter, NovelVolume } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { afterNextPaint } from '@/platform/after-paint'
import type { Chapters } from './useChapters'
import { useVolumeChanges } from './useVolumeChanges'

/** The volumes, the newest first, and the chapters in them. */
export function useVolumes(novelId: string, chapters: Chapters) {
  const { inOrder, reloadVolume } = chapters
  const { rows, status, empty, error, loading, ...stored } = usePagedList<NovelVolume>(
    () => threeTries(() => api.getVolumes({ novel_id: novelId })),
    { pageSize: Infinity },
  )
  const list = computed(() => [...rows.value].reverse())
  const expandedVolumeId = ref<Id>()
  const isExpanded = ({ id }: NovelVolume) => isSameId(id, expandedVolumeId.value)

  /** Every chapter stands in one place, also when its volume is gone. */
  const places = computed(() => {
    const volumes = new Map<string, NovelChapter[]>(rows.value.map(({ id }) => [String(id), []]))
    const loose: NovelChapter[] = []
    for (const chapter of inOrder.value) (volumes.get(String(chapter.volume_id)) ?? loose).push(chapter)
    return { volumes, loose }
  })
  const looseChapters = computed(() => places.value.loose)
  const chaptersIn = ({ id }: NovelVolume) => places.value.volumes.get(String(id)) ?? []

  /** What is in them is asked for once the novel's own chapters are there, to which it gives their places. */
  async function reload(chaptersAreThere?: Promise<unknown>) {
    await stored.reload()
    await chaptersAreThere
    if (loading.value || error.value) return
    if (!list.value.some(isExpanded)) expandedVolumeId.value = list.value[0]?.id
    void reloadContents()
  }

  let newestRound = 0
  onScopeDispose(() => newestRound++, true)

  /** One volume after another: the novel's own list of chapters tells what is in them until then. */
  async function reloadContents() {
    const round = ++newestRound
    // Read meanwhile, their replies would hold up the drawing of the chapters.
    await new Promise<void>((resolve) => afterNextPaint(resolve))
    for (const { id } of list.value) {
      if (round !== newestRound) return
      await reloadVolume(id)
    }
  }

  function toggle(volume: NovelVolume) {
    expandedVolumeId.value = isExpanded(volume) ? undefined : volume.id
    if (isExpanded(volume)) void reloadVolume(volume.id)
  }

  return {
    list,
    status,
    empty,
    looseChapters,
    chaptersIn,
    isExpanded,
    reload,
    toggle,
    ...useVolumeChanges(novelId, chapters, {
      all: () => (rows.value.length || empty.value ? rows.value : null),
      reload,
      drop: stored.remove,
      lacks: stored.isGoneAfterRefresh,
    }),
  }
}
