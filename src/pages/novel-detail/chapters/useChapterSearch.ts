import { computed, ref, watch, type Ref } from 'vue'
import type { NovelChapter } from '@/api/records/novel'
import { numberOrZero } from '@/api/replies'

export const chapterNumber = ({ chapter_num }: NovelChapter) => numberOrZero(chapter_num)

/** Sorts the chapters of a novel and filters them by the search text. */
export function useChapterSearch(chapters: Readonly<Ref<NovelChapter[]>>) {
  const newestFirst = ref(true)
  const searchOpen = ref(false)
  const searchText = ref('')
  const appliedSearch = ref('')
  watch(searchText, (text) => (appliedSearch.value = text.trim().toLowerCase()))

  const sortedChapters = computed(() => {
    const direction = newestFirst.value ? -1 : 1
    return [...chapters.value].sort((a, b) => direction * (chapterNumber(a) - chapterNumber(b)))
  })

  const shownChapters = computed(() => {
    const text = appliedSearch.value
    if (!text) return sortedChapters.value
    return sortedChapters.value.filter(
      ({ chapter_title, chapter_num }) =>
        (chapter_title ?? '').toLowerCase().includes(text) || String(chapter_num ?? '').includes(text),
    )
  })

  function setSearchOpen(open: boolean) {
    searchOpen.value = open
    if (!open) searchText.value = ''
  }

  /**
   * Shows all chapters again. The search text stays in its field, and filters again as soon as the user changes it.
   */
  const clearFilter = () => (appliedSearch.value = '')

  return { newestFirst, searchOpen, searchText, sortedChapters, shownChapters, setSearchOpen, clearFilter }
}
