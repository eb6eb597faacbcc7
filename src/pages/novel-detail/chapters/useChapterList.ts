import { computed, ref, watch, type Ref } from 'vue'
import type { NovelChapter } from '@/api/records/novel'

export const chapterNumber = ({ chapter_num }: NovelChapter) => Number(chapter_num) || 0

/** Order and search of the chapters. */
export function useChapterList(chapters: Ref<NovelChapter[]>) {
  const newestFirst = ref(true)
  const searchOpen = ref(false)
  const searchText = ref('')
  /** Chapters that arrive anew are all shown until the text changes. */
  const searched = ref('')
  watch(searchText, (text) => (searched.value = text.trim().toLowerCase()))
  watch(
    () => chapters.value,
    () => (searched.value = ''),
  )

  const shownChapters = computed(() => {
    const text = searched.value
    if (!text) return chapters.value
    return chapters.value.filter(
      ({ chapter_title, chapter_num }) =>
        (chapter_title ?? '').toLowerCase().includes(text) || String(chapter_num ?? '').includes(text),
    )
  })

  const inOrder = (list: NovelChapter[]) => {
    const direction = newestFirst.value ? -1 : 1
    return [...list].sort((a, b) => direction * (chapterNumber(a) - chapterNumber(b)))
  }

  function openSearch(open: boolean) {
    searchOpen.value = open
    if (!open) searchText.value = ''
  }

  return { newestFirst, searchOpen, searchText, shownChapters, inOrder, openSearch }
}
