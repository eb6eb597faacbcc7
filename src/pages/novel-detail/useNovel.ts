import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { threeTries } from '@/api/auto-retry'
import type { Novel, NovelChapter } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { chapterNumber, useChapterList } from './chapters/useChapterList'
import { useVolumes } from './chapters/useVolumes'

/** The novel with its chapters and volumes: what all areas of the workspace share. */
export function useNovel() {
  const novelId = ref('')
  const novel = ref<Novel | null>(null)
  /** Thousands of chapters: the list is replaced or touched as a whole, not watched row by row. */
  const chapters = shallowRef<NovelChapter[]>([])
  const volumes = useVolumes(novelId, chapters)
  const loading = ref(false)
  /** The chapters in their volumes have arrived, at least once. */
  const complete = ref(false)
  /** What the user read when the last load failed. */
  const failure = ref('')
  let newestLoad = 0

  const latestChapter = computed(() =>
    chapters.value.reduce<NovelChapter | null>(
      (latest, chapter) => (latest && chapterNumber(latest) >= chapterNumber(chapter) ? latest : chapter),
      null,
    ),
  )
  const totalWords = computed(() =>
    chapters.value.reduce((sum, { word_count }) => sum + (Number.parseInt(String(word_count), 10) || 0), 0),
  )

  function fail(text: string) {
    failure.value = text
    showToast(text)
  }

  /** What an overtaken load still brings is dropped. */
  async function loadNovelDetail() {
    const load = ++newestLoad
    const isNewest = () => load === newestLoad
    loading.value = true
    try {
      const reply = await api.getNovelDetail({ id: novelId.value })
      if (!isNewest()) return
      if (!accepted(reply)) return fail(replyText(reply, '加载失败'))
      novel.value = reply.data?.novel ?? reply.data ?? null
      const list = await threeTries(() => api.getChapters(novelId.value))
      if (!isNewest()) return
      if (!list.data && !accepted(list)) throw list
      chapters.value = list.data ?? []
      await volumes.loadVolumes(isNewest)
      if (!isNewest()) return
      complete.value = true
      failure.value = ''
    } catch {
      if (isNewest()) fail('加载失败，请刷新重试')
    } finally {
      if (isNewest()) loading.value = false
    }
  }

  /** The service takes the author's texts together: what it has taken stands here at once, for the next one to go along. */
  async function saveNovel(changes: Pick<Novel, 'idea' | 'outline' | 'template_data'>) {
    const { title, idea, outline } = novel.value!
    const texts = { title, idea: idea ?? '', outline: outline ?? '', ...changes }
    const reply = await api.updateNovel({ id: novelId.value, ...texts })
    if (accepted(reply)) Object.assign(novel.value!, changes)
    return reply
  }

  function openChapter(id: Id) {
    if (!id) return showToast('章节ID无效')
    return navigateTo('/pages/chapter-read/chapter-read', { novelId: novelId.value, chapterId: id })
  }

  return {
    novelId,
    novel,
    chapters,
    ...useChapterList(chapters),
    ...volumes,
    loading,
    complete,
    failure,
    latestChapter,
    totalWords,
    loadNovelDetail,
    saveNovel,
    openChapter,
  }
}

export type NovelWorkspace = ReturnType<typeof useNovel>
