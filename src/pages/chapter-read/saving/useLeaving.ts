import { ref } from 'vue'
import { onBackPress, usePage } from '@/platform/page-hooks'
import { goBackOrHome, pageStack, redirectTo, topPage } from '@/platform/pages'
import type { Chapter } from '../useChapter'
import type { ChapterText } from '../useChapterText'

interface Leaving {
  /** The page beneath waits for this one. */
  goesBack: boolean
  hasUnsavedIntel: () => boolean
}

/** The ways out of the page. */
export function useLeaving(
  { chapter }: Chapter,
  { hasUnsavedChanges, activity }: ChapterText,
  { goesBack, hasUnsavedIntel }: Leaving,
) {
  const page = usePage()
  const asking = ref(false)

  /** To the novel: to its page beneath this one when there is one, so that going back and forth piles up nothing. */
  async function leavePage() {
    if (topPage()?.opener !== page.opener) return
    const novel = chapter.value?.novel_id
    const beneath = pageStack.at(-2)
    const isNovelBeneath =
      beneath?.entry.path === 'pages/novel-detail/novel-detail' && beneath.query.id === String(novel)
    if (novel && !goesBack && !isNovelBeneath)
      return redirectTo('/pages/novel-detail/novel-detail', { id: novel })
    // The chapter was opened from another tab than the novel itself.
    if (isNovelBeneath) delete beneath.query.tab
    await goBackOrHome()
  }

  const isAtRisk = () =>
    hasUnsavedChanges.value || hasUnsavedIntel() || ['writing', 'reading'].includes(activity.value ?? '')
  const leaveOrAsk = () => (isAtRisk() ? void (asking.value = true) : leavePage())
  onBackPress(() => (asking.value = isAtRisk()))

  return { asking, leavePage, leaveOrAsk }
}
