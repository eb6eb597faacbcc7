import type { Ref } from 'vue'
import { requireLogin } from '../../../session'
import { usePostActions } from '../../../shared/usePostActions'
import { isFavorite, ownSide, withVote } from '../judging'
import { isSame, type Manuscript, type Side } from '../manuscript'
import type { useFeedback } from './useFeedback'
import type { useOpened } from './useOpened'

/** Told by the action, or by the reaction where it is one. Of a vote the feedback tells. */
const taken: Record<string, string> = { reply: '评论已提交', report: '举报已提交', favorite: '操作成功' }

/** What readers do with the shown manuscript. */
export function useActions(
  { item, failure, loadReelDetail }: ReturnType<typeof useOpened>,
  shown: Readonly<Ref<Manuscript | undefined>>,
  { showVote }: ReturnType<typeof useFeedback>,
  tell: (text: string) => void,
) {
  const { working, sending, send } = usePostActions({
    post: () => item.value,
    reload: () => loadReelDetail(item.value, true),
    successText: (action, { reaction }) => taken[String(reaction ?? action)],
    showMessage: tell,
    onSuccess(_, { reaction, side }, answer) {
      if (reaction !== 'vote' || !item.value) return
      const isNew = Boolean(answer?.vote_recorded)
      item.value = withVote(item.value, side as Side, isNew)
      if (isNew) showVote(side as Side)
    },
    isDone(_, { reaction, side, enabled }) {
      if (reaction === 'vote') return ownSide(item.value) === side
      return reaction === 'favorite' && isFavorite(item.value) === enabled
    },
  })

  /** Once it is known how the reader stands to the manuscript, if they still look at it then. */
  async function ifShown(react: (post: Manuscript) => unknown) {
    const row = shown.value
    if (working.value || !requireLogin(tell)) return
    if (!(await loadReelDetail(row))) return tell(failure.value)
    if (item.value && isSame(shown.value, row)) react(item.value)
  }

  return {
    working,
    sending,
    send,
    vote: (side: Side) =>
      ifShown((post) => ownSide(post) || send('react', { reaction: 'vote', side, enabled: true })),
    toggleFavorite: () =>
      ifShown((post) => send('react', { reaction: 'favorite', side: 0, enabled: !isFavorite(post) })),
  }
}
