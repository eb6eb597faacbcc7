import { reactive, ref, shallowRef } from 'vue'
import { findIn, type Findings } from './sources/findings'
import type { SourceKind } from './sources/search-result-item'
import { isOfCommunity, mixedKinds, recommendedKinds, type TabKey } from './tabs'
import { useHistory } from './useHistory'

const onePage = { size: 10 }
/** Of each source, where several are asked at once. */
const mixedPage = { size: 4 }
const groupPage = { size: 6, pages: 1 }

/** Before a search there are recommendations, after it results. */
export function useSearch() {
  const tab = ref<TabKey>('all')
  const query = ref('')
  const selected = ref<SourceKind[]>([...mixedKinds])
  const results = shallowRef<Findings>()
  const recommended = shallowRef<Findings>()
  const history = reactive(useHistory(tab))

  const findOn = (mixed: readonly SourceKind[], text: string, page: { size: number; pages?: number }) =>
    tab.value === 'all' ? findIn(mixed, text, page) : findIn([tab.value], text, onePage)

  async function search(text = query.value) {
    query.value = text
    const wanted = text.trim()
    if (!wanted) return
    const found = findOn(selected.value, wanted, mixedPage)
    results.value = found
    await found.loadMore()
    if (results.value === found) history.remember(wanted)
  }

  /** What the tab shows before a search. */
  function recommend() {
    results.value = undefined
    query.value = ''
    recommended.value = findOn(recommendedKinds, '', groupPage)
    void recommended.value.loadMore()
  }

  /** Whoever has typed something else since the failure wants that. */
  function retry() {
    const typed = query.value.trim()
    if (typed && typed !== results.value?.text) void search()
    else void results.value?.retry()
  }

  function changeTab(next: TabKey) {
    if (next === tab.value) return
    const isCarried = results.value && (isOfCommunity(next) || isOfCommunity(tab.value))
    const text = isCarried ? query.value.trim() : ''
    tab.value = next
    recommended.value = undefined
    if (text) void search(text)
    else recommend()
  }

  /** One kind at least stays selected. */
  function toggle(kind: SourceKind) {
    const others = selected.value.filter((other) => other !== kind)
    if (others.length === selected.value.length) selected.value = [...others, kind]
    else if (others.length) selected.value = others
    if (results.value) void search()
  }

  return {
    tab,
    query,
    selected,
    results,
    recommended,
    history,
    search,
    recommend,
    retry,
    changeTab,
    toggle,
  }
}
