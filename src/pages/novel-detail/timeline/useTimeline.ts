import { ref } from 'vue'
import type { PlotLineKind } from '@/api/records/plot-line'
import { allKinds } from '../plot-lines/line-kinds'
import type { usePlotLines } from '../plot-lines/usePlotLines'
import { useLineEvents, type LineEvents } from './useLineEvents'
import { useUpgrade } from './useUpgrade'

/** The events along the plot lines of a novel, and the upgrade that finds them in older chapters. */
export function useTimeline(novelId: string, plotLines: ReturnType<typeof usePlotLines>) {
  const loading = ref(false)
  const kind = ref<PlotLineKind>('main')
  const events = Object.fromEntries(allKinds.map((kind) => [kind, useLineEvents(kind, plotLines)])) as Record<
    PlotLineKind,
    LineEvents
  >

  async function loadLines() {
    loading.value = true
    await plotLines.reload()
    loading.value = false
    void events[kind.value].load()
  }
  const upgrade = useUpgrade(novelId, loadLines)

  async function reload() {
    loading.value = true
    await upgrade.refresh()
    await loadLines()
  }

  function openKind(next: PlotLineKind) {
    if (next === kind.value) return
    kind.value = next
    void events[next].load()
  }

  return { loading, kind, events, upgrade, reload, openKind }
}
