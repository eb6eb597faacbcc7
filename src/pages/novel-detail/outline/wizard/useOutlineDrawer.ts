import { useWizardDrawer } from '../../useWizardDrawer'
import { useOutlineWizard } from './useOutlineWizard'

/** Where a novel gets a new outline. */
export const useOutlineDrawer = (novelId: string) =>
  useWizardDrawer('outline', novelId, (draft) => useOutlineWizard(novelId, draft))
