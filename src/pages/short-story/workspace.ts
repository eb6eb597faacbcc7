import { inject, provide, ref, type InjectionKey } from 'vue'
import { usePage } from '@/platform/page-hooks'
import { showPageToast } from '@/shell/dialogs'
import { useStory } from './useStory'

/** What the parts of one short story's page share. */
function createWorkspace() {
  const storyId = usePage().query.id ?? ''
  /** The text in the editor; while a run writes, what has arrived of it. */
  const storyText = ref('')
  /** As it was last loaded or saved. */
  const savedStoryText = ref('')
  /** Of a text that the service has counted; 0 where the text itself is counted. */
  const wordCount = ref(0)
  /** A run writes the text. */
  const generating = ref(false)

  const story = useStory(storyId, (text) => {
    storyText.value = savedStoryText.value = text
    wordCount.value = 0
  })

  return {
    storyId,
    storyText,
    savedStoryText,
    wordCount,
    generating,
    ...story,
    infoOpen: ref(false),
    showStoryToast: showPageToast,
  }
}

export type StoryWorkspace = ReturnType<typeof createWorkspace>

const key: InjectionKey<StoryWorkspace> = Symbol('story')

export function provideStory() {
  const workspace = createWorkspace()
  provide(key, workspace)
  return workspace
}

export const useStoryWorkspace = () => inject(key)!
