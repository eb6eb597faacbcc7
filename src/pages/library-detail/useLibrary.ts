import { ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { LibraryDetail, PublicLibrary } from '@/api/records/library'
import { accepted, listIn } from '@/api/replies'
import { onAppEvent } from '@/platform/events'
import { setStorage } from '@/platform/storage'
import { switchTab } from '@/platform/pages'
import { tellOutcome } from '@/shell/tell-outcome'

const mostRelated = 4

/** The public library with this id, and some that are like it. */
export function useLibrary(id: string) {
  const library = ref<LibraryDetail>()
  const related = shallowRef<PublicLibrary[]>([])
  const state = ref<'loading' | 'ready' | 'failed' | 'missing'>(id ? 'loading' : 'missing')

  async function load() {
    if (!id) return
    if (!library.value) state.value = 'loading'
    const reply = await api
      .getPublicLibraryDetail(id)
      .catch(({ response }) => (response?.status === 404 ? { code: 404, data: null } : null))
    if (accepted(reply) && reply?.data) {
      library.value = reply.data as LibraryDetail
      void loadRelated(library.value)
    }
    if (library.value) state.value = 'ready'
    else state.value = reply ? 'missing' : 'failed'
  }

  const others = (libraries: unknown) =>
    listIn<PublicLibrary | null>(libraries)
      .filter((other) => other !== null && String(other.id) !== id)
      .slice(0, mostRelated) as PublicLibrary[]

  async function loadRelated({ similar_libraries, category }: LibraryDetail) {
    const similar = others(similar_libraries)
    if (similar.length) return void (related.value = similar)
    const filter = { category, sort: 'random', page: 1, page_size: mostRelated + 1 }
    const reply = await api.getPublicLibraries(filter).catch(() => null)
    if (accepted(reply)) related.value = others(reply?.data?.list)
  }

  const joining = ref(false)
  async function join() {
    if (joining.value) return
    joining.value = true
    const failed = '加入失败'
    const request = api.joinPublicLibrary(library.value!.id!)
    if (await tellOutcome(request, { done: '加入成功', refused: failed, failed }))
      library.value!.is_joined = true
    joining.value = false
  }

  function use() {
    setStorage('selected_public_library_id', id)
    void switchTab('/pages/novels/novels')
  }

  /** True when the service has taken it. */
  async function rate(rating: number, comment: string) {
    const failed = '评分失败'
    const request = api.ratePublicLibrary({ library_id: id, rating, comment: comment.trim() })
    const isRated = await tellOutcome(request, { done: '评分成功', refused: failed, failed })
    if (!isRated) return false
    Object.assign(library.value!, { user_rated: true, user_rating: rating })
    void load()
    return true
  }

  // What failed because the login had ended.
  onAppEvent('loginSuccess', () => void (state.value === 'failed' && load()))

  return { library, related, state, load, join, use, rate }
}
