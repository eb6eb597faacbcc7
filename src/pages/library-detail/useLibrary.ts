import { ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { LibraryDetail, PublicLibrary } from '@/api/records/library'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, isSameId, listOrEmpty, recordOrEmpty, rowsOrEmpty } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { showToast } from '@/platform/dialogs'
import { emitAppEvent } from '@/platform/events'
import { switchTab } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { reportOutcome } from '@/shell/report-outcome'

const maxRelated = 4

/**
 * Loads a public library (material for AI that users share) with some similar ones. The user can join the library
 * (add it to their own material), write with it and rate it.
 */
export function useLibrary(id: string) {
  const relatedLibraries = shallowRef<PublicLibrary[]>([])
  async function loadDetail(): Promise<ApiReply> {
    const reply = id ? await api.getPublicLibraryDetail(id) : { code: 404 }
    return isSuccess(reply) && !reply.data ? { code: 404 } : reply
  }
  const {
    value: library,
    failed,
    failure,
    load,
    setValue,
  } = useRemoteValue<LibraryDetail>(loadDetail, (data) => {
    void loadRelated(data)
    return { ...data, ratings: listOrEmpty(data.ratings) }
  })
  const updateLibrary = (part: Partial<LibraryDetail>) => setValue({ ...library.value!, ...part })

  const otherLibraries = (libraries: unknown) =>
    rowsOrEmpty<PublicLibrary>(libraries)
      .filter((other) => !isSameId(other.id, id))
      .slice(0, maxRelated)

  async function loadRelated({ similar_libraries, category }: LibraryDetail) {
    const similar = otherLibraries(similar_libraries)
    if (similar.length) return void (relatedLibraries.value = similar)
    const filter = { category, sort: 'random', page: 1, page_size: maxRelated + 1 }
    const reply = await api.getPublicLibraries(filter).catch(() => null)
    if (isSuccess(reply)) relatedLibraries.value = otherLibraries(reply?.data)
  }

  /**
   * Loads the library again to find out whether the user has joined or rated it. Used if the reply to the request for
   * joining or rating was lost. Resolves with undefined if that fails as well.
   */
  const loadFlag = async (flag: 'is_joined' | 'user_rated') => {
    const reply = await loadDetail().catch(() => null)
    return isSuccess(reply) ? Boolean(recordOrEmpty(reply?.data)[flag]) : undefined
  }

  const joining = ref(false)
  async function join() {
    if (joining.value) return
    joining.value = true
    const noReplyText = '加入失败'
    const isJoined = await reportOutcome(api.joinPublicLibrary(library.value!.id!), {
      successText: '加入成功',
      refusalText: noReplyText,
      noReplyText,
      checkDone: () => loadFlag('is_joined'),
    })
    if (isJoined) {
      updateLibrary({ is_joined: true })
      emitAppEvent('publicLibraryJoined')
    }
    joining.value = false
  }

  /**
   * For the button 立即使用 (use now): remembers this library, and opens the tab where the user writes. Nothing on that
   * tab mentions libraries, so a message says where to select this one.
   */
  async function goWrite() {
    setStorage('selected_public_library_id', id)
    await switchTab('/pages/novels/novels')
    showToast('生成正文时，在“选择私有库配置”中勾选这个库')
  }

  /** Resolves with true if the service has saved the rating. */
  async function rate(rating: number, comment: string) {
    const noReplyText = '评分失败'
    const request = api.ratePublicLibrary({ library_id: id, rating, comment: comment.trim() })
    const isRated = await reportOutcome(request, {
      successText: '评分成功',
      refusalText: noReplyText,
      noReplyText,
      checkDone: () => loadFlag('user_rated'),
    })
    if (!isRated) return false
    updateLibrary({ user_rated: true, user_rating: rating })
    void load()
    return true
  }

  return { library, relatedLibraries, failed, failure, load, join, goWrite, rate }
}
