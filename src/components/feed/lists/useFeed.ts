import { computed, onScopeDispose, ref, type Ref } from 'vue'
import { retryFailedImages } from '@/composables/useFailedImages'
import { showToast } from '@/platform/dialogs'
import { getStorage } from '@/platform/storage'
import { newRefreshSeed } from '@/view-modules/feed/refresh-history'
import type { HomeRow } from '@/view-modules/feed/rows'

export interface LoadOptions {
  kind: 'first' | 'refresh' | 'more'
  seed: string
  /** Returns false if a newer load has begun, or if another user has signed in. */
  isCurrent: () => boolean
}

/** The feed mixes the rows of several lists, such as articles and pinned posts. This is one of these lists. */
export interface FeedList {
  /** Loads the list, and resolves with a function that shows it. Rejects if the list could not be loaded. */
  load: (load: LoadOptions) => Promise<() => void>
  /** Shown to the user if the list cannot be loaded. Less important lists have no text, and fail silently. */
  failureText?: string
}

interface FeedOptions {
  rows: Readonly<Ref<HomeRow[]>>
  hasMore: Readonly<Ref<boolean>>
  listsToLoad: (kind: LoadOptions['kind'], seed: string) => FeedList[]
  /**
   * Called before new rows arrive, because the feed is then sorted again. The first `count` rows keep their order, since
   * the user may have read them. If `count` is undefined, all rows on the screen keep it.
   */
  keepPositions?: (count?: number) => void
  onLoaded?: () => void
}

/**
 * After the first list has arrived, the feed waits this long for others, and shows them together. Lists that arrive
 * later only change rows that the user has not read yet.
 */
const groupingMs = 300
/** A refresh takes at least this long. Otherwise the user could think that nothing has happened. */
const minRefreshMs = 350
const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

/**
 * A feed that consists of several lists, which are loaded at the same time. A refresh replaces all old rows at once.
 * If a list fails, the others are still shown, and `retry` loads only the failed one again.
 */
export function useFeed({ rows, hasMore, listsToLoad, keepPositions, onLoaded }: FeedOptions) {
  const busy = ref(false)
  const refreshing = ref(false)
  const error = ref('')
  let loadGeneration = 0
  let countReadRows = (): number | undefined => undefined
  let retryFailed = () => {}
  onScopeDispose(() => loadGeneration++)

  async function load(kind: LoadOptions['kind'], seed: string, lists: FeedList[]) {
    const thisLoad = ++loadGeneration
    const token = getStorage('token')
    const isCurrent = () => thisLoad === loadGeneration && getStorage('token') === token
    const failedLists: FeedList[] = []
    const arrivedUpdates: (() => void)[] = []
    let hasShownRows = false
    busy.value = true
    error.value = ''
    // Sending a request can block a slow phone for a whole frame. The user is scrolling, so let the browser render
    // first.
    if (kind === 'more') await wait(0)

    function showArrived() {
      if (!arrivedUpdates.length || !isCurrent()) return
      if (hasShownRows) keepPositions?.(countReadRows())
      hasShownRows = true
      arrivedUpdates.splice(0).forEach((update) => update())
      if (kind !== 'more') retryFailedImages()
    }
    async function loadList(list: FeedList) {
      try {
        arrivedUpdates.push(await list.load({ kind, seed, isCurrent }))
      } catch {
        failedLists.push(list)
        return
      }
      if (hasShownRows) showArrived()
      else if (kind !== 'refresh' && arrivedUpdates.length === 1) setTimeout(showArrived, groupingMs)
    }
    await Promise.all([...lists.map(loadList), kind === 'refresh' && wait(minRefreshMs)])
    if (!isCurrent()) return

    showArrived()
    setTimeout(() => onLoaded?.())
    const failureText = failedLists.find(({ failureText: failure }) => failure)?.failureText ?? ''
    if (kind === 'refresh' && failureText && rows.value.length) showToast('部分内容刷新失败，请重试')
    else error.value = failureText
    retryFailed = () => keepRowsAndLoad(kind === 'refresh' ? 'first' : kind, seed, failedLists)
    busy.value = false
    refreshing.value = false
  }

  function keepRowsAndLoad(kind: LoadOptions['kind'], seed: string, lists: FeedList[]) {
    keepPositions?.()
    return load(kind, seed, lists)
  }

  function loadFirstPages(kind: 'first' | 'refresh') {
    const seed = newRefreshSeed()
    return load(kind, seed, listsToLoad(kind, seed))
  }
  void loadFirstPages('first')

  return {
    rows,
    busy,
    refreshing,
    error,
    canLoadMore: computed(() => hasMore.value && !busy.value && !error.value),
    /** The component that renders the rows passes a function that returns how many rows the user has seen. */
    setReadRowCounter: (count: typeof countReadRows) => void (countReadRows = count),
    loadMore: () => void keepRowsAndLoad('more', '', listsToLoad('more', '')),
    retry: () => retryFailed(),
    refresh() {
      refreshing.value = true
      void loadFirstPages('refresh')
    },
  }
}

export type Feed = ReturnType<typeof useFeed>
