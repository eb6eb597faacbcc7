import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { threeTries } from '@/api/auto-retry'
import type { Novel } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { interruptedText } from '@/api/failure-words'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { CACHE_TTL, PageCache } from '@/shell/page-cache'
import { readUser } from '@/shell/session'

const showcaseSize = 5
const cache = new PageCache('novels')

/** Cached works are shown to the user they were loaded for, and to nobody else. */
function ownCache<T>(key: string): T | null {
  return cache.get('owner') === String(readUser()?.id) ? cache.get<T>(key) : null
}

/** The user's works, the five in the showcase, and the one on the large card. */
export function useWorks() {
  const user = ref(readUser())
  const works = shallowRef<Novel[]>([])
  const showcase = shallowRef<Novel[]>([])
  const currentId = ref<Id | null>(null)
  const loading = ref(false)
  const loaded = ref(false)
  let newestLoad = 0

  const current = computed(() => works.value.find(({ id }) => String(id) === String(currentId.value)) ?? null)

  function show(list: Novel[], selected: Novel[]) {
    works.value = list
    showcase.value = selected
    currentId.value = selected[0]?.id ?? null
  }

  /** What this user saw last, at once; the service's lists follow. */
  function showCached() {
    const cached = ownCache<Novel[]>('novels')
    if (loaded.value || !cached || !cache.isValid('novels', CACHE_TTL.MEDIUM)) return
    show(cached, ownCache<Novel[]>('selected') ?? cached.slice(0, showcaseSize))
    loaded.value = true
  }

  async function loadWorks() {
    user.value = readUser()
    if (!user.value) return
    showCached()
    const load = ++newestLoad
    loading.value = true
    try {
      const [list, selected] = await Promise.all([
        threeTries(api.getNovels),
        threeTries(api.getSelectedNovels),
      ])
      if (load !== newestLoad) return
      if (accepted(list)) works.value = list.data ?? []
      const chosen =
        accepted(selected) && selected.data?.length ? selected.data : works.value.slice(0, showcaseSize)
      show(works.value, chosen)
      loaded.value = true
      cache.set('owner', String(user.value.id))
      if (accepted(list)) cache.set('novels', works.value)
      cache.set('selected', chosen)
    } catch {
      if (load !== newestLoad) return
      const cached = ownCache<Novel[]>('novels')
      if (cached) works.value = cached
      showToast(cached ? '使用缓存数据' : '加载失败，请重试')
    } finally {
      if (load === newestLoad) loading.value = false
    }
  }

  /** True when the service has taken the choice. */
  async function saveShowcase(ids: Id[]): Promise<boolean> {
    try {
      const reply = await api.saveSelectedNovels(ids)
      if (!accepted(reply)) {
        showToast(replyText(reply, '保存失败'))
        return false
      }
    } catch {
      showToast(interruptedText)
      return false
    }
    showToast({ title: '保存成功', icon: 'success' })
    void loadWorks()
    return true
  }

  async function deleteWork(id: Id) {
    showLoading('删除中...')
    try {
      const reply = await api.deleteNovel(id)
      if (!accepted(reply)) return showToast(replyText(reply, '删除失败'))
      showToast({ title: '删除成功', icon: 'success' })
      currentId.value = null
      void loadWorks()
    } catch {
      showToast('删除失败')
    } finally {
      hideLoading()
    }
  }

  return {
    user,
    works,
    showcase,
    currentId,
    current,
    loading,
    loaded,
    loadWorks,
    saveShowcase,
    deleteWork,
  }
}

export type Works = ReturnType<typeof useWorks>
