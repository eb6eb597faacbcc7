import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { refusalReason } from '@/api/outcomes'
import type { Novel } from '@/api/records/novel'
import type { ApiError } from '@/api/records/reply'
import { isSuccess, listOrEmpty, replyText } from '@/api/replies'
import { slices } from '@/components/long-list/slices'
import { useRowsByFrame } from '@/composables/useRowsByFrame'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'

const pageSize = 10

/** All works are on the device at once; the list shows them ten at a time. */
export function useWorkList() {
  const works = shallowRef<Novel[]>([])
  const newest = useNewestRequest()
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

  const { renderedRows, areAllRendered } = useRowsByFrame(
    computed(() => found.value.slice(0, limit.value)),
    1,
  )
  /** In groups of ten, so that what joins the last one leaves the others as they are. */
  const groups = computed(() => slices(renderedRows.value, pageSize))

  /** True when the list has come. */
  async function load(): Promise<boolean> {
    loading.value = true
    try {
      const reply = await newest(api.getNovels())
      if (reply === undefined) return false
      works.value = isSuccess(reply) ? listOrEmpty(reply.data) : []
      failure.value = isSuccess(reply) ? '' : replyText(reply, '加载失败')
      searches.value = false
      limit.value = pageSize
    } catch (reason) {
      // After a login has ended the same user comes back to the list as it was.
      if (hasLoginToken()) works.value = []
      failure.value = hasLoginToken() ? refusalReason(reason as ApiError, '网络错误，请稍后重试') : '请先登录'
    }
    loading.value = false
    if (failure.value && hasLoginToken()) showToast(failure.value)
    return !failure.value
  }

  /** For somebody who comes back: what was written elsewhere shows, and the list stays where it was. */
  async function refresh() {
    if (loading.value || !hasLoginToken()) return
    if (!works.value.length) return void load()
    const reply = await newest(api.getNovels()).catch(() => null)
    if (!isSuccess(reply)) return
    works.value = listOrEmpty(reply?.data)
    failure.value = ''
  }

  function search(text: string) {
    searchText.value = text
    searches.value = true
    limit.value = pageSize
  }

  function showMore() {
    if (!hasMore.value || loading.value) return
    limit.value += pageSize
  }

  return {
    searchText,
    found,
    groups,
    isComplete: areAllRendered,
    hasMore,
    loading,
    failure,
    load,
    refresh,
    search,
    showMore,
  }
}
