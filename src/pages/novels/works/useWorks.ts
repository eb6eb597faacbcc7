import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { refusalReason } from '@/api/outcomes'
import { tryThreeTimes } from '@/api/auto-retry'
import { GENERATION_INTERRUPT_TEXT } from '@/api/failure-keywords'
import type { Novel } from '@/api/records/novel'
import type { ApiError, Id } from '@/api/records/reply'
import { isSuccess, isSameId, listOrEmpty } from '@/api/replies'
import { retryFailedImages } from '@/composables/useFailedImages'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import { hasLoginToken } from '@/shell/login-gates'
import { CACHE_TTL, PageCache } from '@/shell/page-cache'
import { readUser } from '@/shell/session'
import { reportOutcome } from '@/shell/report-outcome'

const showcaseSize = 5
const cache = new PageCache('novels')

/** Returns cached data only if it was loaded for the current user. */
function readUserCache<T>(key: string): T | null {
  return cache.get('owner') === String(readUser()?.id) ? cache.get<T>(key) : null
}

/**
 * The user's works, the showcase (up to five works that the user wants to see first), and the current work, which is
 * shown on the large card.
 */
export function useWorks() {
  const user = ref(readUser())
  const works = shallowRef<Novel[]>([])
  const showcase = shallowRef<Novel[]>([])
  const currentId = ref<Id | null>(null)
  const loading = ref(false)
  const loaded = ref(false)
  const ifNewest = useNewestRequest()
  onAppEvent('loginExpired', () => (user.value = null))

  const currentWork = computed(() => works.value.find(({ id }) => isSameId(id, currentId.value)) ?? null)

  function setWorks(newWorks: Novel[], newShowcase: Novel[]) {
    works.value = newWorks
    showcase.value = newShowcase
    currentId.value = newShowcase[0]?.id ?? null
    loaded.value = true
  }

  /**
   * Shows the cached works, unless works are already on the screen. Returns false if there are no works to show yet.
   */
  function showCached(maxAge?: number): boolean {
    const cached = readUserCache<Novel[]>('novels')
    if (!loaded.value && cached && (!maxAge || cache.isValid('novels', maxAge)))
      setWorks(cached, readUserCache<Novel[]>('selected') ?? cached.slice(0, showcaseSize))
    return loaded.value
  }

  async function fetchWorks() {
    const [worksReply, showcaseReply] = await Promise.all([
      tryThreeTimes(api.getNovels),
      tryThreeTimes(api.getSelectedNovels),
    ])
    if (!isSuccess(worksReply)) throw worksReply
    const all = listOrEmpty<Novel>(worksReply.data)
    const savedShowcase = isSuccess(showcaseReply) ? listOrEmpty<Novel>(showcaseReply.data) : []
    return { all, showcase: savedShowcase.length ? savedShowcase : all.slice(0, showcaseSize) }
  }

  async function loadWorks() {
    user.value = readUser()
    if (!user.value) return
    showCached(CACHE_TTL.MEDIUM)
    loading.value = true
    const idBefore = currentId.value
    try {
      const fetched = await ifNewest(fetchWorks())
      if (!fetched) return
      // If the user has selected another work while the list was loading, that work stays selected.
      const justChosen = currentId.value === idBefore ? null : currentWork.value
      setWorks(fetched.all, fetched.showcase)
      retryFailedImages()
      if (justChosen) currentId.value = justChosen.id
      // The cache is only used if `owner` is the id of the current user. So `owner` is removed first, and only set
      // again if the device had room for both lists.
      cache.remove('owner')
      if (cache.set('novels', fetched.all) && cache.set('selected', fetched.showcase))
        cache.set('owner', String(user.value.id))
    } catch (failure) {
      const text = showCached() ? '使用缓存数据' : refusalReason(failure as ApiError, '加载失败，请重试')
      // The user needs no message if the login has expired: the login page has opened and says so.
      if (hasLoginToken()) showToast(text)
    }
    loading.value = false
  }

  async function saveShowcase(ids: Id[]) {
    const messages = {
      successText: '保存成功',
      refusalText: '保存失败',
      noReplyText: GENERATION_INTERRUPT_TEXT,
    }
    const isSaved = await reportOutcome(api.saveSelectedNovels(ids), messages)
    if (isSaved) void loadWorks()
    return Boolean(isSaved)
  }

  async function deleteWork({ id }: Novel) {
    const isOtherWork = (work: Novel) => !isSameId(work.id, id)
    async function checkDone() {
      const left = await api.getNovels().catch(() => null)
      return isSuccess(left) && listOrEmpty<Novel>(left?.data).every(isOtherWork)
    }
    showLoading('删除中...')
    const noReplyText = '删除失败'
    const isGone = await reportOutcome(api.deleteNovel(id), {
      successText: '删除成功',
      refusalText: noReplyText,
      noReplyText,
      checkDone,
    })
    hideLoading()
    if (isGone) {
      setWorks(works.value.filter(isOtherWork), showcase.value.filter(isOtherWork))
      void loadWorks()
    }
    return Boolean(isGone)
  }

  return {
    user,
    works,
    showcase,
    currentId,
    currentWork,
    loading,
    loaded,
    loadWorks,
    saveShowcase,
    deleteWork,
  }
}

export type WorksState = ReturnType<typeof useWorks>
