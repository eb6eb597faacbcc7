import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { Novel } from '@/api/records/novel'
import { accepted, listIn, replyText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'

const pageSize = 10

/** All works are on the device at once; the list shows them ten at a time. */
export function useWorkList() {
  const works = shallowRef<Novel[]>([])
  const searchText = ref('')
  const loading = ref(false)
  /** Why there is nothing to show; an author with works must not read that there are none. */
  const failure = ref('')
  /** A reload shows everything until the search text changes. */
  const searches = ref(false)

  const found = computed(() => {
    const text = searchText.value.toLowerCase()
    if (!text || !searches.value) return works.value
    return works.value.filter(({ title }) => title?.toLowerCase().includes(text))
  })
  const limit = ref(pageSize)
  const hasMore = computed(() => limit.value < found.value.length)

  const drawn = ref(pageSize)
  /** In groups of ten, so that what joins the last one leaves the others as they are. */
  const groups = computed(() => {
    const groups = []
    for (let start = 0; start < Math.min(drawn.value, found.value.length); start += pageSize)
      groups.push(found.value.slice(start, Math.min(start + pageSize, drawn.value)))
    return groups
  })
  /** Two cards a frame: ten at once would hold up the thumb that scrolls. */
  function drawMore() {
    if (drawn.value >= limit.value) return
    drawn.value += 2
    requestAnimationFrame(drawMore)
  }

  function restart() {
    limit.value = drawn.value = pageSize
  }

  /** True when the list has come. */
  async function load(): Promise<boolean> {
    loading.value = true
    try {
      const reply = await api.getNovels()
      works.value = accepted(reply) ? listIn(reply.data) : []
      failure.value = accepted(reply) ? '' : replyText(reply, '加载失败')
      searches.value = false
      restart()
    } catch {
      // After a login has ended the same user comes back to the list as it was.
      if (hasLoginToken()) works.value = []
      failure.value = hasLoginToken() ? '网络错误，请稍后重试' : '请先登录'
    }
    loading.value = false
    if (failure.value && hasLoginToken()) showToast(failure.value)
    return !failure.value
  }

  /** For somebody who has signed in again, or comes back to a list that could not be loaded. */
  function retry() {
    if (failure.value && !works.value.length && hasLoginToken()) void load()
  }

  function search(text: string) {
    searchText.value = text
    searches.value = true
    restart()
  }

  function showMore() {
    if (!hasMore.value || loading.value) return
    limit.value += pageSize
    drawMore()
  }

  return { searchText, found, groups, hasMore, loading, failure, load, retry, search, showMore }
}
