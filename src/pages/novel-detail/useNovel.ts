import { computed, ref, shallowRef, triggerRef } from 'vue'
import { api } from '@/api'
import { threeTries } from '@/api/auto-retry'
import type { Novel, NovelChapter, NovelVolume } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'

export const inNoVolume = ({ volume_id }: NovelChapter) => !volume_id || volume_id === '0'

/** The novel with its chapters and volumes: what all areas of the workspace share. */
export function useNovel() {
  const novelId = ref('')
  const novel = ref<Novel | null>(null)
  /** Thousands of chapters: the list is replaced or touched as a whole, not watched row by row. */
  const chapters = shallowRef<NovelChapter[]>([])
  const volumes = ref<NovelVolume[]>([])
  const volumeChapters = shallowRef(new Map<Id, NovelChapter[]>())
  const expandedVolumeId = ref<Id | null>(null)
  const loading = ref(false)
  let newestLoad = 0

  const latestChapter = computed(() =>
    chapters.value.reduce<NovelChapter | null>(
      (latest, chapter) =>
        latest && (latest.chapter_num ?? 0) >= (chapter.chapter_num ?? 0) ? latest : chapter,
      null,
    ),
  )
  const totalWords = computed(() =>
    chapters.value.reduce((sum, { word_count }) => sum + (Number.parseInt(String(word_count), 10) || 0), 0),
  )

  /** What an overtaken load still brings is dropped. */
  async function loadNovelDetail() {
    const load = ++newestLoad
    const isNewest = () => load === newestLoad
    loading.value = true
    try {
      const reply = await api.getNovelDetail({ id: novelId.value })
      if (!isNewest()) return
      if (!accepted(reply)) return showToast(replyText(reply, '加载失败'))
      novel.value = reply.data?.novel ?? reply.data ?? null
      const list = await threeTries(() => api.getChapters(novelId.value))
      if (!isNewest()) return
      chapters.value = list.data ?? []
      await loadVolumes(isNewest)
    } catch {
      if (isNewest()) showToast('加载失败，请刷新重试')
    } finally {
      if (isNewest()) loading.value = false
    }
  }

  async function loadVolumes(isWanted = () => true) {
    const reply = await threeTries(() => api.getVolumes({ novel_id: novelId.value })).catch(() => null)
    if (!isWanted() || !accepted(reply)) return
    volumes.value = [...(reply?.data ?? [])].reverse()
    const known = new Set(volumes.value.map(({ id }) => id))
    if (!known.has(expandedVolumeId.value!)) expandedVolumeId.value = volumes.value[0]?.id ?? null
    for (const { id } of volumes.value) {
      if (!isWanted()) return
      await loadVolumeChapters(id)
    }
  }

  async function loadVolumeChapters(volume: Id) {
    const reply = await api.getVolumeChapters({ volume_id: volume }).catch(() => null)
    const list: NovelChapter[] = accepted(reply) ? (reply?.data ?? []) : []
    volumeChapters.value.set(volume, list)
    triggerRef(volumeChapters)
    const inside = new Set(list.map(({ id }) => String(id)))
    for (const chapter of chapters.value) if (inside.has(String(chapter.id))) chapter.volume_id = volume
    triggerRef(chapters)
  }

  /** Moves chapters out of a volume on this page, as the service has just done. */
  function leaveVolume(volume: Id, isLeaving: (chapter: NovelChapter) => boolean = () => true) {
    const rest = (volumeChapters.value.get(volume) ?? []).filter((chapter) => !isLeaving(chapter))
    volumeChapters.value.set(volume, rest)
    for (const chapter of chapters.value)
      if (String(chapter.volume_id) === String(volume) && isLeaving(chapter)) chapter.volume_id = null
    const row = volumes.value.find(({ id }) => id === volume)
    if (row) row.chapter_count = rest.length
    triggerRef(volumeChapters)
    triggerRef(chapters)
  }

  async function renameNovel(title: string): Promise<boolean> {
    const name = title.trim()
    if (!name) {
      showToast('请输入小说名称')
      return false
    }
    showLoading('保存中...')
    try {
      const reply = await api.updateNovel({ id: novelId.value, title: name })
      if (!accepted(reply)) {
        showToast(replyText(reply, '修改失败'))
        return false
      }
      if (novel.value) novel.value.title = name
      showToast({ title: '修改成功', icon: 'success' })
      return true
    } catch {
      showToast('修改失败')
      return false
    } finally {
      hideLoading()
    }
  }

  return {
    novelId,
    novel,
    chapters,
    volumes,
    volumeChapters,
    expandedVolumeId,
    loading,
    latestChapter,
    totalWords,
    loadNovelDetail,
    loadVolumes,
    loadVolumeChapters,
    leaveVolume,
    renameNovel,
  }
}

export type NovelWorkspace = ReturnType<typeof useNovel>
