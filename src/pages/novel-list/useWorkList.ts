import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { Novel } from '@/api/records/novel'
import { accepted, replyText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'

const pageSize = 10

/** All works are on the device at once; the list shows them ten at a time. */
export function useWorkList() {
  const works = shallowRef<Novel[]>([])
  const searchText = ref('')
  const pages = ref(1)
  const loading = ref(false)
  /** A reload shows everything until the search text changes. */
  const searches = ref(false)

  const found = computed(() => {
    const text = searchText.value.toLowerCase()
    if (!text || !searches.value) return works.value
    return works.value.filter(({ title }) => title?.toLowerCase().includes(text))
  })
  const shown = computed(() => found.value.slice(0, pages.value * pageSize))
  const hasMore = computed(() => shown.value.length < found.value.length)

  /** True when the list has come. */
  async function load(): Promise<boolean> {
    loading.value = true
    try {
      const reply = await api.getNovels()
      works.value = accepted(reply) ? (reply.data ?? []) : []
      searches.value = false
      pages.value = 1
      if (!accepted(reply)) showToast(replyText(reply, '加载失败'))
      return accepted(reply)
    } catch {
      works.value = []
      showToast('网络错误，请稍后重试')
      return false
    } finally {
      loading.value = false
    }
  }

  function search(text: string) {
    searchText.value = text
    searches.value = true
    pages.value = 1
  }

  function showMore() {
    if (hasMore.value && !loading.value) pages.value++
  }

  return { searchText, found, shown, hasMore, loading, load, search, showMore }
}
