import { ref } from 'vue'
import { onBackPress, usePage } from '@/platform/page-hooks'
import { goBackOrHome, navigateBack, pageStack, redirectTo, topPage } from '@/platform/pages'
import type { Chapter } from '../useChapter'
import type { ChapterText } from '../useChapterText'

interface Leaving {
  /** The page beneath, a form for the same chapter, waits for this one. */
  goesBack: boolean
}

/** The ways out of the page. */
export function useLeaving(
  { chapter }: Chapter,
  { hasUnsavedChanges, hasUnsavedIntel, activity }: ChapterText,
  { goesBack }: Leaving,
) {
  const page = usePage()
  const asking = ref(false)
  let isDeleted = false

  async function leavePage() {
    if (topPage()?.opener !== page.opener) return
    if (goesBack && !isDeleted) return goBackOrHome()
    if (goesBack) void navigateBack()
    await leaveForNovel()
  }

  /** To its page beneath the top one when there is one, so that going back and forth piles up nothing. */
  async function leaveForNovel() {
    const novel = chapter.value?.novel_id
    const beneath = pageStack.at(-2)
    const isNovelBeneath =
      beneath?.entry.path === 'pages/novel-detail/novel-detail' && beneath.query.id === String(novel)
    if (novel && !isNovelBeneath) return redirectTo('/pages/novel-detail/novel-detail', { id: novel })
    // The chapter was opened from another tab than the novel itself.
    if (isNovelBeneath) delete beneath.query.tab
    await goBackOrHome()
  }

  /** Its author reads that the chapter is gone, or goes on at once. */
  function leaveDeleted() {
    isDeleted = true
    setTimeout(leavePage, 1500)
  }

  const isAtRisk = () =>
    !isDeleted &&
    (hasUnsavedChanges.value ||
      hasUnsavedIntel.value ||
      ['writing', 'reading'].includes(activity.value ?? ''))
  const leaveOrAsk = () => (isAtRisk() ? void (asking.value = true) : leavePage())
  onBackPress(() => {
    if (isDeleted) void leavePage()
    else asking.value = isAtRisk()
    return isDeleted || asking.value
  })

  return { asking, leavePage, leaveDeleted, leaveOrAsk }
}
