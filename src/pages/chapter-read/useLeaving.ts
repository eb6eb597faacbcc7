import { ref } from 'vue'
import { onBackPress, usePage } from '@/platform/page-hooks'
import { navigateBack, pageStack, redirectTo, switchTab } from '@/platform/pages'
import type { Chapter } from './useChapter'

interface LeavingOptions {
  /** Leaving now would cost the author something. */
  isAtRisk: () => boolean
  /** The page beneath waits for this one. */
  goesBack: boolean
}

/** The ways out of the page. */
export function useLeaving({ chapter }: Chapter, { isAtRisk, goesBack }: LeavingOptions) {
  const page = usePage()
  const asking = ref(false)

  /** To the novel: to its page beneath this one when there is one, so that going back and forth piles up nothing. */
  async function leave() {
    const place = pageStack.findIndex((open) => open.opener === page.opener)
    if (place !== pageStack.length - 1) return
    const novel = chapter.value?.novel_id
    const beneath = pageStack[place - 1]
    const isNovelBeneath =
      beneath?.entry.path === 'pages/novel-detail/novel-detail' && beneath.query.id === String(novel)
    if (novel && !goesBack && !isNovelBeneath)
      await redirectTo('/pages/novel-detail/novel-detail', { id: novel })
    else if (beneath) await navigateBack()
    else await switchTab('/pages/index/index')
  }

  const leaveOrAsk = () => (isAtRisk() ? void (asking.value = true) : leave())
  onBackPress(() => (asking.value = isAtRisk()))

  return { asking, leave, leaveOrAsk }
}
