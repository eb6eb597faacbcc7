import { computed, ref, watch, type Ref } from 'vue'
import type { NovelChapter } from '@/api/records/novel'
import { numberOrZero } from '@/api/replies'

export const chapterNumber = ({ chapter_num }: NovelChapter) => numberOrZero(chapter_num)

/** Order and search of the chapters. */
export function useChapterSearch(chapters: Readonly<Ref<NovelChapter[]>>) {
  const newestFirst = ref(true)
  const searchOpen = ref(false)
  const searchText = ref('')
  const searched = ref('')
  watch(searchText, (text) => (searched.value = text.trim().toLowerCase()))

  const inOrder = computed(() => {
    const direction = newestFirst.value ? -1 : 1
    return [...chapters.value].sort((a, b) => direction * (chapterNumber(a) - chapterNumber(b)))
  })

  const filteredChapters = computed(() => {
    const text = searched.value
    if (!text) return inOrder.value
    return inOrder.value.filter(
      ({ chapter_title, chapter_num }) =>
        (chapter_title ?? '').toLowerCase().includes(text) || String(chapter_num ?? '').includes(text),
    )
  })

  function openSearch(open: boolean) {
    searchOpen.value = open
    if (!open) searchText.value = ''
  }

  /** Until the text changes. */
  const findAll = () => (searched.value = '')

  return { newestFirst, searchOpen, searchText, inOrder, filteredChapters, openSearch, findAll }
}
