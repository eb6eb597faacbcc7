import { ref, shallowRef } from 'vue'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { showConfirm } from '@/shell/dialogs'
import { askJudgement } from './ask-judgement'
import { paidJudgements } from './paid-judgements'
import { readReview, type AiReviewResult } from './review'
import type { VersionedText } from './versioned-text'

const shortest = 50
const agreeToPrice = () =>
  showConfirm(
    '审稿将消耗500字，AI将从文字流畅、描写生动等六个维度为您分析文章质量并给出修改建议。是否开始审稿？',
    { title: 'AI审稿', confirmText: '开始审稿' },
  )
export const leavingWarning = '审稿期间请勿切屏或关闭页面'

/** The way of a text to its judgement. */
export function useAiReview(subject: VersionedText, text: () => string) {
  const isWanted = useStillWanted()
  const { running, request } = usePaidRequest(isWanted)
  const judgements = paidJudgements<AiReviewResult>(subject)
  const resultVisible = ref(false)
  const result = shallowRef<AiReviewResult>()

  function show(found: AiReviewResult) {
    result.value = found
    resultVisible.value = true
  }

  function confirmAiReview() {
    if (text().length < shortest) return showToast('内容太短，无法审稿')
    const paid = judgements.find([text()])
    if (paid) show(paid)
    else void runAiReview()
  }

  async function runAiReview() {
    const content = text()
    const found = await askJudgement({
      what: '审稿',
      subject,
      action: 'ai_review',
      about: { content },
      read: (reply) => readReview(reply.data?.review ?? reply.review ?? reply.data),
      request,
      agree: agreeToPrice,
      isWanted,
    })
    if (!found) return
    judgements.keep([content], found)
    show(found)
  }

  function closeReviewResult() {
    if (running.value) showToast(leavingWarning)
    else resultVisible.value = false
  }

  return { running, resultVisible, result, confirmAiReview, closeReviewResult }
}
