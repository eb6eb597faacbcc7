import { computed, inject, provide, ref, type InjectionKey } from 'vue'
import { useEditorText } from '@/components/editor/useEditorText'
import { usePage } from '@/platform/page-hooks'
import { showNotice } from '@/shell/dialogs'
import { useSaving } from './useSaving'
import { useStory } from './useStory'

/** What the parts of one short story's page share. */
function createWorkspace() {
  const storyId = usePage().query.id ?? ''
  const text = useEditorText()
  const { editorText: storyText, savedText: savedStoryText, generating } = text
  const story = useStory(storyId, text.load)

  const counted = ref({ text: '', words: 0 })
  /** As the service has counted the text that stands in the editor; 0 where it has not. */
  const wordCount = computed(() => {
    if (generating.value) return storyText.value.length
    return counted.value.text === storyText.value ? counted.value.words : 0
  })

  return {
    storyId,
    ...story,
    /** The rules of the editor; what follows are parts of it. */
    text,
    /** The text in the editor; while a run writes, what has arrived of it. */
    storyText,
    /** As it was last loaded or saved. */
    savedStoryText,
    /** A run writes the text. */
    generating,
    wordCount,
    /** The service has said how many words the text in the editor has. */
    noteWords: (words: number) => void (counted.value = { text: storyText.value, words }),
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
