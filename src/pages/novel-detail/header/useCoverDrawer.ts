import { useCoverEditor } from '@/components/cover/useCoverEditor'
import { usePersistentWizard } from '@/composables/usePersistentWizard'
import { novelCoverRules } from './cover-rules'

/** Where a novel gets another cover. */
export const useCoverDrawer = (novelId: string) =>
  usePersistentWizard('cover', novelId, (draft) => useCoverEditor(draft, novelCoverRules(novelId)))
