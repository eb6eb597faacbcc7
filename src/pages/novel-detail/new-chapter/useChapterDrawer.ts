import type { Chapters } from '../chapters/useChapters'
import { useWizardDrawer } from '../useWizardDrawer'
import { useChapterWizard } from './useChapterWizard'

/** Where the next chapter is prepared. */
export const useChapterDrawer = (novelId: string, chapters: Chapters) =>
  useWizardDrawer('chapter', novelId, (draft) => useChapterWizard(novelId, () => chapters.all.value, draft))
