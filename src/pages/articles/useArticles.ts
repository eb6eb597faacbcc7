import { reactive, watch } from 'vue'
import { api } from '@/api'
import type { Article } from '@/api/records/article'
import { listOrEmpty } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { CACHE_TTL, PageCache } from '@/shell/page-cache'

const pageSize = 10
const cache = new PageCache('articles')

/**
 * The articles of a category. If they were loaded in the last few minutes, they are shown from the cache without a
 * request.
 */
export function useArticles(category: string) {
  const key = `list_${category || 'all'}`
  const initialRows = cache.isValid(key, CACHE_TTL.MEDIUM) ? listOrEmpty<Article>(cache.get(key)) : []
  const list = usePagedList<Article>(({ page }) => api.getArticles({ category, page, limit: pageSize }), {
    pageSize,
    initialRows,
  })
  // The cards do not show the texts. Without them, the cache needs far less space on the device.
  watch(list.rows, (articles) =>
    cache.set(
      key,
      articles.map((article) => ({ ...article, content: undefined })),
    ),
  )
  if (!initialRows.length) void list.reload()
  return reactive(list)
}
