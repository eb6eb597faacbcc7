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

/** The works of the user. The service returns all of them at once, and the page shows ten more at a time. */
export function useWorkList() {
  const works = shallowRef<Novel[]>([])
  const ifNewest = useNewestRequest()
  const searchText = ref('')
  const loading = ref(false)
  /** Why the works could not be loaded. Shown instead of the works, so that users do not read that they have none. */
  const failureText = ref('')
  /**
   * Whether the list is filtered by `searchText`. `load` sets this to false: the user then sees all works, even if
   * the search field is not empty. The next change of the search text filters them again.
   */
  const isFilterActive = ref(false)

  const filteredWorks = computed(() => {
    const text = searchText.value.toLowerCase()
    if (!text || !isFilterActive.value) return works.value
    return works.value.filter(({ title }) => title?.toLowerCase().includes(text))
  })
  const visibleCount = ref(pageSize)
  const hasMore = computed(() => visibleCount.value < filteredWorks.value.length)

  const { renderedRows, areAllRendered } = useRowsByFrame(
    computed(() => filteredWorks.value.slice(0, visibleCount.value)),
    1,
  )
  /** The works in groups of ten. When more works are added, only the last group is rendered again. */
  const workGroups = computed(() => slices(renderedRows.value, pageSize))

  /** Returns false if the works could not be loaded, or if a newer request has replaced this one. */
  async function load(): Promise<boolean> {
    loading.value = true
    try {
      const reply = await ifNewest(api.getNovels())
      if (reply === undefined) return false
      works.value = isSuccess(reply) ? listOrEmpty(reply.data) : []
      failureText.value = isSuccess(reply) ? '' : replyText(reply, '加载失败')
      isFilterActive.value = false
      visibleCount.value = pageSize
    } catch (reason) {
      // If the login has expired, the works are kept: the user returns to the same list after the login.
      if (hasLoginToken()) works.value = []
      failureText.value = hasLoginToken()
        ? refusalReason(reason as ApiError, '网络错误，请稍后重试')
        : '请先登录'
    }
    loading.value = false
    if (failureText.value && hasLoginToken()) showToast(failureText.value)
    return !failureText.value
  }

  /** Called when the user returns to the page. Updates the works, but does not scroll the list back to its start. */
  async function refreshInPlace() {
    if (loading.value || !hasLoginToken()) return
    if (!works.value.length) return void load()
    const reply = await ifNewest(api.getNovels()).catch(() => null)
    if (!isSuccess(reply)) return
    works.value = listOrEmpty(reply?.data)
    failureText.value = ''
  }

  function search(text: string) {
    searchText.value = text
    isFilterActive.value = true
    visibleCount.value = pageSize
  }

  function showMore() {
    if (!hasMore.value || loading.value) return
    visibleCount.value += pageSize
  }

  return {
    searchText,
    filteredWorks,
    workGroups,
    areAllRendered,
    hasMore,
    loading,
    failureText,
    load,
    refreshInPlace,
    search,
    showMore,
  }
}
