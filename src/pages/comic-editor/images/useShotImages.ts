import { shallowRef } from 'vue'
import type { ComicShot, ShotHistoryItem } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { callComicAction } from '../calls/comic-action'
import { makeChange } from '../calls/make-change'
import { reportFailedRequest } from '../calls/report-failed-request'
import { reportFullQueue } from '../calls/report-full-queue'
import type { Scenes } from '../scenes/useScenes'
import type { Shots } from '../shots/useShots'
import { isWaiting, useOrders, type OrdersEditor } from './useOrders'

interface Editor extends OrdersEditor {
  shots: Shots
  scenes: Scenes
  showMessage: (text: string) => void
}

const tellMissing = (text: string) =>
  void showAlert(text, { title: '前置镜头未生成', confirmText: '知道了', closesOnOutsideTap: true })

/** The pictures of shots: drawn, changed in part, and taken back from earlier ones. */
export function useShotImages(editor: Editor) {
  const { projectId, pages, shots, scenes, queue, showMessage } = editor
  const order = useOrders(editor)
  /** Whose picture is open to be painted on. */
  const editedShot = shallowRef<ComicShot>()
  /** Whose earlier pictures are open. */
  const historyShot = shallowRef<ComicShot>()
  let lastHistory: Id | undefined

  function showHistory(shot: ComicShot) {
    lastHistory = shot.id
    historyShot.value = shot
  }

  async function chooseScene({ id }: ComicShot) {
    showMessage('请先为镜头选择场景')
    const scene = await scenes.choose()
    if (!scene) return
    shots.chooseScene(id, scene)
    showMessage(`已选择场景「${scene.name}」`)
  }

  /** The shot before it on the page, as long as it neither has a picture nor waits for one. */
  const missingBefore = ({ shot_no }: ComicShot) =>
    shots.list.value.find(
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
    const before = again ? undefined : missingBefore(shot)
    if (before) {
      const place = `第${pages.currentPage.value!.page_no}页镜头#${before.shot_no}`
      return tellMissing(`前置镜头（${place}）未生成且未加入队列，请先将前置镜头加入队列。`)
    }
    const fields = { is_regenerate: again, confirmed: false }
    try {
      const reply = await order({ action: 'generate_shot_image', shot, fields })
      if (!reply) return
      if (reply.need_prev_shot) tellMissing(reply.message || '前置镜头未生成，请先将前置镜头加入队列。')
      else if (isWaiting(reply)) showMessage(`镜头 #${shot.shot_no} 已加入生成队列`)
      else if (reply.status === 'completed') {
        const now = shots.list.value.find(({ id }) => isSameId(id, shot.id))
        if (now && lastHistory === now.id) showHistory(now)
        showMessage(`镜头 #${shot.shot_no} 生成完成`)
      }
    } catch (failure) {
      reportFailedRequest((failure as Error).message, showMessage, '生成失败：')
    }
  }

  function edit(shot: ComicShot) {
    if (shot.shot_image_url) editedShot.value = shot
    else showMessage('请先生成该镜头图片')
  }

  /** An empty mask stands for the whole picture. True when the service has taken it. */
  async function changePart(shot: ComicShot, edit_prompt: string, mask_image: string): Promise<boolean> {
    const fields = { edit_prompt, mask_image }
    try {
      const reply = await order({ action: 'edit_shot_image', shot, fields, task_type: 3 })
      if (!reply) return false
      if (!isWaiting(reply)) shots.bumpImageVersion(shot.id)
      showMessage(isWaiting(reply) ? '局部编辑已加入队列' : '局部编辑完成')
      return true
    } catch (failure) {
      if (!reportFullQueue(failure))
        reportFailedRequest((failure as Error).message || '生成失败：', showMessage)
      return false
    }
  }

  async function takeBack(shot: ComicShot, { id, image_url }: ShotHistoryItem) {
    historyShot.value = undefined
    const fields = { project_id: projectId.value, shot_id: shot.id, history_id: id }
    const isMade = () => shots.list.value.some((now) => now.shot_image_url === image_url)
    const applied = callComicAction('apply_shot_history', fields).then(
      () => shots.showPicture({ id: shot.id, shot_image_url: image_url }),
      pages.rethrowAndReloadIfGone,
    )
    try {
      await makeChange(applied, queue.reloadWithImages, isMade)
      shots.bumpImageVersion(shot.id)
      showMessage('已切换到历史版本')
    } catch (failure) {
      showMessage((failure as Error).message || '生成失败：')
    }
  }

  return { generate, editedShot, edit, changePart, historyShot, showHistory, takeBack }
}
