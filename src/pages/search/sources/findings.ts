import { computed, reactive, ref, shallowRef } from 'vue'
import type { SearchResultItem, SourceKind } from './search-result-item'
import { readSource } from './sources'

/** After this long the sources that have answered are shown without the others. */
const patience = 1000

interface Reading {
  kind: SourceKind
  page: number
  cursor: string
  hasMore: boolean
  error: string
}

export type Findings = ReturnType<typeof findIn>

/**
 * What several sources hold for one text, read side by side and page by page. A new search gets findings of its own:
 * whatever still arrives for the old ones changes nothing that is on the screen.
 */
export function findIn(
  kinds: readonly SourceKind[],
  text: string,
  { size, pages = Infinity }: { size: number; pages?: number },
) {
  const readings = reactive(
    kinds.map((kind): Reading => ({ kind, page: 1, cursor: '', hasMore: true, error: '' })),
  )
  const items = shallowRef<SearchResultItem[]>([])
  const loading = ref(false)
  /** The end of the list was reached while a slow source kept the next page waiting. */
  let isAwaited = false

  const failed = computed(() => readings.filter(({ error }) => error))
  const unfinished = computed(() => readings.filter(({ hasMore, error }) => hasMore && !error))
  const failedCalls = computed(() => failed.value.find(({ kind }) => kind === 'calls'))
  /** Nothing goes on while calls for submissions are missing; what other sources owe can wait for the end. */
  const hasMore = computed(() => unfinished.value.length > 0 && !failedCalls.value)

  /** Why something is missing: in the source's own words where it is the only one, or calls for submissions. */
  const error = computed(() => {
    if (hasMore.value || !failed.value.length) return ''
    if (readings.length === 1) return readings[0].error
    return (failed.value.length < readings.length && failedCalls.value?.error) || '加载失败'
  })

  async function read(reading: Reading) {
    const answer = await readSource(reading.kind, { ...reading, text, size })
    reading.error = answer.error
    if (answer.error) return []
    const known = new Set(items.value.map(({ _id }) => _id))
    const fresh = answer.items.filter(({ _id }) => !known.has(_id) && known.add(_id))
    // A list that only repeats itself has nothing more to give.
    reading.hasMore = answer.hasMore && fresh.length > 0 && reading.page < pages
    reading.page++
    reading.cursor = answer.cursor
    return fresh
  }

  /** In the order of the sources, whichever answers first; those that take long come behind. */
  async function ask(asked: Reading[]) {
    if (loading.value || !asked.length) return
    loading.value = true
    const arrived = asked.map((): SearchResultItem[] => [])
    let isLate = false
    const show = () => {
      items.value = [...items.value, ...arrived.flatMap((found) => found.splice(0))]
    }
    const timer = setTimeout(() => {
      isLate = true
      show()
    }, patience)
    await Promise.all(
      asked.map(async (reading, place) => {
        arrived[place] = await read(reading)
        if (isLate) show()
      }),
    )
    clearTimeout(timer)
    show()
    loading.value = false
    if (isAwaited) void loadMore()
  }

  async function loadMore() {
    isAwaited = loading.value && items.value.length > 0
    if (hasMore.value) await ask(unfinished.value)
  }

  return reactive({
    text,
    items,
    loading,
    hasMore,
    error,
    /** The next page; at first the first one. */
    loadMore,
    /** Asks those that failed once more for what is missing. */
    retry: () => ask(failed.value),
  })
}
