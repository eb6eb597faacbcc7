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
      readRows: (data) =>
        rowsOrEmpty<CharacterStory>(data).map((story) => ({
          ...story,
          characters: listOrEmpty(story.characters),
        })),
    },
  )

  /**
   * The service may send a category with this name, which is not shown. Its subcategories are offered while the user
   * has not chosen a category.
   */
  const allCategoriesName = '__all'
  const primaryCategories = ref<StoryCategory[]>([])
  /**
   * The subcategories of each category. If a later reply leaves out a category, its subcategories stay here, because
   * the user may have chosen that category.
   */
  const secondariesByPrimary = reactive(new Map<string, Category[]>())
  watch(list.lastPageData, ({ categories }) => {
    const receivedCategories = readCategories(categories)
    // If no story matches the filter, the reply has no categories. Keep the old ones, so that the user can choose
    // another.
    if (!receivedCategories.length) return
    for (const { name, children: subcategories } of receivedCategories)
      secondariesByPrimary.set(name, subcategories)
    primaryCategories.value = receivedCategories.filter(({ name }) => name !== allCategoriesName)
  })
  const secondaryCategoriesOf = (primary: string) =>
    secondariesByPrimary.get(primary) ?? secondariesByPrimary.get(allCategoriesName) ?? []

  function applyFilter(next: Filter) {
    filter.value = next
    void list.clearAndReload()
  }

  return reactive({
    list,
    filter,
    primaryCategories,
    secondaryCategories: computed(() => secondaryCategoriesOf(filter.value.primary)),
    secondaryCategoriesOf,
    applyFilter,
  })
}
