import { promiseTimeout } from '@vueuse/core'
import { onScopeDispose, ref } from 'vue'
import { refusalReason } from '@/api/outcomes'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'

/** Returns why it went no further. */
type Step = () => Promise<string | void>

/**
 * Loads the novel, its chapters and its volumes side by side; of several problems the novel's own is told. Of several
 * loads only the newest has a say.
 */
export function useNovelLoad(
  reloadNovel: Step,
  reloadChapters: Step,
  reloadVolumes: (chapters: Promise<unknown>) => Promise<void>,
) {
  const loading = ref(false)
  /** The chapters can be read. */
  const areChaptersLoaded = ref(false)
  /** What the user read when the last load failed. */
  const loadFailure = ref('')
  let newestLoad = 0
  onScopeDispose(() => newestLoad++)

  async function loadNovelDetail(tells = true) {
    const load = ++newestLoad
    loading.value = true
    const begin = (step: Step) => step().catch((reason) => refusalReason(reason, '加载失败，请刷新重试'))
    const novel = begin(reloadNovel)
    const chapters = begin(reloadChapters)
    const volumes = reloadVolumes(chapters)

    const problem = (await novel) || (await chapters)
    if (load !== newestLoad) return
    if (!problem) await showChapters(volumes)
    if (load !== newestLoad) return
    loading.value = false
    loadFailure.value = problem ?? ''
    if (problem && tells && hasLoginToken()) showToast(problem)
  }

  /** On a quick line nothing jumps; on a slow one the chapters do not wait for their volumes. */
  async function showChapters(volumes: Promise<void>) {
    await Promise.race([volumes, promiseTimeout(700)])
    areChaptersLoaded.value = true
  }

  return { loading, areChaptersLoaded, loadFailure, loadNovelDetail }
}
