import { ref, shallowRef } from 'vue'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { showConfirm } from '@/shell/dialogs'
import { requestJudgement } from './request-judgement'
import { judgementStore } from './judgement-store'
import { readReview, type AiReviewResult } from './review'
import type { VersionedTextRules } from './versioned-text'

const minLength = 50
/** Stands for any text: with it, the last review is stored a second time, and found again after the text has changed. */
const anyText: string[] = []
const priceQuestion =
  '审稿将消耗500字，AI将从文字流畅、描写生动等六个维度为您分析文章质量并给出修改建议。是否开始审稿？'
export const leavingWarning = '审稿期间请勿切屏或关闭页面'

/**
 * Lets AI review a text. If the user has already paid for a review of the same text, that one is shown again. If the
 * text has changed since, the user can choose between the last review and a new one.
 */
export function useAiReview(textRules: VersionedTextRules, text: () => string) {
  const isWanted = useStillWanted()
  const { running: reviewRunning, sendPaid } = usePaidRequest(isWanted)
  const storedReviews = judgementStore<AiReviewResult>(textRules)
  const reviewResultVisible = ref(false)
  const reviewResult = shallowRef<AiReviewResult>()

  function showResult(found: AiReviewResult) {
    reviewResult.value = found
    reviewResultVisible.value = true
  }

  function confirmAiReview() {
    if (text().length < minLength) return showToast('内容太短，无法审稿')
    const paidResult = storedReviews.find([text()])
    if (paidResult) showResult(paidResult)
    else void runAiReview()
  }

  /**
   * Asks the user to pay for a review. If the user has followed some advice of the last review, the text has changed,
   * but they may still need the rest of that review. So the question also offers the last review.
   */
  async function confirmPrice() {
    const lastReview = storedReviews.find(anyText)
    const isConfirmed = await showConfirm(priceQuestion, {
      title: 'AI审稿',
      confirmText: '开始审稿',
      ...(lastReview && { cancelText: '查看上次结果', closesOnOutsideTap: false }),
    })
    if (!isConfirmed && lastReview) showResult(lastReview)
    return isConfirmed
  }

  async function runAiReview() {
    const content = text()
    const found = await requestJudgement({
      kind: '审稿',
      textRules,
      action: 'ai_review',
      fields: { content },
      read: (reply) => readReview(reply.data?.review ?? reply.review ?? reply.data),
      sendPaid,
      confirmPrice,
      isWanted,
    })
    if (!found) return
    storedReviews.store([content], found)
    storedReviews.store(anyText, found)
    showResult(found)
  }

  function closeReviewResult() {
    if (reviewRunning.value) showToast(leavingWarning)
    else reviewResultVisible.value = false
  }

  return { reviewRunning, reviewResultVisible, reviewResult, confirmAiReview, closeReviewResult }
}
