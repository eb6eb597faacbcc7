import { computed, ref, type Ref } from 'vue'
import type { NovelChapter } from '@/api/records/novel'

const byNumber = (newestFirst: boolean) => (a: NovelChapter, b: NovelChapter) =>
  ((a.chapter_num ?? 0) - (b.chapter_num ?? 0)) * (newestFirst ? -1 : 1)

/** Order and search of the chapters. */
export function useChapterList(chapters: Ref<NovelChapter[]>) {
  const newestFirst = ref(true)
  const searchOpen = ref(false)
  const searchText = ref('')

  const shownChapters = computed(() => {
    const text = searchText.value.trim().toLowerCase()
    if (!text) return chapters.value
    return chapters.value.filter(
      ({ chapter_title = '', chapter_num }) =>
        chapter_title.toLowerCase().includes(text) || String(chapter_num ?? '').includes(text),
    )
  })
  const sorted = (list: NovelChapter[]) => [...list].sort(byNumber(newestFirst.value))

  return { newestFirst, searchOpen, searchText, shownChapters, sorted }
}

export type ChapterList = ReturnType<typeof useChapterList>
