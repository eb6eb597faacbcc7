import { ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { ShortStory } from '@/api/records/novel'
import { isSuccess, nonEmptyRecord, listOrEmpty } from '@/api/replies'
import { withoutLoginPage } from '@/api/service-client'
import { detailsReloader, updateDetails } from '@/components/editor/reload-details'
import { useStillWanted } from '@/composables/useStillWanted'
import { showNotice } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { friendlyShortStoryError, sendStoryRequest } from './story-requests'

/** The short story as it is stored on the service. */
export function useStory(storyId: string, onLoaded: (text: string) => void) {
  const story = ref<ShortStory | null>(null)
  /**
   * The characters that were planned when the story was created. They are sent to AI when it writes the text. The
   * list of characters that the user can edit on this page is loaded separately.
   */
  const plannedCastFields = shallowRef({ protagonists: [] as unknown[], supportings: [] as unknown[] })
  const loading = ref(false)
  const failure = ref('')
  const isWanted = useStillWanted()

  async function requestRecord() {
    const payload = { params: { id: storyId } }
    const { data } = await sendStoryRequest<ShortStory>('novel.php?action=detail', payload, '加载失败')
    const record = nonEmptyRecord(data)
    if (!record) throw new Error('加载失败')
    return record
  }

  async function loadShortStory() {
    loading.value = true
    failure.value = ''
    try {
      const record = await requestRecord()
      const { protagonists, supportings, content } = record
      plannedCastFields.value = {
        protagonists: listOrEmpty(protagonists),
        supportings: listOrEmpty(supportings),
      }
      story.value = record
      onLoaded(content ?? '')
    } catch (error: any) {
      failure.value = error.message
      if (isWanted() && hasLoginToken()) showNotice(friendlyShortStoryError(error.message), 'error')
    } finally {
      loading.value = false
    }
  }

  const loadAgain = detailsReloader(
    () => ({ ...story.value }),
    () => withoutLoginPage(() => api.getNovel(storyId)),
  )
  /**
   * Loads the story again and shows its newest cover, title and other details, but not its text. Resolves with that
   * text, which the user may have changed on another device.
   */
  async function reloadDetails() {
    const reply = await loadAgain()
    const record = nonEmptyRecord<ShortStory>(reply.data)
    if (!isSuccess(reply) || !record) throw reply
    const { content, ...details } = record
    updateDetails(story.value!, details)
    return content ?? ''
  }
  const loadText = async () => ({ text: await reloadDetails(), intel: null })

  /** Updates the story on the screen. Call this when the service has saved `changes`. */
  const updateShownStory = (changes: Partial<ShortStory>) => void Object.assign(story.value!, changes)

  return {
    story,
    plannedCastFields,
    loading,
    failure,
    loadShortStory,
    loadText,
    reloadDetails,
    updateShownStory,
  }
}
