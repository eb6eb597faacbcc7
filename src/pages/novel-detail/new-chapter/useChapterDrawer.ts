import { useLastingWizard } from '@/composables/useLastingWizard'
import { useChapterWizard } from './useChapterWizard'

/** Where the next chapter is prepared. */
export const useChapterDrawer = (novelId: string) =>
  useLastingWizard('chapter', novelId, (draft) => useChapterWizard(novelId, draft))
