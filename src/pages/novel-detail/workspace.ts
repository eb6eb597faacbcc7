import { inject, provide, type InjectionKey } from 'vue'
import type { Novel } from '@/api/records/novel'
import { usePage } from '@/platform/page-hooks'
import { useChapters } from './chapters/useChapters'
import { useVolumes } from './chapters/useVolumes'
import { useCharacters } from './characters/useCharacters'
import { useForeshadows } from './foreshadows/useForeshadows'
import { useCoverDrawer } from './header/useCoverDrawer'
import { useChapterDrawer } from './new-chapter/useChapterDrawer'
import { useOutline } from './outline/useOutline'
import { useOutlineDrawer } from './outline/wizard/useOutlineDrawer'
import { usePlotLines } from './plot-lines/usePlotLines'
import { useTemplateSettings } from './settings/useTemplateSettings'
import { useTimeline } from './timeline/useTimeline'
import { useNovel } from './useNovel'
import { useNovelLoad } from './useNovelLoad'
import { useTabs } from './useTabs'

/** The state of the novel page. Its components read it through `useWorkspace`. */
function createWorkspace() {
  const { id = '' } = usePage().query
  const novelId = /^\d+$/.test(id) ? id : ''

  const { novel, markOutdated, reloadNovel, renameNovel, saveNovelInfo } = useNovel(novelId)
  const chapters = useChapters(novelId)
  const volumes = useVolumes(novelId, chapters)
  const novelLoad = useNovelLoad(reloadNovel, chapters.reload, volumes.loadVolumes)
  const { loadNovelDetail } = novelLoad

  const outline = useOutline({ novel, saveNovelInfo, loadNovelDetail })
  const settings = useTemplateSettings({ novel, saveNovelInfo, loadNovelDetail })
  const foreshadows = useForeshadows(novel)
  const plotLines = usePlotLines(novelId)
  const timeline = useTimeline(novelId, plotLines)
  const characters = useCharacters(novelId, novel)

  /**
   * Reloads the novel after a change that was not made with `saveNovelInfo`, such as a new outline from the wizard.
   */
  function reloadAfterChange(savedChanges?: Partial<Novel>) {
    markOutdated(savedChanges)
    return loadNovelDetail()
  }

  /**
   * Called whenever the page is shown. The user may have written a chapter on another page. That also changes the
   * characters, the plot lines and the foreshadows (伏笔, hints that a later chapter resolves).
   */
  function refresh() {
    if (!novelId) return
    void reloadAfterChange()
    foreshadows.reloadIfLoaded()
    if (plotLines.loaded.value) void timeline.loadTimeline()
    if (characters.loaded.value) void characters.reload()
  }

  return {
    novelId,
    novel,
    renameNovel,
    ...novelLoad,
    reloadAfterChange,
    refresh,
    chapters,
    volumes,
    outline,
    settings,
    foreshadows,
    coverDrawer: useCoverDrawer(novelId),
    chapterDrawer: useChapterDrawer(novelId),
    outlineDrawer: useOutlineDrawer(novelId),
    plotLines,
    timeline,
    characters,
    ...useTabs(),
  }
}

export type Workspace = ReturnType<typeof createWorkspace>

const workspaceKey: InjectionKey<Workspace> = Symbol('workspace')

export function provideWorkspace() {
  const workspace = createWorkspace()
  provide(workspaceKey, workspace)
  return workspace
}

export const useWorkspace = () => inject(workspaceKey)!
