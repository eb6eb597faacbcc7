import { computed, reactive, ref, watch } from 'vue'
import { api } from '@/api'
import type { CharacterStory } from '@/api/records/world-story'
import { listOrEmpty, rowsOrEmpty } from '@/api/replies'
import { usePagedList } from '@/composables/usePagedList'
import { readCategories, type Category, type StoryCategory } from './filters/categories'

/** Empty: all. */
export interface Filter {
  primary: string
  secondary: string
}
export type Stories = ReturnType<typeof useStories>

/** The stories in which a character takes part, and how they can be narrowed down. */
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

  /** The service may name under it what suits every category without some of its own. */
  const forAll = '__all'
  const primaries = ref<StoryCategory[]>([])
  /** Those of a category that a later reply leaves out stay known. */
  const children = reactive(new Map<string, Category[]>())
  watch(list.data, ({ categories }) => {
    const all = readCategories(categories)
    // Where a filter finds nothing, another one can still be chosen.
    if (!all.length) return
    for (const { name, children: own } of all) children.set(name, own)
    primaries.value = all.filter(({ name }) => name !== forAll)
  })
  const secondariesOf = (primary: string) => children.get(primary) ?? children.get(forAll) ?? []

  function choose(next: Filter) {
    filter.value = next
    void list.clearAndReload()
  }

  return reactive({
    list,
    filter,
    primaries,
    secondaries: computed(() => secondariesOf(filter.value.primary)),
    secondariesOf,
    choose,
  })
}
