import { ref } from 'vue'
import { api } from '@/api'
import type { LibraryEntry, LibraryKind, LibrarySelection, PublicLibrary } from '@/api/records/library'
import { isSuccess, isSameId, listOrEmpty, rowsOrEmpty, recordOrEmpty, replyText } from '@/api/replies'
import { buildEntries, buildByKind } from '@/components/libraries/library-entries'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showToast } from '@/platform/dialogs'
import { emitAppEvent, onAppEvent } from '@/platform/events'
import { showConfirm } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { reportOutcome } from '@/shell/report-outcome'
import { entryForms } from './kinds'

/**
 * Loads the user's private library: writing styles, plot ideas and words that AI can use. It contains entries that
 * the user has written, and public libraries that the user has joined.
 */
export function useEntries() {
  /** Undefined until the library has been loaded for the first time. */
  const entries = ref<LibrarySelection>()
  const loading = ref(false)
  const hasFailed = ref(false)
  const ifNewest = useNewestRequest()
  let joinedLibraries: PublicLibrary[] = []

  /**
   * `isRequested` is false if the user has not asked for the lists, and can go on with those on the screen. They do not
   * notice then that the lists are loading, or that this has failed.
   */
  async function loadLibraryLists(isRequested = true) {
    // Do not replace a running request: the user may have left a public library, and it checks whether that has worked.
    if (!isRequested && loading.value) return
    loading.value = isRequested
    hasFailed.value = false
    const requests = Promise.all([api.getPrivateLibrary(), api.getMyPublicLibraries()])
    const replies = await ifNewest(requests.catch(() => null))
    if (replies === undefined) return
    loading.value = false
    hasFailed.value = !isSuccess(replies?.[0])
    if (!replies) {
      if (isRequested && hasLoginToken()) showToast('加载失败，请重试')
      return
    }
    const [privateLibraryReply, joinedLibrariesReply] = replies
    const refused = replies.find((reply) => !isSuccess(reply))
    if (refused && isRequested) showToast(replyText(refused, '加载失败'))
    if (!isSuccess(privateLibraryReply)) return
    if (isSuccess(joinedLibrariesReply)) joinedLibraries = rowsOrEmpty(joinedLibrariesReply.data)
    const lists = recordOrEmpty(privateLibraryReply.data)
    entries.value = buildEntries(
      buildByKind((kind) => listOrEmpty(lists[kind])),
      joinedLibraries,
    )
  }

  async function isGoneAfterReload(kind: LibraryKind, { id }: LibraryEntry) {
    await loadLibraryLists()
    return !entries.value![kind].some((entry) => isSameId(entry.id, id))
  }

  /** Resolves with true if the entry was deleted. */
  async function remove(kind: LibraryKind, entry: LibraryEntry) {
    const isGone = await reportOutcome(api.deleteLibraryItem(entryForms[kind].type, entry.id), {
      successText: '删除成功',
      refusalText: '删除失败',
      noReplyText: '删除失败，请重试',
      checkDone: () => isGoneAfterReload(kind, entry),
    })
    if (isGone) void loadLibraryLists()
    return Boolean(isGone)
  }

  async function leavePublicLibrary(kind: LibraryKind, library: LibraryEntry) {
    const question = '确定要移出该公有库吗？移出后需要重新加入才能使用。'
    if (!(await showConfirm(question, { title: '确认移出' }))) return
    const isLeft = await reportOutcome(api.leavePublicLibrary(library.public_library_id!), {
      successText: '移出成功',
      refusalText: '移出失败',
      noReplyText: '移出失败，请重试',
      checkDone: () => isGoneAfterReload(kind, library),
    })
    if (!isLeft) return
    emitAppEvent('publicLibraryLeft')
    void loadLibraryLists()
  }

  // The user can join a public library on its own page, which opens over this one, or in the sheet for a preset.
  onAppEvent('publicLibraryJoined', () => void loadLibraryLists())

  // The library may have failed to load because the login had expired.
  onAppEvent('loginSuccess', () => {
    if (hasFailed.value) void loadLibraryLists()
  })

  return { entries, loading, hasFailed, loadLibraryLists, remove, leavePublicLibrary }
}
