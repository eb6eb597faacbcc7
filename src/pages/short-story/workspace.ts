import { computed, inject, provide, ref, type InjectionKey } from 'vue'
import { useEditorText } from '@/components/editor/useEditorText'
import { usePage } from '@/platform/page-hooks'
import { showNotice } from '@/shell/dialogs'
import { useSaving } from './useSaving'
import { useStory } from './useStory'

/** The state of one short story's page. Its components read it through `useStoryWorkspace`. */
function createWorkspace() {
  const storyId = usePage().query.id ?? ''
  const editor = useEditorText()
  const { editorText: storyText, savedText: savedStoryText, isAiBusy } = editor
  const story = useStory(storyId, editor.setSavedText)

  const serviceWordCount = ref({ text: '', words: 0 })
  /**
   * The number of words that the service has counted, or 0 if the text was changed after that. While AI writes, it is
   * the length of the text so far.
   */
  const wordCount = computed(() => {
    if (isAiBusy.value) return storyText.value.length
    return serviceWordCount.value.text === storyText.value ? serviceWordCount.value.words : 0
  })

  return {
    storyId,
    ...story,
    /** The editor with all its functions. The next three fields are parts of it. */
    editor,
    /** The text in the editor. While AI writes, this is the part that has arrived. */
    storyText,
    savedStoryText,
    /** True while AI writes the text, and while the user is asked about the price. */
    isAiBusy,
    wordCount,
    /** Call this when the service has counted the words of the text in the editor. */
    setWordCount: (words: number) => void (serviceWordCount.value = { text: storyText.value, words }),
    ...useSaving(storyId, story.story, editor),
    isInfoOpen: ref(false),
    /** Whether the user has changed the details of the story (作品信息) and not saved them. */
    hasUnsavedInfo: ref(false),
    infoTab: ref<'basic' | 'outline' | 'characters'>('basic'),
    showStoryToast: showNotice,
  }
}

export type StoryWorkspace = ReturnType<typeof createWorkspace>

const key: InjectionKey<StoryWorkspace> = Symbol('story')

export function provideStoryWorkspace() {
  const workspace = createWorkspace()
  provide(key, workspace)
  return workspace
}

export const useStoryWorkspace = () => inject(key)!
