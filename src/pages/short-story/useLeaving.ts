import { until } from '@vueuse/core'
import { ref } from 'vue'
import { useStillWanted } from '@/composables/useStillWanted'
import { onBackPress } from '@/platform/page-hooks'
import { switchTab } from '@/platform/pages'
import type { StoryWorkspace } from './workspace'

/**
 * Leaves the page, and asks the user first if the text is not saved or AI is still writing. `dropDraft` discards the
 * unsaved text.
 */
export function useLeaving({ editor, saving, saveStoryText }: StoryWorkspace, dropDraft: () => void) {
  const isLeavingPanelOpen = ref(false)
  const isWanted = useStillWanted()
  const mustConfirm = () => editor.hasUnsavedChanges.value || editor.isAiBusy.value

  const leave = () => switchTab('/pages/novels/novels')
  const leaveWorkbench = () => (mustConfirm() ? void (isLeavingPanelOpen.value = true) : leave())
  onBackPress(() => (isLeavingPanelOpen.value = mustConfirm()))

  /**
   * Saves the text and closes the page. The page stays open if the save fails, if AI is still writing, or if the user
   * has typed more text during the save.
   */
  async function saveAndLeave() {
    // Wait for a save that is already running. Save again only if there are still unsaved changes.
    await until(saving).toBe(false)
    if (isWanted() && mustConfirm()) await saveStoryText()
    if (isWanted() && !mustConfirm()) void leave()
  }

  /** Leaves without saving. If a save is still running, the text stays on the device, because the save may fail. */
  function leaveUnsaved() {
    if (!saving.value) dropDraft()
    void leave()
  }

  return { isLeavingPanelOpen, leaveWorkbench, saveAndLeave, leaveUnsaved }
}
