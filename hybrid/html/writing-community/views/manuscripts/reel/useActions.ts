import type { Ref } from 'vue'
import { requireLogin } from '../../../session'
import { usePostActions } from '../../../shared/usePostActions'
import { isFavorite, votedSideOf, withVote } from '../judging'
import { isSamePost, type Manuscript, type VoteSide } from '../manuscript'
import type { useActionNotice } from './useActionNotice'
import type { useManuscriptDetail } from './useManuscriptDetail'

/**
 * The message after a successful action, by the name of the action or reaction. Votes have none, because `showVote`
 * confirms them.
 */
const successTexts: Record<string, string> = {
  reply: '评论已提交',
  report: '举报已提交',
  favorite: '操作成功',
}

/** The actions of a reader on the shown manuscript: vote, add to favourites, comment and report. */
export function useActions(
  { manuscript, loadFailure, loadReelDetail }: ReturnType<typeof useManuscriptDetail>,
  shownRow: Readonly<Ref<Manuscript | undefined>>,
  { showVote }: ReturnType<typeof useActionNotice>,
  showMessage: (text: string) => void,
) {
  const { isPostBusy, currentAction, send } = usePostActions({
    post: () => manuscript.value,
    reload: () => loadReelDetail(manuscript.value, true),
    successText: (action, { reaction }) => successTexts[String(reaction ?? action)],
    showMessage,
    onSuccess(_, { reaction, side }, replyData) {
      if (reaction !== 'vote' || !manuscript.value) return
      const isNew = Boolean(replyData?.vote_recorded)
      manuscript.value = withVote(manuscript.value, side as VoteSide, isNew)
      if (isNew) showVote(side as VoteSide)
    },
    isDone(_, { reaction, side, enabled }) {
      if (reaction === 'vote') return votedSideOf(manuscript.value) === side
      return reaction === 'favorite' && isFavorite(manuscript.value) === enabled
    },
  })

  /**
   * Runs `action` when the details of the shown manuscript have loaded, since they tell whether the reader has voted
   * already. Does nothing if another card is shown by then.
   */
  async function runWithDetail(action: (post: Manuscript) => unknown) {
    const row = shownRow.value
    if (isPostBusy.value || !requireLogin(showMessage)) return
    if (!(await loadReelDetail(row))) return showMessage(loadFailure.value)
    if (manuscript.value && isSamePost(shownRow.value, row)) action(manuscript.value)
  }

  return {
    isPostBusy,
    currentAction,
    send,
    vote: (side: VoteSide) =>
      runWithDetail((post) => votedSideOf(post) || send('react', { reaction: 'vote', side, enabled: true })),
    toggleFavorite: () =>
      runWithDetail((post) => send('react', { reaction: 'favorite', side: 0, enabled: !isFavorite(post) })),
  }
}
