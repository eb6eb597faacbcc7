import { until } from '@vueuse/core'
import { ref } from 'vue'
import { useStillWanted } from '@/composables/useStillWanted'
import { onBackPress } from '@/platform/page-hooks'
import { switchTab } from '@/platform/pages'
import type { StoryWorkspace } from './workspace'

/** The ways out of the page. `dropDraft`: the author gives up what they have not saved. */
export function useLeaving({ text, saving, saveStoryText }: StoryWorkspace, dropDraft: () => void) {
  const asking = ref(false)
  const isWanted = useStillWanted()
  const isAtRisk = () => text.hasUnsavedChanges.value || text.generating.value

  const leave = () => switchTab('/pages/novels/novels')
  const leaveWorkbench = () => (isAtRisk() ? void (asking.value = true) : leave())
  onBackPress(() => (asking.value = isAtRisk()))

  /** Typing goes on during a save: what it has not taken along keeps the page. */
  async function saveAndLeave() {
    // Whoever wants to leave after a save may mean the one that is under way.
    await until(saving).toBe(false)
    if (isWanted() && isAtRisk()) await saveStoryText()
    if (isWanted() && !isAtRisk()) void leave()
  }

  /** A save that is under way may still fail. */
  function leaveUnsaved() {
    if (!saving.value) dropDraft()
    void leave()
  }

  return { asking, leaveWorkbench, saveAndLeave, leaveUnsaved }
}
