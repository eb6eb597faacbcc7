import { reactive, ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import { describeLoadFailure } from '@/api/load-failure'
import type { Id } from '@/api/records/reply'
import type { StoryDetail } from '@/api/records/world'
import { isSuccess, nonEmptyRecord, listOrEmpty } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { onAppEvent } from '@/platform/events'

const castFields = ['main_characters', 'supporting_characters', 'characters', 'available_characters'] as const
const withCastLists = (story: StoryDetail): StoryDetail => ({
  ...story,
  ...Object.fromEntries(castFields.map((cast) => [cast, listOrEmpty(story[cast])])),
})

export const loadStory = (story_id: Id): Promise<StoryDetail | undefined> =>
  api.getStoryDetail({ story_id }).then(
    ({ data }) => {
      const found = nonEmptyRecord(data)
      return found && withCastLists(found)
    },
    () => undefined,
  )

/**
 * The story whose page is open.
 *
 * If a reload fails, the page goes on showing the old version. It disappears only if the story was deleted or made
 * private.
 */
export function useStory(id: number) {
  const story = ref<StoryDetail>()
  const loading = ref(id > 0)
  const loadFailure = ref({ reason: '', isFinal: id <= 0 })
  const ifNewest = useNewestRequest()

  async function load(): Promise<void> {
    loading.value = true
    const storyBefore = story.value
    const outcome = await ifNewest(outcomeOf(api.getStoryDetail({ story_id: id })))
    if (outcome === undefined) return
    // The user has changed the story while it was loading, for example with a like. The reply may not contain that
    // yet.
    if (story.value !== storyBefore) return load()
    loading.value = false
    const found = isSuccess(outcome) && nonEmptyRecord(outcome.data)
    if (found) story.value = withCastLists(found)
    else {
      loadFailure.value = describeLoadFailure(outcome)
      if (loadFailure.value.isFinal) story.value = undefined
    }
  }

  /** Updates some fields of the story on the page. Call it with values that the service has confirmed. */
  const updateShownStory = (changes: Partial<StoryDetail>) => (story.value = { ...story.value!, ...changes })

  // If the story failed to load because the login had expired, load it again after the next login.
  onAppEvent('loginSuccess', () => {
    if (!loading.value && !story.value) void load()
  })

  return reactive({ id, story, loading, loadFailure, load, updateShownStory })
}
