import { reactive, ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import { describeLoadFailure } from '@/api/load-failure'
import type { Id } from '@/api/records/reply'
import type { StoryDetail } from '@/api/records/world'
import { isSuccess, nonEmptyRecord, listOrEmpty } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { onAppEvent } from '@/platform/events'

const casts = ['main_characters', 'supporting_characters', 'characters', 'available_characters'] as const
const readStory = (story: StoryDetail): StoryDetail => ({
  ...story,
  ...Object.fromEntries(casts.map((cast) => [cast, listOrEmpty(story[cast])])),
})

/** As the service has it now; nothing when it does not say. */
export const loadStory = (story_id: Id): Promise<StoryDetail | undefined> =>
  api.getStoryDetail({ story_id }).then(
    ({ data }) => {
      const found = nonEmptyRecord(data)
      return found && readStory(found)
    },
    () => undefined,
  )

/**
 * The story whose page is open. What is on the page stays there when it cannot be loaded again, unless it was closed to
 * its reader.
 */
export function useStory(id: number) {
  const story = ref<StoryDetail>()
  const loading = ref(id > 0)
  const loadFailure = ref({ reason: '', isFinal: id <= 0 })
  const newest = useNewestRequest()

  async function load(): Promise<void> {
    loading.value = true
    const shown = story.value
    const outcome = await newest(outcomeOf(api.getStoryDetail({ story_id: id })))
    if (outcome === undefined) return
    // The reply knows nothing of what was changed meanwhile.
    if (story.value !== shown) return load()
    loading.value = false
    const found = isSuccess(outcome) && nonEmptyRecord(outcome.data)
    if (found) story.value = readStory(found)
    else {
      loadFailure.value = describeLoadFailure(outcome)
      if (loadFailure.value.isFinal) story.value = undefined
    }
  }

  /** As the service has told or taken it. */
  const change = (part: Partial<StoryDetail>) => (story.value = { ...story.value!, ...part })

  // What failed because the login had ended.
  onAppEvent('loginSuccess', () => void (!loading.value && !story.value && load()))

  return reactive({ id, story, loading, loadFailure, load, change })
}
