import { ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { LibrarySelection, PublicLibrary } from '@/api/records/library'
import { accepted, listIn, recordIn, replyText } from '@/api/replies'
import { buildEntries, everyKind } from '@/components/libraries/library-entries'
import { useNewest } from '@/composables/useNewest'
import { showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import { hasLoginToken } from '@/shell/login-gates'

/** The materials of the signed-in author: the public libraries that they have joined, and their own. */
export function useEntries() {
  /** Undefined until they have come for the first time. */
  const entries = shallowRef<LibrarySelection>()
  const loading = ref(false)
  /** The last time that they were asked for. */
  const failed = ref(false)
  const newest = useNewest()
  let joined: PublicLibrary[] = []

  async function load() {
    loading.value = true
    failed.value = false
    const asked = Promise.all([api.getPrivateLibrary(), api.getMyPublicLibraries()])
    const replies = await newest(asked.catch(() => null))
    if (replies === undefined) return
    loading.value = false
    failed.value = !accepted(replies?.[0])
    if (!replies) return void (hasLoginToken() && showToast('加载失败，请重试'))
    const [own, libraries] = replies
    const refused = replies.find((reply) => !accepted(reply))
    if (refused) showToast(replyText(refused, '加载失败'))
    if (!accepted(own)) return
    if (accepted(libraries)) joined = listIn(libraries.data?.list)
    const lists = recordIn(own.data)
    entries.value = buildEntries(
      everyKind((kind) => listIn(lists[kind])),
      joined,
    )
  }

  // What failed because the login had ended.
  onAppEvent('loginSuccess', () => void (failed.value && load()))

  return { entries, loading, failed, load }
}
