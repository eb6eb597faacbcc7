import { usePersistentWizard } from '@/composables/usePersistentWizard'
import { useOutlineWizard } from './useOutlineWizard'

/** The drawer with the wizard for a new outline. An unfinished outline is kept if the user leaves the page. */
export const useOutlineDrawer = (novelId: string) =>
  usePersistentWizard('outline', novelId, (draft) => useOutlineWizard(novelId, draft))
