import { promiseTimeout } from '@vueuse/core'
import { inject, onScopeDispose, provide, ref, type InjectionKey } from 'vue'
import { showToast } from '@/platform/dialogs'
import { usePage } from '@/platform/page-hooks'
import { useChapters } from './chapters/useChapters'
import { useVolumes } from './chapters/useVolumes'
import { useCharacters } from './characters/useCharacters'
import { useForeshadows } from './foreshadows/useForeshadows'
import { useChapterDrawer } from './new-chapter/useChapterDrawer'
import { useOutlineDrawer } from './outline/wizard/useOutlineDrawer'
import { usePlotLines } from './plot-lines/usePlotLines'
import { useTimeline } from './timeline/useTimeline'
import { useNovel } from './useNovel'
import { useTabs } from './useTabs'

/** What the areas of one novel's workspace share: the novel itself, and a member for every subject. */
function createWorkspace() {
  const { id = '' } = usePage().query
  const novelId = /^\d+$/.test(id) ? id : ''

  const { novel, reloadNovel, saveNovel } = useNovel(novelId)
  const chapters = useChapters(novelId)
  const volumes = useVolumes(novelId, chapters)
  const foreshadows = useForeshadows(novel)
  const plotLines = usePlotLines(novelId)
  const timeline = useTimeline(novelId, plotLines)
  const characters = useCharacters(novelId, novel)

  const loading = ref(false)
  /** The chapters can be read. */
  const complete = ref(false)
  /** What the user read when the last load failed. */
  const failure = ref('')
  let newestLoad = 0
  onScopeDispose(() => newestLoad++)

  /** Each step waits for the one before, and returns why it went no further. */
  async function loadNovelDetail() {
    const load = ++newestLoad
    loading.value = true
    let problem: string | void = ''
    for (const step of [reloadNovel, chapters.reload, awaitVolumes]) {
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
    const arriving = volumes.reload()
    await Promise.race([arriving, promiseTimeout(700)])
    complete.value = true
    await arriving
  }

  /** After a while elsewhere: chapters are written on pages of their own, and move much of this on. */
  function refresh() {
    if (!novelId) return
    void loadNovelDetail()
    foreshadows.refresh()
    if (plotLines.loaded.value) void timeline.reload()
    if (characters.loaded.value) void characters.reload()
  }

  return {
    novelId,
    novel,
    saveNovel,
    loading,
    complete,
    failure,
    loadNovelDetail,
    refresh,
    chapters,
    volumes,
    foreshadows,
    chapterDrawer: useChapterDrawer(novelId, chapters),
    outlineDrawer: useOutlineDrawer(novelId),
    plotLines,
    timeline,
    characters,
    ...useTabs(),
  }
}

export type Workspace = ReturnType<typeof createWorkspace>

const key: InjectionKey<Workspace> = Symbol('workspace')

export function provideWorkspace() {
  const workspace = createWorkspace()
  provide(key, workspace)
  return workspace
}

export const useWorkspace = () => inject(key)!
