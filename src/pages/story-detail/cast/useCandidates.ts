import { reactive, ref } from 'vue'
import { api } from '@/api'
import type { StoryDetail } from '@/api/records/world'
import type { CharacterSource } from '@/api/records/world-story'
import { usePagedList } from '@/composables/usePagedList'
import { useDebouncedSearch } from '@/composables/useDebouncedSearch'
import type { Candidate } from './character-texts'

/**
 * The characters that the author can add to a story. They come from several sources, such as the author's own
 * characters. The sheet shows one source at a time.
 */
export function useCandidates(story: () => StoryDetail) {
  const source = ref<CharacterSource>('world_main')
  const list = reactive(
    usePagedList<Candidate>(({ page }) =>
      api.getStoryCharacters({
        worldview_id: story().worldview_id ?? 0,
        story_id: story().id,
        source: source.value,
        keyword: searchedText.value,
        page,
        per_page: 20,
      }),
    ),
  )
  const { typedText, searchedText, searchNow: search } = useDebouncedSearch(400, list.clearAndReload)

  function showSource(next: CharacterSource) {
    source.value = next
    search()
  }
  /** Clears the search, and shows the main characters of the world. Called when the sheet opens. */
  function reset() {
    typedText.value = ''
    showSource('world_main')
  }

  return reactive({ source, typedText, list, search, showSource, reset })
}
