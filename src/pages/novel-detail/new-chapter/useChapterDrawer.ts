import { useWizardDrawer } from '../useWizardDrawer'
import { useChapterWizard } from './useChapterWizard'

/** Where the next chapter is prepared. */
export const useChapterDrawer = (novelId: string) =>
  useWizardDrawer('chapter', novelId, (draft) => useChapterWizard(novelId, draft))
