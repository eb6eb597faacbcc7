import { ref } from 'vue'
import { api } from '@/api'
import type { NovelChapter, NovelVolume } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { askNoticeConfirm } from '../page-dialogs'
import type { NovelWorkspace } from '../useNovel'

/** Volumes, and which chapter stands in which. Nothing moves on the page before the service has said yes. */
export function useVolumes(workspace: NovelWorkspace) {
  const { novelId, volumes, expandedVolumeId, loadVolumes, loadVolumeChapters, leaveVolume } = workspace
  /** The volume being named; without an id a new one. */
  const edited = ref<Partial<NovelVolume> | null>(null)
  const placing = ref<NovelChapter | null>(null)
  const busy = ref(false)

  /** One change at a time; true when the service agreed. */
  async function change(call: () => Promise<any>, refused: string, failed = refused) {
    if (busy.value) return false
    busy.value = true
    try {
      const reply = await call()
      if (accepted(reply)) return true
      showToast(replyText(reply, refused))
    } catch {
      showToast(failed)
    } finally {
      busy.value = false
    }
    return false
  }

  function expand(volume: Id) {
    expandedVolumeId.value = expandedVolumeId.value === volume ? null : volume
    if (expandedVolumeId.value !== null) void loadVolumeChapters(volume)
  }

  async function save(name: string) {
    if (!name.trim()) return showToast('请输入分卷名称')
    const id = edited.value?.id
    const call = () =>
      id === undefined
        ? api.addVolume({ novel_id: String(novelId.value), volume_name: name })
        : api.updateVolume({ volume_id: String(id), volume_name: name })
    if (!(await change(call, '保存失败', '保存失败，请重试'))) return
    showToast({ title: '保存成功', icon: 'success' })
    edited.value = null
    await loadVolumes()
  }

  async function remove({ id }: NovelVolume) {
    const question = '确定要删除这个分卷吗？删除后章节将不再归属于任何分卷。'
    if (!(await askNoticeConfirm('确认删除', question))) return
    if (!(await change(() => api.deleteVolume(id), '删除失败'))) return
    showToast({ title: '删除成功', icon: 'success' })
    leaveVolume(id)
    volumes.value = volumes.value.filter((volume) => volume.id !== id)
    await loadVolumes()
  }

  async function place(volume: Id) {
    const chapter = placing.value!
    const call = () => api.addChapterToVolume({ chapter_id: chapter.id, volume_id: volume })
    if (!(await change(call, '添加失败'))) return
    showToast({ title: '添加成功', icon: 'success' })
    placing.value = null
    await loadVolumes()
  }

  async function takeOut(chapter: NovelChapter, volume: Id) {
    const call = () => api.removeChapterFromVolume({ chapter_id: chapter.id, volume_id: volume })
    if (!(await change(call, '移出失败'))) return
    leaveVolume(volume, ({ id }) => String(id) === String(chapter.id))
    showToast({ title: '移出成功', icon: 'success' })
  }

  return { edited, placing, busy, expand, save, remove, place, takeOut }
}
