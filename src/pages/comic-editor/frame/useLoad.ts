import { computed, ref } from 'vue'
import { isForbiddenOrGone } from '@/api/outcomes'
import type { ApiError } from '@/api/records/reply'
import { onAppEvent } from '@/platform/events'
import type { Pages } from '../page-list/usePages'
import type { Project } from './useProject'

/** The way to the first page: the chapter's comic, then its pages. */
export function useLoad(chapterId: number, { project, pages }: { project: Project; pages: Pages }) {
  const loading = ref(false)
  const failure = ref('')
  const isFinal = ref(false)

  async function load() {
    if (!chapterId) return
    loading.value = true
    failure.value = ''
    isFinal.value = false
    try {
      if (!project.record.value) await project.loadProject()
      void project.loadCharacters()
      await pages.loadPages()
    } catch (reason) {
      failure.value = `加载工程失败：${(reason as Error).message}`
      isFinal.value = isForbiddenOrGone(reason as ApiError)
    }
    loading.value = false
  }
  // What failed because the login had ended is asked for by the page that lies beneath the login.
  onAppEvent('loginSuccess', () => {
    if (failure.value) void load()
    else if (pages.openingFailed.value) void pages.reopenPage()
  })

  return {
    /** Both until there is a list of pages. */
    loading: computed(() => loading.value && !pages.isLoaded.value),
    failure: computed(() => (pages.isLoaded.value ? '' : failure.value)),
    /** Asking again is in vain. */
    isFinal,
    load,
  }
}
