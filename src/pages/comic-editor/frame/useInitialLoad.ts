import { computed, ref } from 'vue'
import { isForbiddenOrGone } from '@/api/outcomes'
import type { ApiError } from '@/api/records/reply'
import { onAppEvent } from '@/platform/events'
import type { Pages } from '../page-list/usePages'
import type { Project } from './useProject'

/** Loads the comic of the chapter and then its pages, when the editor opens. */
export function useInitialLoad(chapterId: number, { project, pages }: { project: Project; pages: Pages }) {
  const loading = ref(false)
  const failure = ref('')
  const isPermanentFailure = ref(false)

  async function load() {
    if (!chapterId) return
    loading.value = true
    failure.value = ''
    isPermanentFailure.value = false
    try {
      if (!project.comic.value) await project.loadProject()
      void project.loadCharacters()
      await pages.refreshPages()
    } catch (reason) {
      failure.value = `加载工程失败：${(reason as Error).message}`
      isPermanentFailure.value = isForbiddenOrGone(reason as ApiError)
    }
    loading.value = false
  }
  // The request may have failed because the login had expired, so send it again after a login.
  onAppEvent('loginSuccess', () => {
    if (failure.value) void load()
    else if (pages.hasPageLoadFailed.value) void pages.reloadOpenPage()
  })

  return {
    /** `loading` is false and `failure` empty as soon as there is a list of pages, even if a later request fails. */
    loading: computed(() => loading.value && !pages.isLoaded.value),
    failure: computed(() => (pages.isLoaded.value ? '' : failure.value)),
    /** Whether a retry is pointless, because the comic was deleted or the user may not edit it. */
    isPermanentFailure,
    load,
  }
}
