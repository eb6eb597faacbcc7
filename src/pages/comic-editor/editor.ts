import { inject, provide, type InjectionKey } from 'vue'
import type { ComicLayout, ComicStyle } from '@/api/records/comics'
import { usePageToast } from '@/components/creation/usePageToast'
import { usePage } from '@/platform/page-hooks'
import { useBorders } from './borders/useBorders'
import { useBilling } from './calls/useBilling'
import { useLoad } from './frame/useLoad'
import { useOptions } from './frame/useOptions'
import { usePendingSaves } from './frame/usePendingSaves'
import { useProject } from './frame/useProject'
import { usePictures } from './images/usePictures'
import { usePageChanges } from './page-list/usePageChanges'
import { usePages } from './page-list/usePages'
import { useMerges } from './preview/useMerges'
import { usePublishing } from './publishing/usePublishing'
import { useQueue } from './queue/useQueue'
import { usePortraits } from './scenes/usePortraits'
import { useScenes } from './scenes/useScenes'
import { useCrops } from './shots/useCrops'
import { useShotChanges } from './shots/useShotChanges'
import { useShots } from './shots/useShots'
import { useSplit } from './split/useSplit'
import { useFonts } from './texts/useFonts'
import { useLayers } from './texts/useLayers'
import { useTexts } from './texts/useTexts'
import { useTutorialPictures } from './tutorial/useTutorialPictures'

/**
 * What the areas of the comic editor share: its message line, and a member for every subject.
 *
 * - The service is asked through `callComicAction`, and through `billing.callBilledComicAction` for what costs words: its
 *   author agrees to a price once, also when the order fails after that.
 * - `makeChange` looks for what was not answered, `pages.rejectGone` takes off the screen what was deleted elsewhere.
 * - What an author has changed stands over what the service tells until it has taken it (`recentChanges`); `saves` sends
 *   what is left before another page opens.
 * - `pictures` orders them, one at a time for a shot; `queue` waits for them and puts each into its shot. `merges` makes
 *   whole pages pictures, for a preview and before publishing.
 */
function createEditor() {
  const { chapter_id = '', source = 'novel' } = usePage().query
  const chapter = { chapter_id: parseInt(chapter_id, 10) || 0, source }
  const comic = `${source}:${chapter.chapter_id}`

  const { toast: message, showPageToast } = usePageToast()
  const say = (text: string) => showPageToast(text)
  const saves = usePendingSaves()

  const billing = useBilling()
  const project = useProject(chapter)
  const shots = useShots()
  const layers = useLayers()
  const common = { projectId: project.projectId, shots, layers, say, saveAll: saves.saveAll }
  const pages = usePages(common)
  const borders = useBorders({ ...common, pages, saves })
  const crops = useCrops({ ...common, pages, saves, borders })
  const shotChanges = useShotChanges({ ...common, pages, crops })
  const scenes = useScenes(common)
  const queue = useQueue({ ...common, pages })
  const merges = useMerges({ ...common, pages, billing })

  return {
    /** What is kept on the device goes by this name. */
    comic,
    message,
    say,
    saves,
    billing,
    project,
    pages,
    pageChanges: usePageChanges({ ...common, pages }),
    shots,
    crops,
    shotChanges,
    scenes,
    portraits: usePortraits(project.projectId),
    borders,
    layers,
    texts: useTexts({ ...common, comic, pages, saves }),
    queue,
    pictures: usePictures({ ...common, pages, shotChanges, scenes, queue, billing }),
    merges,
    publishing: usePublishing({ ...common, project, pages, merges }),
    split: useSplit({ project, pages, billing, say }),
    tutorial: useTutorialPictures(4),
    styles: useOptions<ComicStyle>('list_styles', 'styles'),
    layouts: useOptions<ComicLayout>('list_layouts', 'items'),
    fonts: useFonts(),
    load: useLoad(chapter.chapter_id, { project, pages }),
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
