import { computed, watch } from 'vue'
import { useCoverEditor } from '@/components/cover/useCoverEditor'
import { usePersistentWizard } from '@/composables/usePersistentWizard'
import { useStoryWorkspace } from '../workspace'
import { storyCoverOptions } from './cover-options'

/** The cover editor of a short story. When the new cover is saved, the page shows it. */
export function useStoryCoverEditor() {
  const { storyId, reloadDetails, updateShownStory } = useStoryWorkspace()
  const {
    wizard: editor,
    wizardKey,
    open,
  } = usePersistentWizard('story_cover', storyId, (draft) =>
    useCoverEditor(draft, storyCoverOptions(storyId)),
  )

  watch(
    () => editor.value?.isOver.value,
    (isOver) => {
      if (!isOver) return
      // Show the cover at once, because an earlier request for the details, whose reply contains the old cover, may still
      // be running.
      updateShownStory({ cover_image: editor.value?.cover.value?.image })
      reloadDetails().catch(() => {})
    },
  )

  return { editor, wizardKey, open, saving: computed(() => Boolean(editor.value?.saving.value)) }
}

export type StoryCoverEditor = ReturnType<typeof useStoryCoverEditor>
