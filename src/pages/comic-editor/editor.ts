import { inject, provide, type InjectionKey } from 'vue'
import type { ComicLayout, ComicStyle } from '@/api/records/comics'
import { usePageToast } from '@/components/creation/usePageToast'
import { usePage } from '@/platform/page-hooks'
import { useBorders } from './borders/useBorders'
import { useBilling } from './calls/useBilling'
import { useInitialLoad } from './frame/useInitialLoad'
import { useOptionList } from './frame/useOptionList'
import { usePendingSaves } from './frame/usePendingSaves'
import { useProject } from './frame/useProject'
import { useShotImages } from './images/useShotImages'
import { usePageChanges } from './page-list/usePageChanges'
import { usePages } from './page-list/usePages'
import { usePageImages } from './preview/usePageImages'
import { usePublishing } from './publishing/usePublishing'
import { useQueue } from './queue/useQueue'
import { usePortraits } from './scenes/usePortraits'
import { useScenes } from './scenes/useScenes'
import { useCrops } from './shots/useCrops'
import { useShotChanges } from './shots/useShotChanges'
import { useShots } from './shots/useShots'
import { useStoryboard } from './split/useStoryboard'
import { useFonts } from './texts/useFonts'
import { useLayers } from './texts/useLayers'
import { useTexts } from './texts/useTexts'
import { useTutorialPictures } from './tutorial/useTutorialPictures'

/**
 * The state of the comic editor, with one member for each subject. The components read it through `useComicEditor`. A
 * "shot" is one picture of the comic, with its description.
 *
 * - Requests go through `callComicAction`, or through `billing.callBilledComicAction` if they cost credits.
 * - `reloadAfterChange` waits for a change and reloads the data. If the reply was lost, the reloaded data shows
 *   whether the change was saved.
 * - If a page or shot was deleted on another device, `pages.rethrowAndReloadIfGone` removes it from the screen.
 * - Changes appear on the screen before they are saved. `pendingSaves` sends them before another page opens, and
 *   `recentChanges` keeps late replies from undoing them.
 * - `shotImages` asks AI to draw a picture. `queue` waits until the picture is drawn, and shows it on the page.
 * - `pageImages` merges each page into a single image for the preview and for publishing.
 */
function createEditor() {
  const { chapter_id = '', source = 'novel' } = usePage().query
  const chapter = { chapter_id: parseInt(chapter_id, 10) || 0, source }
  const comicKey = `${source}:${chapter.chapter_id}`

  const { toast, showPageToast } = usePageToast()
  const showEditorMessage = (text: string) => showPageToast(text)
  const pendingSaves = usePendingSaves()

  const billing = useBilling()
  const project = useProject(chapter)
  const shots = useShots()
  const layers = useLayers()
  const commonOptions = {
    projectId: project.projectId,
    shots,
    layers,
    showEditorMessage,
    saveAll: pendingSaves.saveAll,
  }
  const pages = usePages(commonOptions)
  const borders = useBorders({ ...commonOptions, pages, pendingSaves })
  const crops = useCrops({ ...commonOptions, pages, pendingSaves, borders })
  const shotChanges = useShotChanges({ ...commonOptions, pages, crops })
  const scenes = useScenes(commonOptions)
  const queue = useQueue({ ...commonOptions, pages })
  const pageImages = usePageImages({ ...commonOptions, pages, billing })

  return {
    /** Part of the keys under which drafts of this comic are stored on the device. */
    comicKey,
    toast,
    showEditorMessage,
    pendingSaves,
    billing,
    project,
    pages,
    pageChanges: usePageChanges({ ...commonOptions, pages }),
    shots,
    crops,
    shotChanges,
    scenes,
    portraits: usePortraits(project.projectId),
    borders,
    layers,
    textEditing: useTexts({ ...commonOptions, comicKey, pages, pendingSaves }),
    queue,
    shotImages: useShotImages({ ...commonOptions, pages, shotChanges, scenes, queue, billing }),
    pageImages,
    publishing: usePublishing({ ...commonOptions, project, pages, pageImages }),
    storyboard: useStoryboard({ project, pages, billing, showEditorMessage }),
    tutorial: useTutorialPictures(4),
    styles: useOptionList<ComicStyle>('list_styles', 'styles'),
    layouts: useOptionList<ComicLayout>('list_layouts', 'items'),
    fonts: useFonts(),
    initialLoad: useInitialLoad(chapter.chapter_id, { project, pages }),
  }
}

export type ComicEditor = ReturnType<typeof createEditor>

const key: InjectionKey<ComicEditor> = Symbol('comic editor')

export function provideComicEditor() {
  const editor = createEditor()
  provide(key, editor)
  return editor
}

export const useComicEditor = () => inject(key)!
