import { computed, reactive, ref, shallowRef } from 'vue'
import { refusalReason } from '@/api/outcomes'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { readListPage } from '@/composables/list-page'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import { hasLoginToken } from '@/shell/login-gates'

const limit = 10

/**
 * A list of which one page is shown at a time. The number is always that of the rows: both stay until the page that was
 * tapped last is here.
 */
export function useRecords<Row>(load: (query: { page: number; limit: number }) => Promise<ApiReply>) {
  const rows = shallowRef<Row[]>([])
  const page = ref(0)
  const last = ref(1)
  const loading = ref(false)
  const error = ref('')
  const newest = useNewestRequest()

  /** True once its rows are here. */
  async function open(wanted: number): Promise<boolean> {
    loading.value = true
    error.value = ''
    try {
      const read = await newest(load({ page: wanted, limit }).then((reply) => readListPage<Row>(reply)))
      if (!read) return false
      loading.value = false
      const { rows: found, total } = read
      // Where nobody has counted them, only the next page tells whether a full one was the last.
      if (wanted > 1 && !found.length) {
        last.value = wanted - 1
        return false
      }
      last.value = total ? Math.ceil(total / limit) : wanted + Number(found.length === limit)
      rows.value = found
      page.value = wanted
      return true
    } catch (failure) {
      loading.value = false
      const reason = refusalReason(failure as ApiError, '加载失败')
      if (!page.value) error.value = reason
      else if (hasLoginToken()) showToast(reason)
      return false
    }
  }

  onAppEvent('loginSuccess', () => void (error.value && open(1)))

  return reactive({
    rows,
    page,
    last,
    error,
    empty: computed(() => page.value > 0 && !rows.value.length),
    status: computed(() => (loading.value ? 'loading' : 'idle')),
    open,
    loadMore: () => void open(1),
  })
}
