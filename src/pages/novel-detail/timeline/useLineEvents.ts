import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import type { PlotLineKind, PlotLine, PlotLineEvent } from '@/api/records/plot-line'
import type { Id } from '@/api/records/reply'
import { isSameId, numberOrZero } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import type { usePlotLines } from '../plot-lines/usePlotLines'

const eventsOf = (line?: PlotLine) => (line ? numberOrZero(line.event_count) : -1)

/** The busiest of the main lines; of the others the one that the author has chosen, at first the first. */
function lineToShow(kind: PlotLineKind, lines: PlotLine[], chosen: Id | undefined) {
  if (kind === 'main')
    return lines.reduce<PlotLine | undefined>(
      (busiest, line) => (eventsOf(line) > eventsOf(busiest) ? line : busiest),
      undefined,
    )
  return lines.find(({ id }) => isSameId(id, chosen)) ?? lines[0]
}

/** The events of one kind of line, of one line at a time. */
export function useLineEvents(kind: PlotLineKind, { lines }: ReturnType<typeof usePlotLines>) {
  const chosen = ref<Id>()
  const line = computed(() => lineToShow(kind, lines.value[kind], chosen.value))
  let shown: Id | undefined

  const list = reactive(
    usePagedList<PlotLineEvent>(({ page }) => api.getPlotLineEvents(line.value!.id, page), {
      pageSize: 10,
      rows: ({ events }) => events,
    }),
  )

  /** The events of another line would mislead; those of the same one stay, as far as they were read. */
  function load() {
    if (!line.value) return
    const isSame = isSameId(shown, line.value.id)
    // Chosen, too: the service may list a new one first.
    shown = chosen.value = line.value.id
    return isSame ? list.refresh() : list.clearAndReload()
  }

  function choose(id: Id) {
    chosen.value = id
    return load()
  }

  return { line, list, load, choose }
}

export type LineEvents = ReturnType<typeof useLineEvents>
