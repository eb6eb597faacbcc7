import { shallowRef } from 'vue'
import type { ComicShot, ShotHistoryItem } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { callComicAction } from '../calls/comic-action'
import { reloadAfterChange } from '../calls/reload-after-change'
import { reportFailedRequest } from '../calls/report-failed-request'
import { reportFullQueue } from '../calls/report-full-queue'
import type { Scenes } from '../scenes/useScenes'
import type { Shots } from '../shots/useShots'
import { isImageUnfinished, useImageRequest, type EditorForImages } from './useImageRequest'

interface Editor extends EditorForImages {
  shots: Shots
  scenes: Scenes
  showEditorMessage: (text: string) => void
}

const showMissingShotAlert = (text: string) =>
  void showAlert(text, { title: '前置镜头未生成', confirmText: '知道了', closesOnOutsideTap: true })

/** The pictures of the comic: generates them, edits a part of them, and restores earlier ones. */
export function useShotImages(editor: Editor) {
  const { projectId, pages, shots, scenes, queue, showEditorMessage } = editor
  const requestImage = useImageRequest(editor)
  /** The comic picture that is open in the sheet 局部编辑, where AI changes a part of it. */
  const editedShot = shallowRef<ComicShot>()
  /** The comic picture whose earlier versions are listed in the sheet 历史记录. */
  const historyShot = shallowRef<ComicShot>()
  /**
   * The comic picture for which the user last opened 历史记录, the list of its versions. When `generate` receives a new
   * version of this picture, it opens the list to show it.
   */
  let lastHistoryShotId: Id | undefined

  function showHistory(shot: ComicShot) {
    lastHistoryShotId = shot.id
    historyShot.value = shot
  }

  async function chooseScene({ id }: ComicShot) {
    showEditorMessage('请先为镜头选择场景')
    const scene = await scenes.choose()
    if (!scene) return
    shots.chooseScene(id, scene)
    showEditorMessage(`已选择场景「${scene.name}」`)
  }

  /**
   * Returns the previous comic picture if it was neither drawn nor requested. The user has to request it first,
   * because the service draws the pictures of a page in order.
   */
  const missingPreviousShot = ({ shot_no }: ComicShot) =>
    shots.currentShots.value.find(
      (shot) =>
        Number(shot.shot_no) === Number(shot_no) - 1 &&
        !shot.shot_image_url &&
        !shot.generated_image_url &&
        !queue.isShotBusy(shot.id) &&
        Number(shot.shot_status) !== 3,
    )

  async function generate(shot: ComicShot, { again }: { again: boolean }) {
    if (queue.isShotBusy(shot.id)) return
    if (!Number(shot.selected_scene_id || shot.scene_id)) return chooseScene(shot)
    const previousShot = again ? undefined : missingPreviousShot(shot)
    if (previousShot) {
      const shotName = `第${pages.currentPage.value!.page_no}页镜头#${previousShot.shot_no}`
      return showMissingShotAlert(`前置镜头（${shotName}）未生成且未加入队列，请先将前置镜头加入队列。`)
    }
    const fields = { is_regenerate: again, confirmed: false }
    try {
      const reply = await requestImage({ action: 'generate_shot_image', shot, fields })
      if (!reply) return
      if (reply.need_prev_shot)
        showMissingShotAlert(reply.message || '前置镜头未生成，请先将前置镜头加入队列。')
      else if (isImageUnfinished(reply)) showEditorMessage(`镜头 #${shot.shot_no} 已加入生成队列`)
      else if (reply.status === 'completed') {
        const currentShot = shots.currentShots.value.find(({ id }) => isSameId(id, shot.id))
        if (currentShot && lastHistoryShotId === currentShot.id) showHistory(currentShot)
        showEditorMessage(`镜头 #${shot.shot_no} 生成完成`)
      }
    } catch (failure) {
      reportFailedRequest((failure as Error).message, showEditorMessage, '生成失败：')
    }
  }

  function openPartialEdit(shot: ComicShot) {
    if (shot.shot_image_url) editedShot.value = shot
    else showEditorMessage('请先生成该镜头图片')
  }

  /**
   * Asks the service to change the part of a picture that is white in `mask_image`. If `mask_image` is empty, the
   * whole picture is redrawn. Resolves with true if the service has accepted the request.
   */
  async function submitPartialEdit(
    shot: ComicShot,
    edit_prompt: string,
    mask_image: string,
  ): Promise<boolean> {
    const fields = { edit_prompt, mask_image }
    try {
      const reply = await requestImage({ action: 'edit_shot_image', shot, fields, task_type: 3 })
      if (!reply) return false
      if (!isImageUnfinished(reply)) shots.bumpImageVersion(shot.id)
      showEditorMessage(isImageUnfinished(reply) ? '局部编辑已加入队列' : '局部编辑完成')
      return true
    } catch (failure) {
      if (!reportFullQueue(failure))
        reportFailedRequest((failure as Error).message || '生成失败：', showEditorMessage)
      return false
    }
  }

  async function restoreImage(shot: ComicShot, { id, image_url }: ShotHistoryItem) {
    historyShot.value = undefined
    const fields = { project_id: projectId.value, shot_id: shot.id, history_id: id }
    const isChangeSaved = () => shots.currentShots.value.some((now) => now.shot_image_url === image_url)
    const restoreRequest = callComicAction('apply_shot_history', fields).then(
      () => shots.updateShotImage({ id: shot.id, shot_image_url: image_url }),
      pages.rethrowAndReloadIfGone,
    )
    try {
      await reloadAfterChange(restoreRequest, queue.reloadWithPictures, isChangeSaved)
      shots.bumpImageVersion(shot.id)
      showEditorMessage('已切换到历史版本')
    } catch (failure) {
      showEditorMessage((failure as Error).message || '生成失败：')
    }
  }

  return { generate, editedShot, openPartialEdit, submitPartialEdit, historyShot, showHistory, restoreImage }
}
