import { computed, onScopeDispose, ref, type Ref } from 'vue'
import { retryFailedImages } from '@/composables/useFailedImages'
import { showToast } from '@/platform/dialogs'
import { getStorage } from '@/platform/storage'
import { newRefreshSeed } from '@/view-modules/feed/refresh-history'
import type { HomeRow } from '@/view-modules/feed/rows'

export interface Load {
  kind: 'first' | 'refresh' | 'more'
  seed: string
  /** False once a newer load has begun, or another user has signed in. */
  isCurrent: () => boolean
}

/** One of the lists that a feed is made of. */
export interface FeedSource {
  /** Resolves with what puts the reply on the screen; rejects when there is nothing to put there. */
  ask: (load: Load) => Promise<() => void>
  /** What the reader is told when it fails; of an ornament nothing. */
  failure?: string
}

interface FeedOptions {
  rows: Readonly<Ref<HomeRow[]>>
  hasMore: Readonly<Ref<boolean>>
  sourcesOf: (kind: Load['kind'], seed: string) => FeedSource[]
  /** Called before more rows join those on the screen: the first ones stay where they are, or all of them. */
  keepPlaces?: (count?: number) => void
  onLoaded?: () => void
}

/** Lists that come within so many milliseconds are shown together. Later ones join what nobody has read yet. */
const patience = 300
/** Shorter, a refresh looks as if nothing had happened. */
const shortestRefresh = 350
const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

/**
 * A feed made of several lists, which are asked for side by side. What arrives is shown; a refresh takes the place of
 * the old rows in one go. A list that fails costs only its own rows, and is asked again by `retry`.
 */
export function useFeed({ rows, hasMore, sourcesOf, keepPlaces, onLoaded }: FeedOptions) {
  const busy = ref(false)
  const refreshing = ref(false)
  const error = ref('')
  let newest = 0
  let countRead = (): number | undefined => undefined
  let retryFailed = () => {}
  onScopeDispose(() => newest++)

  async function load(kind: Load['kind'], seed: string, sources: FeedSource[]) {
    const own = ++newest
    const token = getStorage('token')
    const isCurrent = () => own === newest && getStorage('token') === token
    const failed: FeedSource[] = []
    const arrived: (() => void)[] = []
    let isShown = false
    busy.value = true
    error.value = ''
    // A request takes a slow phone as long as a frame; the reader is scrolling.
    if (kind === 'more') await wait(0)

    function show() {
      if (!arrived.length || !isCurrent()) return
      if (isShown) keepPlaces?.(countRead())
      isShown = true
      arrived.splice(0).forEach((put) => put())
      if (kind !== 'more') retryFailedImages()
    }
    async function ask(source: FeedSource) {
      try {
        arrived.push(await source.ask({ kind, seed, isCurrent }))
      } catch {
        failed.push(source)
        return
      }
      if (isShown) show()
      else if (kind !== 'refresh' && arrived.length === 1) setTimeout(show, patience)
    }
    await Promise.all([...sources.map(ask), kind === 'refresh' && wait(shortestRefresh)])
    if (!isCurrent()) return

    show()
    setTimeout(() => onLoaded?.())
    const text = failed.find(({ failure }) => failure)?.failure ?? ''
    if (kind === 'refresh' && text && rows.value.length) showToast('部分内容刷新失败，请重试')
    else error.value = text
    retryFailed = () => continueWith(kind === 'refresh' ? 'first' : kind, seed, failed)
    busy.value = false
    refreshing.value = false
  }

  function continueWith(kind: Load['kind'], seed: string, sources: FeedSource[]) {
    keepPlaces?.()
    return load(kind, seed, sources)
  }

  function begin(kind: 'first' | 'refresh') {
    const seed = newRefreshSeed()
    return load(kind, seed, sourcesOf(kind, seed))
  }
  void begin('first')

  return {
    rows,
    busy,
    refreshing,
    error,
    canLoadMore: computed(() => hasMore.value && !busy.value && !error.value),
    /** Whoever draws the rows knows how many of them have been in sight. */
    followReader: (count: typeof countRead) => void (countRead = count),
    loadMore: () => void continueWith('more', '', sourcesOf('more', '')),
    retry: () => retryFailed(),
    refresh() {
      refreshing.value = true
      void begin('refresh')
    },
  }
}

export type Feed = ReturnType<typeof useFeed>
