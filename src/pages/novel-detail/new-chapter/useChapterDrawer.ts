import { ref } from 'vue'
import type { PlotLineKind } from '@/api/records/plot-line'
import { usePersistentWizard } from '@/composables/usePersistentWizard'
import { useChapterWizard } from './useChapterWizard'

/** The drawer with the wizard for the next chapter. An unfinished plan is kept if the user leaves the page. */
export const useChapterDrawer = (novelId: string) => ({
  ...usePersistentWizard('chapter', novelId, (draft) => useChapterWizard(novelId, draft)),
  /** The kinds of plot lines whose lists are unfolded in the first step. They stay unfolded for the next chapter. */
  expandedLineKinds: ref<Partial<Record<PlotLineKind, boolean>>>({}),
})
