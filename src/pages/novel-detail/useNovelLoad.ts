import { promiseTimeout } from '@vueuse/core'
import { onScopeDispose, ref } from 'vue'
import { refusalReason } from '@/api/outcomes'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'

/** If loading fails, resolves with the error text or rejects. */
type Load = () => Promise<string | void>

/**
 * Loads the novel, its chapters and its volumes at the same time. If several fail, the user sees the error of the
 * novel itself. If another load is started meanwhile, only the newest one counts.
 */
export function useNovelLoad(
  reloadNovel: Load,
  reloadChapters: Load,
  reloadVolumes: (chaptersLoad: Promise<unknown>) => Promise<void>,
) {
  const pageLoading = ref(false)
  const areChaptersLoaded = ref(false)
  /** The error text of the last load; empty if it succeeded. */
  const loadFailure = ref('')
  let newestLoad = 0
  onScopeDispose(() => newestLoad++)

  async function loadNovelDetail(showsFailure = true) {
    const thisLoad = ++newestLoad
    pageLoading.value = true
    const loadPart = (reload: Load) =>
      reload().catch((reason) => refusalReason(reason, '加载失败，请刷新重试'))
    const novelLoad = loadPart(reloadNovel)
    const chaptersLoad = loadPart(reloadChapters)
    const volumesLoad = reloadVolumes(chaptersLoad)

    const failure = (await novelLoad) || (await chaptersLoad)
    if (thisLoad !== newestLoad) return
    if (!failure) await showChapters(volumesLoad)
    if (thisLoad !== newestLoad) return
    pageLoading.value = false
    loadFailure.value = failure ?? ''
    if (failure && showsFailure && hasLoginToken()) showToast(failure)
  }

  /** Waits up to 0.7 seconds for the volumes, so that the chapters do not jump when the volumes appear above them. */
  async function showChapters(volumesLoad: Promise<void>) {
    await Promise.race([volumesLoad, promiseTimeout(700)])
    areChaptersLoaded.value = true
  }

  return { pageLoading, areChaptersLoaded, loadFailure, loadNovelDetail }
}
