import { reactive, ref } from 'vue'
import { api } from '@/api'
import { outcomeOf, refusalReason } from '@/api/outcomes'
import { containsAny } from '@/api/failure-keywords'
import type { LibraryEntry, LibraryKind, PublicLibrary } from '@/api/records/library'
import type { Id } from '@/api/records/reply'
import { isSuccess, replyText, rowsOrEmpty } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showToast } from '@/platform/dialogs'
import { emitAppEvent, onAppEvent } from '@/platform/events'
import { hasLoginToken } from '@/shell/login-gates'
import { kindOf, publicEntry } from '../libraries/library-entries'

const alreadyJoinedKeywords = ['已加入', '已存在', 'already']

/**
 * State of the sheet in which the user searches the public libraries, such as shared writing styles. When the user
 * joins a library (adds it to their own material for AI), `onJoined` is called and the sheet closes.
 */
export function useLibrarySearch(onJoined: (kind: LibraryKind, entry: LibraryEntry) => void) {
  const visible = ref(false)
  const keyword = ref('')
  const results = ref<PublicLibrary[]>([])
  const searching = ref(false)
  const hasSearched = ref(false)
  const failureText = ref('')
  const expandedId = ref<Id>()
  const joiningIds = reactive(new Set<Id>())
  const joinedIds = reactive(new Set<Id>())
  const ifNewest = useNewestRequest()
  // The user can join a library again after leaving it.
  onAppEvent('publicLibraryLeft', () => joinedIds.clear())

  function open() {
    keyword.value = ''
    results.value = []
    searching.value = hasSearched.value = false
    failureText.value = ''
    // A search that was started before the sheet was closed may still be running. Its results are ignored.
    void ifNewest(Promise.resolve())
    expandedId.value = undefined
    visible.value = true
  }

  async function search() {
    const text = keyword.value.trim()
    if (!text) return
    searching.value = hasSearched.value = true
    failureText.value = ''
    const reply = await ifNewest(
      outcomeOf(api.searchPublicLibraries({ keyword: text, page: 1, page_size: 20 })),
    )
    if (reply === undefined) return
    if (!isSuccess(reply)) failureText.value = refusalReason(reply, '搜索失败')
    results.value = isSuccess(reply) ? rowsOrEmpty(reply?.data) : []
    searching.value = false
  }

  async function join(library: PublicLibrary) {
    const id = library.id!
    if (joiningIds.has(id) || joinedIds.has(id)) return
    joiningIds.add(id)
    try {
      const detail = await api.getPublicLibraryDetail(id)
      if (!isSuccess(detail)) return showToast(refusalReason(detail, '获取公有库详情失败'))
      const reply = await outcomeOf(api.joinPublicLibrary(id))
      const isAlreadyJoined =
        Number(reply.code) === 400 && containsAny(replyText(reply, ''), alreadyJoinedKeywords)
      if (reply instanceof Error && !isAlreadyJoined) throw reply
      if (!isSuccess(reply) && !isAlreadyJoined) return showToast(refusalReason(reply, '添加失败'))
      joinedIds.add(id)
      emitAppEvent('publicLibraryJoined')
      const kind = kindOf(library.category)
      const { price = 0, category = library.category } = detail.data ?? {}
      if (kind) onJoined(kind, { ...publicEntry(library, id), price, category })
      setTimeout(() => (visible.value = false), 800)
    } catch (reason: any) {
      if (hasLoginToken()) showToast(refusalReason(reason, '添加失败，请检查网络'))
    } finally {
      joiningIds.delete(id)
    }
  }

  return {
    visible,
    keyword,
    results,
    searching,
    hasSearched,
    failureText,
    expandedId,
    joiningIds,
    joinedIds,
    open,
    search,
    join,
  }
}
