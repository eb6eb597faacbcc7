import { ref, type Ref } from 'vue'
import type { ComicShot } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction } from '../calls/comic-action'
import { reloadAfterChange } from '../calls/reload-after-change'
import { reportViolation } from '../calls/report-violation'
import type { Pages } from '../page-list/usePages'
import { CAMERA_ANGLES, faultIn, formOf, hasNewTexts, SHOT_TYPES, type ShotForm } from './shot-form'
import type { Crops } from './useCrops'
import type { Shots } from './useShots'

interface Editor {
  projectId: Ref<Id | undefined>
  pages: Pages
  shots: Shots
  crops: Crops
  showEditorMessage: (text: string) => void
}

const maxShots = 10

export function useShotChanges({ projectId, pages, shots, crops, showEditorMessage }: Editor) {
  /** The text on the loading screen, or an empty text if nothing is being saved. */
  const busyText = ref('')
  const hasShot = (matches: (shot: ComicShot) => boolean) => shots.currentShots.value.some(matches)

  const send = (action: string, fields: object) =>
    callComicAction(action, {
      project_id: projectId.value,
      page_id: pages.currentPage.value!.id,
      ...fields,
    }).catch(pages.rethrowAndReloadIfGone)

  const changeAndReload = (request: Promise<unknown>, isChangeSaved: () => boolean) =>
    reloadAfterChange(request, () => pages.selectPage(pages.currentPage.value!), isChangeSaved)

  async function runWithBusyText(text: string, work: () => Promise<void>) {
    busyText.value = text
    try {
      await work()
    } catch (failure) {
      showEditorMessage((failure as Error).message)
    }
    busyText.value = ''
  }

  async function createShot(slotIndex: number) {
    if (busyText.value) return
    if (shots.currentShots.value.length >= maxShots)
      return showEditorMessage('当前页已达到 10 个镜头上限，请拆分为新页')
    await runWithBusyText('添加镜头中...', async () => {
      const request = send('create_shot', {
        shot_type: SHOT_TYPES[2],
        camera_angle: CAMERA_ANGLES[0],
        scene_time: '',
        scene_place: '',
        scene_weather: '',
        scene_environment: '',
        scene_lighting: '',
        action_roles_json: [],
        slot_index: slotIndex,
      })
      await changeAndReload(request, () => hasShot(({ slot_index }) => Number(slot_index) === slotIndex))
      showEditorMessage('镜头已创建')
    })
  }

  async function deleteShot({ id }: ComicShot) {
    if (!(await showConfirm('确定删除该镜头吗？'))) return
    await runWithBusyText('加载中...', async () => {
      await changeAndReload(
        send('delete_shot', { shot_id: id }),
        () => !hasShot((shot) => `${shot.id}` === `${id}`),
      )
      crops.forget(id)
      showEditorMessage('镜头已删除')
    })
  }

  /** Resolves with true if the shot was saved. Otherwise the user has already seen the reason. */
  async function saveShot(shot: ComicShot, form: ShotForm, savedForm: ShotForm): Promise<boolean> {
    const fault = faultIn(form)
    if (fault) {
      showEditorMessage(fault)
      return false
    }
    return sendShot(shot, form, hasNewTexts(form, savedForm) ? '保存中…' : '保存镜头中...')
  }

  /**
   * Saves the scene (the place) that the user has chosen for a picture, if the service does not know it yet. Needed
   * before the picture is requested. Resolves with false if this failed.
   */
  const saveScene = async (shot: ComicShot) =>
    !shots.hasUnsavedScene(shot.id) || sendShot(shot, formOf(shot, []), '保存镜头中...')

  async function sendShot({ id }: ComicShot, typed: ShotForm, text: string) {
    // The user may go on typing while the request is sent, so it gets a copy of the form.
    const form: ShotForm = JSON.parse(JSON.stringify(typed))
    busyText.value = text
    try {
      const reply = await send('update_shot', { shot_id: id, ...form })
      shots.setShotFields(id, { ...form, ...(reply?.characters && { characters: reply.characters }) })
      shots.markSceneSaved(id)
      return true
    } catch (failure) {
      if (!reportViolation(failure, form.scene_time, '请修改后重试'))
        showEditorMessage((failure as Error).message)
      return false
    } finally {
      busyText.value = ''
    }
  }

  return { busyText, createShot, deleteShot, saveShot, saveScene }
}

export type ShotChanges = ReturnType<typeof useShotChanges>
