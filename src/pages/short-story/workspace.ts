import { computed, inject, provide, ref, type InjectionKey } from 'vue'
import { useEditorText } from '@/components/editor/useEditorText'
import { usePage } from '@/platform/page-hooks'
import { showNotice } from '@/shell/dialogs'
import { useSaving } from './useSaving'
import { useStory } from './useStory'

/** The state of one short story's page. Its components read it through `useStoryWorkspace`. */
function createWorkspace() {
  const storyId = usePage().query.id ?? ''
  const text = useEditorText()
  const { editorText: storyText, savedText: savedStoryText, generating } = text
  const story = useStory(storyId, text.load)

  const counted = ref({ text: '', words: 0 })
  /**
   * The number of words that the service has counted, or 0 if the text was changed after that. While AI writes, it is
   * the length of the text so far.
   */
  const wordCount = computed(() => {
    if (generating.value) return storyText.value.length
    return counted.value.text === storyText.value ? counted.value.words : 0
  })

  return {
    storyId,
    ...story,
    /** The editor with all its functions. The next three fields are parts of it. */
    text,
    /** The text in the editor. While AI writes, this is the part that has arrived. */
    storyText,
    /** The text as it was last loaded or saved. */
    savedStoryText,
    /** True while AI writes the text, and while the user is asked about the price. */
    generating,
    wordCount,
    /** Call this when the service has counted the words of the text in the editor. */
    setWordCount: (words: number) => void (counted.value = { text: storyText.value, words }),
    ...useSaving(storyId, story.story, text),
    infoOpen: ref(false),
    infoTab: ref<'basic' | 'outline' | 'characters'>('basic'),
    showStoryToast: showNotice,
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
