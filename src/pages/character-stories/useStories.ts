import { computed, reactive, ref, watch } from 'vue'
import { api } from '@/api'
import type { CharacterStory } from '@/api/records/world-story'
import { listOrEmpty, rowsOrEmpty } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { readCategories, type Category, type StoryCategory } from './filters/categories'

/** The categories by which the stories are filtered. An empty string stands for all of them. */
export interface Filter {
  primary: string
  secondary: string
}
export type Stories = ReturnType<typeof useStories>

/** The stories in which a character appears, with a filter by category. */
export function useStories(character_id: number) {
  const filter = ref<Filter>({ primary: '', secondary: '' })
  const list = usePagedList(
    ({ page }) => {
      const { primary, secondary } = filter.value
      return api.getCharacterStories({
        character_id,
        page,
        page_size: 20,
        ...(primary && { primary_category: primary }),
        ...(secondary && { secondary_category: secondary }),
      })
    },
    {
      rows: (data) =>
        rowsOrEmpty<CharacterStory>(data).map((story) => ({
          ...story,
          characters: listOrEmpty(story.characters),
        })),
    },
  )

  /**
   * The service may list a category with this name. Its subcategories are used for all categories that are not
   * listed.
   */
  const fallbackName = '__all'
  const primaries = ref<StoryCategory[]>([])
  /**
   * The subcategories of each category. A later reply may leave out a category, but it can still be chosen, so it
   * stays here.
   */
  const secondariesByPrimary = reactive(new Map<string, Category[]>())
  watch(list.data, ({ categories }) => {
    const all = readCategories(categories)
    // If no story matches the filter, the reply has no categories. Keep the old ones, so that the user can choose
    // another.
    if (!all.length) return
    for (const { name, children: own } of all) secondariesByPrimary.set(name, own)
    primaries.value = all.filter(({ name }) => name !== fallbackName)
  })
  const secondariesOf = (primary: string) =>
    secondariesByPrimary.get(primary) ?? secondariesByPrimary.get(fallbackName) ?? []

  function applyFilter(next: Filter) {
    filter.value = next
    void list.clearAndReload()
  }

  return reactive({
    list,
    filter,
    primaries,
    secondaries: computed(() => secondariesOf(filter.value.primary)),
    secondariesOf,
    applyFilter,
  })
}
