import { useCoverEditor } from '@/components/cover/useCoverEditor'
import { useLastingWizard } from '@/composables/useLastingWizard'
import { novelCoverRules } from './cover-rules'

/** Where a novel gets another cover. */
export const useCoverDrawer = (novelId: string) =>
  useLastingWizard('cover', novelId, (draft) => useCoverEditor(draft, novelCoverRules(novelId)))
