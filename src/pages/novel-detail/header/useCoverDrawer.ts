import type { NewCover } from '@/components/cover/save-cover'
import { useCoverEditor } from '@/components/cover/useCoverEditor'
import { useLastingWizard } from '@/composables/useLastingWizard'

/** Where a novel gets another cover. */
export const useCoverDrawer = (novelId: string) =>
  useLastingWizard('cover', novelId, (draft) => useCoverEditor(novelId, draft as NewCover | null))
