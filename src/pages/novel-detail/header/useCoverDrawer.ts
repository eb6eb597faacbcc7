import { useCoverEditor } from '@/components/cover/useCoverEditor'
import { usePersistentWizard } from '@/composables/usePersistentWizard'
import { novelCoverOptions } from './cover-options'

/**
 * The drawer in which the user replaces the cover of a novel. A cover that was generated there is kept if the user
 * leaves the page.
 */
export const useCoverDrawer = (novelId: string) =>
  usePersistentWizard('cover', novelId, (draft) => useCoverEditor(draft, novelCoverOptions(novelId)))
