import { computed, reactive, ref, shallowRef } from 'vue'
import { refusalReason } from '@/api/outcomes'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { readListPage } from '@/composables/list-page'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import { hasLoginToken } from '@/shell/login-gates'

const pageSize = 10

/**
 * A list that shows one page at a time. While another page is loading, the old rows and their page number stay
 * visible.
 */
export function useRecords<Row>(load: (query: { page: number; limit: number }) => Promise<ApiReply>) {
  const rows = shallowRef<Row[]>([])
  const page = ref(0)
  const lastPage = ref(1)
  const loading = ref(false)
  const error = ref('')
  const ifNewest = useNewestRequest()

  /** Resolves with true if the page was loaded and is visible. */
  async function showPage(newPage: number): Promise<boolean> {
    loading.value = true
    error.value = ''
    try {
      const listPage = await ifNewest(
        load({ page: newPage, limit: pageSize }).then((reply) => readListPage<Row>(reply)),
      )
      if (!listPage) return false
      loading.value = false
      const { rows: newRows, total } = listPage
      // If the service sends no total, a full page may be the last one. This is only known when the next page is
      // empty.
      if (newPage > 1 && !newRows.length) {
        lastPage.value = newPage - 1
        return false
      }
      lastPage.value = total ? Math.ceil(total / pageSize) : newPage + Number(newRows.length === pageSize)
      rows.value = newRows
      page.value = newPage
      return true
    } catch (failure) {
      loading.value = false
      const reason = refusalReason(failure as ApiError, '加载失败')
      if (!page.value) error.value = reason
      else if (hasLoginToken()) showToast(reason)
      return false
    }
  }

  onAppEvent('loginSuccess', () => {
    if (error.value) void showPage(1)
  })

  return reactive({
    rows,
    page,
    lastPage,
    error,
    empty: computed(() => page.value > 0 && !rows.value.length),
    status: computed(() => (loading.value ? 'loading' : 'idle')),
    showPage,
    /** `ListState` calls this when the user retries after the first page has failed to load. */
    loadMore: () => void showPage(1),
  })
}
