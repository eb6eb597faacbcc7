import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import type { PlotLineKind, PlotLine, PlotLineEvent } from '@/api/records/plot-line'
import type { Id } from '@/api/records/reply'
import { isSameId, numberOrZero } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import type { usePlotLines } from '../plot-lines/usePlotLines'

const eventCount = (line?: PlotLine) => (line ? numberOrZero(line.event_count) : -1)

/**
 * Returns the plot line whose events are shown. For `main` this is the line with the most events, for other kinds the
 * line that the user has chosen, or else the first.
 */
function lineToShow(kind: PlotLineKind, lines: PlotLine[], chosen: Id | undefined) {
  if (kind === 'main')
    return lines.reduce<PlotLine | undefined>(
      (busiest, line) => (eventCount(line) > eventCount(busiest) ? line : busiest),
      undefined,
    )
  return lines.find(({ id }) => isSameId(id, chosen)) ?? lines[0]
}

/**
 * The events of one plot line. A novel can have several plot lines of the same `kind`, but only one of them is shown
 * at a time.
 */
export function useLineTimeline(kind: PlotLineKind, { lines }: ReturnType<typeof usePlotLines>) {
  const chosenLineId = ref<Id>()
  const line = computed(() => lineToShow(kind, lines.value[kind], chosenLineId.value))
  let loadedLineId: Id | undefined

  const list = reactive(
    usePagedList<PlotLineEvent>(({ page }) => api.getPlotLineEvents(line.value!.id, page), {
      pageSize: 10,
      readRows: ({ events }) => events,
    }),
  )

  /**
   * Loads the events of the selected plot line. The events of another plot line disappear at once. If the same plot
   * line is loaded again, its old events stay until the new ones arrive.
   */
  function load() {
    if (!line.value) return
    const isSame = isSameId(loadedLineId, line.value.id)
    // Keep this plot line selected. Otherwise a new plot line that the service lists first would be selected instead.
    loadedLineId = chosenLineId.value = line.value.id
    return isSame ? list.refresh() : list.clearAndReload()
  }

  function chooseLine(id: Id) {
    chosenLineId.value = id
    return load()
  }

  return { line, list, load, chooseLine }
}

export type LineTimeline = ReturnType<typeof useLineTimeline>
