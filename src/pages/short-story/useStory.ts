import { ref, shallowRef } from 'vue'
import type { ShortStory } from '@/api/records/novel'
import { nonEmptyRecord, listOrEmpty } from '@/api/replies'
import { useStillWanted } from '@/composables/useStillWanted'
import { showNotice } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { friendlyShortStoryError, requestStory } from './story-requests'

/** The story as the service keeps it. */
export function useStory(storyId: string, onLoaded: (text: string) => void) {
  /** Null until it has been loaded. */
  const story = ref<ShortStory | null>(null)
  /** Who a run writes about: as the story was planned, whatever has become of its list of characters. */
  const cast = shallowRef({ protagonists: [] as unknown[], supportings: [] as unknown[] })
  const loading = ref(false)
  /** Why the story could not be loaded. */
  const failure = ref('')
  const isWanted = useStillWanted()

  async function ask() {
    const sent = { params: { id: storyId } }
    const { data } = await requestStory<ShortStory>('novel.php?action=detail', sent, '加载失败')
    const record = nonEmptyRecord(data)
    if (!record) throw new Error('加载失败')
    return record
  }

  async function loadShortStory() {
    loading.value = true
    failure.value = ''
    try {
      const record = await ask()
      const { protagonists, supportings, content } = record
      cast.value = { protagonists: listOrEmpty(protagonists), supportings: listOrEmpty(supportings) }
      story.value = record
      onLoaded(content ?? '')
    } catch (error: any) {
      failure.value = error.message
      if (isWanted() && hasLoginToken()) showNotice(friendlyShortStoryError(error.message), 'error')
    } finally {
      loading.value = false
    }
  }

  /** Takes only the cover: text and information stay as their author has typed them. */
  const reloadCover = async () => changeStory({ cover_image: (await ask()).cover_image })

  /** The service has taken these changes. */
  const changeStory = (changes: Partial<ShortStory>) => void Object.assign(story.value!, changes)

  return { story, cast, loading, failure, loadShortStory, reloadCover, changeStory }
}
