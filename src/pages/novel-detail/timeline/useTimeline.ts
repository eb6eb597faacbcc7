import { ref } from 'vue'
import type { PlotLineKind } from '@/api/records/plot-line'
import { allKinds } from '../plot-lines/line-kinds'
import type { usePlotLines } from '../plot-lines/usePlotLines'
import { useLineTimeline, type LineTimeline } from './useLineTimeline'
import { useTimelineUpgrade } from './useTimelineUpgrade'

/**
 * The timeline tab of a novel, with the events of each plot line. Older novels have no events yet: `upgrade` lets the
 * service extract them from the chapters.
 */
export function useTimeline(novelId: string, plotLines: ReturnType<typeof usePlotLines>) {
  const loading = ref(false)
  const currentKind = ref<PlotLineKind>('main')
  const timelineByKind = Object.fromEntries(
    allKinds.map((kind) => [kind, useLineTimeline(kind, plotLines)]),
  ) as Record<PlotLineKind, LineTimeline>

  async function loadLines() {
    loading.value = true
    await plotLines.reload()
    loading.value = false
    void timelineByKind[currentKind.value].load()
  }
  const upgrade = useTimelineUpgrade(novelId, loadLines)

  async function loadTimeline() {
    loading.value = true
    await upgrade.refresh()
    await loadLines()
  }

  function openKind(next: PlotLineKind) {
    if (next === currentKind.value) return
    currentKind.value = next
    void timelineByKind[next].load()
  }

  return { loading, currentKind, timelineByKind, upgrade, loadTimeline, openKind }
}
