import { ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { LibraryDetail, PublicLibrary } from '@/api/records/library'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, isSameId, listOrEmpty, recordOrEmpty, rowsOrEmpty } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { switchTab } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { reportOutcome } from '@/shell/report-outcome'

const mostRelated = 4

/** The public library with this id, and some that are like it. */
export function useLibrary(id: string) {
  const related = shallowRef<PublicLibrary[]>([])
  async function ask(): Promise<ApiReply> {
    const reply = id ? await api.getPublicLibraryDetail(id) : { code: 404 }
    return isSuccess(reply) && !reply.data ? { code: 404 } : reply
  }
  const {
    value: library,
    failed,
    failure,
    load,
    setValue,
  } = useRemoteValue<LibraryDetail>(ask, (data) => {
    void loadRelated(data)
    return { ...data, ratings: listOrEmpty(data.ratings) }
  })
  const change = (part: Partial<LibraryDetail>) => setValue({ ...library.value!, ...part })

  const others = (libraries: unknown) =>
    rowsOrEmpty<PublicLibrary>(libraries)
      .filter((other) => !isSameId(other.id, id))
      .slice(0, mostRelated)

  async function loadRelated({ similar_libraries, category }: LibraryDetail) {
    const similar = others(similar_libraries)
    if (similar.length) return void (related.value = similar)
    const filter = { category, sort: 'random', page: 1, page_size: mostRelated + 1 }
    const reply = await api.getPublicLibraries(filter).catch(() => null)
    if (isSuccess(reply)) related.value = others(reply?.data)
  }

  /** Of a library that the reader has joined or rated: asked when no answer to that has come. */
  const isNow = async (mark: 'is_joined' | 'user_rated') => {
    const reply = await ask().catch(() => null)
    return Boolean(recordOrEmpty(reply?.data)[mark])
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
      checkDone: () => isNow('is_joined'),
    })
    if (isJoined) change({ is_joined: true })
    joining.value = false
  }

  function use() {
    setStorage('selected_public_library_id', id)
    void switchTab('/pages/novels/novels')
  }

  /** True when the service has taken it. */
  async function rate(rating: number, comment: string) {
    const noReplyText = '评分失败'
    const request = api.ratePublicLibrary({ library_id: id, rating, comment: comment.trim() })
    const isRated = await reportOutcome(request, {
      successText: '评分成功',
      refusalText: noReplyText,
      noReplyText,
      checkDone: () => isNow('user_rated'),
    })
    if (!isRated) return false
    change({ user_rated: true, user_rating: rating })
    void load()
    return true
  }

  return { library, related, failed, missing: failure, load, join, use, rate }
}
