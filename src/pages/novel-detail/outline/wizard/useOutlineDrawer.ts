import { usePersistentWizard } from '@/composables/usePersistentWizard'
import { useOutlineWizard } from './useOutlineWizard'

/** Where a novel gets a new outline. */
export const useOutlineDrawer = (novelId: string) =>
  usePersistentWizard('outline', novelId, (draft) => useOutlineWizard(novelId, draft))
