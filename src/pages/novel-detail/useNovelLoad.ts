import { promiseTimeout } from '@vueuse/core'
import { onScopeDispose, ref } from 'vue'
import { showToast } from '@/platform/dialogs'

/** Returns why it went no further. */
type Step = () => Promise<string | void>

/** Loads the novel, then its chapters, then its volumes. Of several loads only the newest goes on and has a say. */
export function useNovelLoad(reloadNovel: Step, reloadChapters: Step, reloadVolumes: Step) {
  const loading = ref(false)
  /** The chapters can be read. */
  const complete = ref(false)
  /** What the user read when the last load failed. */
  const failure = ref('')
  let newestLoad = 0
  onScopeDispose(() => newestLoad++)

  async function loadNovelDetail() {
    const load = ++newestLoad
    loading.value = true
    let problem: string | void = ''
    for (const step of [reloadNovel, reloadChapters, awaitVolumes]) {
      problem = await step().catch(() => '加载失败，请刷新重试')
      if (load !== newestLoad) return
      if (problem) break
    }
    loading.value = false
    failure.value = problem ?? ''
    if (problem) showToast(problem)
  }

  /** On a quick line nothing jumps; on a slow one the chapters do not wait for their volumes. */
  async function awaitVolumes() {
    await Promise.race([reloadVolumes(), promiseTimeout(700)])
    complete.value = true
  }

  return { loading, complete, failure, loadNovelDetail }
}
