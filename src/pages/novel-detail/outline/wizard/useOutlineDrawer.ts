import { useLastingWizard } from '@/composables/useLastingWizard'
import { useOutlineWizard } from './useOutlineWizard'

/** Where a novel gets a new outline. */
export const useOutlineDrawer = (novelId: string) =>
  useLastingWizard('outline', novelId, (draft) => useOutlineWizard(novelId, draft))
