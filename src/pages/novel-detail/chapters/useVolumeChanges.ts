import { useTimeoutFn } from '@vueuse/core'
import { computed, ref } from 'vue'
import { api } from '@/api'
import type { NovelChapter, NovelVolume } from '@/api/records/novel'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, isSameId } from '@/api/replies'
import { readListPage } from '@/composables/list-page'
import { isSameTitle, sendOnce } from '@/composables/send-once'
import { showToast } from '@/platform/dialogs'
import { reportOutcome, type OutcomeOptions } from '@/shell/report-outcome'
import { showActionConfirm } from '../page-dialogs'
import type { Chapters } from './useChapters'

/** What an author does with volumes. Nothing moves on the page before the service has said yes. */
export function useVolumeChanges(
  novelId: string,
  chapters: Chapters,
  volumes: {
    /** Null while they are not known. */
    all: () => NovelVolume[] | null
    reload: () => Promise<void>
    drop: (volume: NovelVolume) => void
    lacks: (volume: NovelVolume) => Promise<boolean>
  },
) {
  const dialog = ref<'name' | 'place'>()
  /** The volume that is named; without an id a new one. */
  const named = ref<Partial<NovelVolume>>({})
  const placed = ref<NovelChapter>()
  const sending = ref(false)

  /** Other rows come up under the finger: the second tap of a double tap is not for them. */
  const { isPending: settling, start: settle } = useTimeoutFn(() => {}, 400, { immediate: false })
  const busy = computed(() => sending.value || settling.value)

  /** One change at a time. */
  async function change(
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
    if (isDone) settle()
    return isDone
  }

  const create = sendOnce<Pick<NovelVolume, 'volume_name'> & { novel_id: string }, NovelVolume>({
    send: api.addVolume,
    existingRows: volumes.all,
    loadRows: async () => ({
      code: 200,
      data: readListPage<NovelVolume>(await api.getVolumes({ novel_id: novelId })).rows,
    }),
    isCreatedFrom: (volume, { volume_name }) => isSameTitle(volume.volume_name, volume_name),
    confirmsCreation: isSuccess,
  })

  function name(volume: Partial<NovelVolume> = {}) {
    named.value = volume
    dialog.value = 'name'
  }

  async function saveName(volume_name: string) {
    if (!volume_name.trim()) return showToast('请输入分卷名称')
    const { id } = named.value
    const call = () =>
      id === undefined
        ? create({ novel_id: novelId, volume_name })
        : api.updateVolume({ volume_id: String(id), volume_name })
    const texts = { successText: '保存成功', refusalText: '保存失败', noReplyText: '保存失败，请重试' }
    const isNamed = async () => {
      await volumes.reload()
      const now = volumes.all()?.find((volume) => isSameId(volume.id, id))
      return isSameTitle(now?.volume_name, volume_name)
    }
    if (!(await change(call, texts, isNamed))) return false
    named.value.volume_name = volume_name
    void volumes.reload()
    return true
  }

  const remove = (volume: NovelVolume) =>
    showActionConfirm({
      title: '确认删除',
      content: '确定要删除这个分卷吗？删除后章节将不再归属于任何分卷。',
      async onConfirm() {
        const texts = { successText: '删除成功', refusalText: '删除失败' }
        if (
          !(await change(
            () => api.deleteVolume(volume.id),
            texts,
            () => volumes.lacks(volume),
          ))
        )
          return
        volumes.drop(volume)
        await volumes.reload()
      },
    })

  function place(chapter: NovelChapter) {
    placed.value = chapter
    dialog.value = 'place'
  }

  /** As the service says now. */
  async function standsIn(volume: NovelVolume, { id }: NovelChapter) {
    await chapters.reloadVolume(volume.id)
    return isSameId(chapters.all.value.find((chapter) => isSameId(chapter.id, id))?.volume_id, volume.id)
  }

  async function placeIn(volume: NovelVolume) {
    const chapter = placed.value!
    const call = () => api.addChapterToVolume({ chapter_id: chapter.id, volume_id: volume.id })
    const texts = { successText: '添加成功', refusalText: '添加失败' }
    if (!(await change(call, texts, () => standsIn(volume, chapter)))) return
    dialog.value = undefined
    chapters.move(chapter, volume.id)
    await volumes.reload()
  }

  async function takeOut(chapter: NovelChapter, volume: NovelVolume) {
    const call = () => api.removeChapterFromVolume({ chapter_id: chapter.id, volume_id: volume.id })
    const texts = { successText: '移出成功', refusalText: '移出失败' }
    const isOut = async () => !(await standsIn(volume, chapter))
    if (await change(call, texts, isOut)) chapters.move(chapter, null)
  }

  return { dialog, named, placed, busy, name, saveName, remove, place, placeIn, takeOut }
}
