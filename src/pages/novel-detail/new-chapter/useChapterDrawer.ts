import { ref } from 'vue'
import type { PlotLineKind } from '@/api/records/plot-line'
import { usePersistentWizard } from '@/composables/usePersistentWizard'
import { useChapterWizard } from './useChapterWizard'

/** Where the next chapter is prepared. */
export const useChapterDrawer = (novelId: string) => ({
  ...usePersistentWizard('chapter', novelId, (draft) => useChapterWizard(novelId, draft)),
  /** Of the lines to choose from, whichever chapter they are for. */
  unfolded: ref<Partial<Record<PlotLineKind, boolean>>>({}),
})
