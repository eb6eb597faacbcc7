import { reactive, type Ref } from 'vue'
import { isOutcomeUnknown } from '@/api/outcomes'
import type { ComicScene } from '@/api/records/comics'
import type { ApiError, Id } from '@/api/records/reply'
import { isSuccess, rowsOrEmpty } from '@/api/replies'
import { updateRow } from '@/composables/update-row'
import { createOnceSender } from '@/composables/send-once'
import { usePagedList } from '@/composables/usePagedList'
import { useDebouncedSearch } from '@/composables/useDebouncedSearch'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction } from '../calls/comic-action'
import { reportFailedRequest } from '../calls/report-failed-request'
import { sceneForm, type SceneForm } from './scene-form'
import { sceneId } from './scene-tree'
import { useSheetChoice } from './useSheetChoice'

interface Editor {
  projectId: Ref<Id | undefined>
  showEditorMessage: (text: string) => void
}
type SceneBody = SceneForm & { scene_id: number }

/** The scenes of a comic: the places that its pictures show. */
export function useScenes({ projectId, showEditorMessage }: Editor) {
  /** `openedFor` is set while the sheet with the scenes is open, and says what the user does there. */
  const { openedFor, openFor, closeWith } = useSheetChoice<'manage' | 'choose', ComicScene>()

  const call = (action: string, fields: object) =>
    callComicAction(action, { project_id: projectId.value, ...fields })
  const listPage = (page: number, keyword: string) => call('list_scenes', { page, page_size: 20, keyword })
  const scenesIn = (reply: unknown) => rowsOrEmpty<ComicScene>(reply, 'scenes')

  const list = reactive(
    usePagedList<ComicScene>(({ page }) => listPage(page, search.searchedText), {
      readRows: scenesIn,
      keyOf: sceneId,
    }),
  )
  const search = reactive(useDebouncedSearch(600, () => void list.clearAndReload()))

  function open(purpose: 'manage' | 'choose') {
    if (search.typedText || search.searchedText) {
      search.typedText = ''
      search.searchNow()
    } else void list.reload()
    return openFor(purpose)
  }

  const findScenesByName = async (name: string) => scenesIn(await listPage(1, name))

  const hasSameFields = (one: Partial<ComicScene>, other: Partial<ComicScene>) =>
    JSON.stringify(sceneForm(one)) === JSON.stringify(sceneForm(other))
  const send = createOnceSender<SceneBody, ComicScene>({
    send: async (body) => ({ code: 200, data: await call('save_scene', body) }),
    existingRows: () => [],
    loadRows: async ({ name }) => ({ code: 200, data: await findScenesByName(name) }),
    isCreatedFrom: (scene, body) =>
      hasSameFields(scene, body) && (!body.scene_id || sceneId(scene) === body.scene_id),
    confirmsCreation: isSuccess,
  })

  /** Saves a scene, or creates a new one if `id` is 0. Resolves with true on success. */
  async function save(id: number, form: SceneForm): Promise<boolean> {
    try {
      await send({ scene_id: id, ...form, name: form.name.trim() })
    } catch (failure) {
      reportFailedRequest((failure as Error).message, showEditorMessage)
      return false
    }
    const listedScene = list.rows.find((scene) => sceneId(scene) === id)
    updateRow(listedScene, form)
    void list.reload()
    showEditorMessage(id ? '场景已更新' : '场景已创建')
    return true
  }

  async function remove(scene: ComicScene): Promise<boolean> {
    if (!(await showConfirm(`确定删除场景「${scene.name}」吗？`))) return false
    const id = sceneId(scene)
    const isDeleted = () =>
      findScenesByName(scene.name).then(
        (scenes) => scenes.every((other) => sceneId(other) !== id),
        () => false,
      )
    try {
      await call('delete_scene', { scene_id: id })
    } catch (failure) {
      if (!isOutcomeUnknown(failure as ApiError) || !(await isDeleted())) {
        showEditorMessage((failure as Error).message)
        return false
      }
    }
    void list.reload()
    showEditorMessage('场景已删除')
    return true
  }

  return {
    openedFor,
    closeWith,
    openSceneList: () => void open('manage'),
    /**
     * Lets the user choose a scene (a place) for a comic picture. Resolves with undefined if the user closes the list
     * without a choice.
     */
    choose: () => open('choose'),
    list,
    search,
    save,
    remove,
  }
}

export type Scenes = ReturnType<typeof useScenes>
