import { useTimeoutFn } from '@vueuse/core'
import { computed, ref } from 'vue'
import { api } from '@/api'
import type { NovelChapter, NovelVolume } from '@/api/records/novel'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, isSameId } from '@/api/replies'
import { readListPage } from '@/composables/list-page'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'
import { showToast } from '@/platform/dialogs'
import { reportOutcome, type OutcomeOptions } from '@/shell/report-outcome'
import { showActionConfirm } from '../page-dialogs'
import type { Chapters } from './useChapters'

/**
 * Creates, renames and deletes volumes, and moves chapters into and out of them. The page shows a change only after
 * the service has confirmed it.
 */
export function useVolumeChanges(
  novelId: string,
  chapters: Chapters,
  volumes: {
    /** Returns null if the volumes are not loaded. */
    all: () => NovelVolume[] | null
    reload: () => Promise<void>
    removeRow: (volume: NovelVolume) => void
    isGoneAfterRefresh: (volume: NovelVolume) => Promise<boolean>
  },
) {
  const shownDialog = ref<'name' | 'volume'>()
  /** The volume whose name is being edited. A new volume has no id. */
  const editedVolume = ref<Partial<NovelVolume>>({})
  const chapterToAdd = ref<NovelChapter>()
  const sending = ref(false)

  /**
   * After a change other rows move up under the user's finger. Taps are ignored for a moment, so that a double tap
   * does not change the next row as well.
   */
  const { isPending: ignoresTaps, start: ignoreTaps } = useTimeoutFn(() => {}, 400, { immediate: false })
  const busy = computed(() => sending.value || ignoresTaps.value)

  /** Sends a change, unless another one is being sent. Resolves with true if the service has saved the change. */
  async function sendChange(
    call: () => Promise<ApiReply>,
    texts: OutcomeOptions,
    checkDone: OutcomeOptions['checkDone'],
  ) {
    if (sending.value) return false
    sending.value = true
    const isDone = Boolean(
      await reportOutcome(call(), { noReplyText: texts.refusalText, ...texts, checkDone }),
    )
    sending.value = false
    if (isDone) ignoreTaps()
    return isDone
  }

  const create = createOnceSender<Pick<NovelVolume, 'volume_name'> & { novel_id: string }, NovelVolume>({
    send: api.addVolume,
    existingRows: volumes.all,
    loadRows: async () => ({
      code: 200,
      data: readListPage<NovelVolume>(await api.getVolumes({ novel_id: novelId })).rows,
    }),
    isCreatedFrom: (volume, { volume_name }) => isSameTrimmed(volume.volume_name, volume_name),
    confirmsCreation: isSuccess,
  })

  function openNameDialog(volume: Partial<NovelVolume> = {}) {
    editedVolume.value = volume
    shownDialog.value = 'name'
  }

  async function saveName(volume_name: string) {
    if (!volume_name.trim()) return showToast('请输入分卷名称')
    const { id } = editedVolume.value
    const call = () =>
      id === undefined
        ? create({ novel_id: novelId, volume_name })
        : api.updateVolume({ volume_id: String(id), volume_name })
    const texts = { successText: '保存成功', refusalText: '保存失败', noReplyText: '保存失败，请重试' }
    const isNameSaved = async () => {
      await volumes.reload()
      const volumeNow = volumes.all()?.find((volume) => isSameId(volume.id, id))
      return isSameTrimmed(volumeNow?.volume_name, volume_name)
    }
    if (!(await sendChange(call, texts, isNameSaved))) return false
    editedVolume.value.volume_name = volume_name
    void volumes.reload()
    return true
  }

  const confirmAndDelete = (volume: NovelVolume) =>
    showActionConfirm({
      title: '确认删除',
      content: '确定要删除这个分卷吗？删除后章节将不再归属于任何分卷。',
      async onConfirm() {
        const texts = { successText: '删除成功', refusalText: '删除失败' }
        if (
          !(await sendChange(
            () => api.deleteVolume(volume.id),
            texts,
            () => volumes.isGoneAfterRefresh(volume),
          ))
        )
          return
        volumes.removeRow(volume)
        await volumes.reload()
      },
    })

  function openVolumeChoice(chapter: NovelChapter) {
    chapterToAdd.value = chapter
    shownDialog.value = 'volume'
  }

  /**
   * Loads the chapters of the volume again, and returns true if the chapter is among them. Used when the reply to a
   * move was lost.
   */
  async function isInVolume(volume: NovelVolume, { id }: NovelChapter) {
    await chapters.loadVolumeChapters(volume.id)
    return isSameId(chapters.all.value.find((chapter) => isSameId(chapter.id, id))?.volume_id, volume.id)
  }

  async function addToVolume(volume: NovelVolume) {
    const chapter = chapterToAdd.value!
    const call = () => api.addChapterToVolume({ chapter_id: chapter.id, volume_id: volume.id })
    const texts = { successText: '添加成功', refusalText: '添加失败' }
    if (!(await sendChange(call, texts, () => isInVolume(volume, chapter)))) return
    shownDialog.value = undefined
    chapters.applyMove(chapter, volume.id)
    await volumes.reload()
  }

  async function removeFromVolume(chapter: NovelChapter, volume: NovelVolume) {
    const call = () => api.removeChapterFromVolume({ chapter_id: chapter.id, volume_id: volume.id })
    const texts = { successText: '移出成功', refusalText: '移出失败' }
    const isRemoved = async () => !(await isInVolume(volume, chapter))
    if (await sendChange(call, texts, isRemoved)) chapters.applyMove(chapter, null)
  }

  return {
    shownDialog,
    editedVolume,
    chapterToAdd,
    busy,
    openNameDialog,
    saveName,
    confirmAndDelete,
    openVolumeChoice,
    addToVolume,
    removeFromVolume,
  }
}
