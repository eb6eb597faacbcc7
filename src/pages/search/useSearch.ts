import { until } from '@vueuse/core'
import { reactive, ref, shallowRef } from 'vue'
import { onAppEvent } from '@/platform/events'
import { createSearchResults, type SearchResults } from './sources/search-results'
import type { SourceKind } from './sources/search-result-item'
import { isCommunityTab, mixedSearchKinds, recommendedKinds, type TabKey } from './tabs'
import { useSearchHistory } from './useSearchHistory'

const singleSourceLimits = { size: 10 }
/** The tab 综合 loads several sources at once, so it needs fewer results from each. */
const mixedSearchLimits = { size: 4 }
/** Before a search, the tab 综合 recommends up to 6 characters, 6 articles and so on, and never loads more. */
const recommendationLimits = { size: 6, maxPages: 1 }

/** The state of the search page. It shows recommendations until the user searches, and results after that. */
export function useSearch() {
  const tab = ref<TabKey>('all')
  const query = ref('')
  const selectedKinds = ref<SourceKind[]>([...mixedSearchKinds])
  const results = shallowRef<SearchResults>()
  const recommended = shallowRef<SearchResults>()
  const history = reactive(useSearchHistory(tab))

  const resultsForTab = (
    mixedKinds: readonly SourceKind[],
    keyword: string,
    limits: { size: number; maxPages?: number },
  ) =>
    tab.value === 'all'
      ? createSearchResults(mixedKinds, keyword, limits)
      : createSearchResults([tab.value], keyword, singleSourceLimits)

  async function search(text = query.value) {
    query.value = text
    const keyword = text.trim()
    if (!keyword) return
    const newResults = resultsForTab(selectedKinds.value, keyword, mixedSearchLimits)
    results.value = newResults
    void newResults.loadMore()
    // Do not wait for the slowest source: the user may go back as soon as the first results are on the screen.
    await until(() => newResults.items.length > 0 || !newResults.loading).toBe(true)
    if (results.value === newResults) history.remember(keyword)
  }

  /** Ends the search, and loads the recommendations of the selected tab. */
  function showRecommendations() {
    results.value = undefined
    query.value = ''
    recommended.value = resultsForTab(recommendedKinds, '', recommendationLimits)
    void recommended.value.loadMore()
  }

  onAppEvent('creationDeleted', ({ kind, id }) => {
    for (const list of [results.value, recommended.value]) list?.removeItem(kind, id)
  })

  /**
   * Loads the results that failed to load. If the user has typed another text meanwhile, searches for that text
   * instead.
   */
  function retry() {
    const typed = query.value.trim()
    if (typed && typed !== results.value?.keyword) void search()
    else void results.value?.retry()
  }

  function changeTab(newTab: TabKey) {
    if (newTab === tab.value) return
    const keepsQuery = results.value && (isCommunityTab(newTab) || isCommunityTab(tab.value))
    const text = keepsQuery ? query.value.trim() : ''
    tab.value = newTab
    recommended.value = undefined
    if (text) void search(text)
    else showRecommendations()
  }

  /** Selects or deselects a kind of result for the tab 综合. The last selected kind cannot be deselected. */
  function toggleKind(kind: SourceKind) {
    const others = selectedKinds.value.filter((other) => other !== kind)
    if (others.length === selectedKinds.value.length) selectedKinds.value = [...others, kind]
    else if (others.length) selectedKinds.value = others
    if (results.value) void search()
  }

  return {
    tab,
    query,
    selectedKinds,
    results,
    recommended,
    history,
    search,
    showRecommendations,
    retry,
    changeTab,
    toggleKind,
  }
}
