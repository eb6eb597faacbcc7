import { reactive, ref } from 'vue'
import { api } from '@/api'
import type { StoryDetail } from '@/api/records/world'
import type { StorySource } from '@/api/records/world-story'
import { usePagedList } from '@/composables/usePagedList'
import { useDebouncedSearch } from '@/composables/useDebouncedSearch'
import type { Candidate } from './character-texts'

/** The characters who may come into a story, from one source at a time. */
export function useCandidates(story: () => StoryDetail) {
  const source = ref<StorySource>('world_main')
  const list = reactive(
    usePagedList<Candidate>(({ page }) =>
      api.getStoryCharacters({
        worldview_id: story().worldview_id ?? 0,
        story_id: story().id,
        source: source.value,
        keyword: keyword.value,
        page,
        per_page: 20,
      }),
    ),
  )
  const { text, keyword, searchNow: search } = useDebouncedSearch(400, list.clearAndReload)

  function show(next: StorySource) {
    source.value = next
    search()
  }
  /** From the beginning. */
  function reset() {
    text.value = ''
    show('world_main')
  }

  return reactive({ source, text, list, search, show, reset })
}
