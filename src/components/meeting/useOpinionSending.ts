import type { Ref } from 'vue'
import type { IsWanted } from '@/api/quote'
import { showConfirm } from '@/shell/dialogs'
import type { Meeting } from './useMeeting'
import { useTextCheck } from './useTextCheck'

interface SendingOptions {
  confirmRetry: () => Promise<boolean>
  continueDiscussion: () => Promise<void>
  /**
   * Whether AI has written a quest from the discussion so far. It costs credits, and a new one is needed after the
   * discussion has continued.
   */
  hasQuest: () => boolean
}

/**
 * Lets the characters continue their discussion, with the user's opinion or without one. Checks the opinion first,
 * then asks the user to agree to the price.
 */
export function useOpinionSending(
  meeting: Meeting,
  opinion: Ref<string>,
  isWanted: IsWanted,
  { confirmRetry, continueDiscussion, hasQuest }: SendingOptions,
) {
  const { checking, moderateText: moderateOpinion } = useTextCheck()

  async function sendOpinion() {
    const text = opinion.value.trim()
    if (!meeting.isReady.value || checking.value || !(await moderateOpinion(text)) || !isWanted()) return
    if (!(await confirmRetry()) || !isWanted()) return
    const action = text ? '发表意见' : '继续讨论'
    const warning = hasQuest() ? '现有的任务目标会作废，需要重新付费生成。' : ''
    const question = `${action}将重新预扣 2000 字包，结束后返还差额。${warning}是否继续？`
    if (!(await showConfirm(question)) || !isWanted()) return
    meeting.addOpinion(text)
    await continueDiscussion()
  }

  return { checking, sendOpinion }
}
