import { ref } from 'vue'
import { onBackPress, usePage } from '@/platform/page-hooks'
import { goBackOrHome, navigateBack, pageStack, redirectTo, topPage } from '@/platform/pages'
import type { ChapterState } from '../useChapter'
import type { ChapterText } from '../useChapterText'

interface LeavingOptions {
  /**
   * Whether the user has come from the page `chapter-edit`. That page is still open behind this one, and shows the
   * new text.
   */
  returnsToEditor: boolean
}

/** Leaves the page, and asks the user first if something is not saved or AI is still working. */
export function useLeaving(
  { chapter }: ChapterState,
  { hasUnsavedChanges, hasUnsavedSync, aiActivity }: ChapterText,
  { returnsToEditor }: LeavingOptions,
) {
  const page = usePage()
  const isLeavingPanelOpen = ref(false)
  let isDeleted = false

  async function leavePage() {
    if (topPage()?.opener !== page.opener) return
    if (returnsToEditor && !isDeleted) return goBackOrHome()
    if (returnsToEditor) void navigateBack()
    await leaveForNovel()
  }

  /**
   * Goes back if the previous page is the page of this novel. Otherwise replaces this page with the page of the
   * novel, so that the number of open pages does not grow.
   */
  async function leaveForNovel() {
    const novelId = chapter.value?.novel_id
    const pageBelow = pageStack.at(-2)
    const isNovelBelow =
      pageBelow?.entry.path === 'pages/novel-detail/novel-detail' && pageBelow.query.id === String(novelId)
    if (novelId && !isNovelBelow) return redirectTo('/pages/novel-detail/novel-detail', { id: novelId })
    // `tab` is the tab with which the novel's page was first opened. It is removed, so that the page keeps showing
    // the tab that the user has selected since.
    if (isNovelBelow) delete pageBelow.query.tab
    await goBackOrHome()
  }

  /** Leaves after a moment, so that the user can read that the chapter was deleted. */
  function leaveAfterDeletion() {
    isDeleted = true
    setTimeout(leavePage, 1500)
  }

  const mustConfirm = () =>
    !isDeleted &&
    (hasUnsavedChanges.value ||
      hasUnsavedSync.value ||
      ['writing', 'analysing'].includes(aiActivity.value ?? ''))
  const leaveOrAsk = () => (mustConfirm() ? void (isLeavingPanelOpen.value = true) : leavePage())
  onBackPress(() => {
    if (isDeleted) void leavePage()
    else isLeavingPanelOpen.value = mustConfirm()
    return isDeleted || isLeavingPanelOpen.value
  })

  return { isLeavingPanelOpen, leavePage, leaveAfterDeletion, leaveOrAsk }
}
