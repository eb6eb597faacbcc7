import { ref, shallowRef } from 'vue'
import { usePaidRun } from '@/composables/usePaidRun'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { askJudgement } from './ask-judgement'
import { readReview, type AiReviewResult } from './review'
import type { VersionedText } from './versioned-text'

const shortest = 50
const question = {
  title: 'AI审稿',
  text: '审稿将消耗500字，AI将从文字流畅、描写生动等六个维度为您分析文章质量并给出修改建议。是否开始审稿？',
  confirmText: '开始审稿',
}
export const leavingWarning = '审稿期间请勿切屏或关闭页面'

/** The way of a text to its judgement. */
export function useAiReview(subject: VersionedText, text: () => string) {
  const isWanted = useStillWanted()
  const { running, start } = usePaidRun(isWanted)
  const resultVisible = ref(false)
  const result = shallowRef<AiReviewResult>()
  /** The text whose result was paid for and not put away: that opens again. */
  let reviewed: string | undefined

  function confirmAiReview() {
    if (text().length < shortest) return showToast('内容太短，无法审稿')
    if (text() === reviewed) resultVisible.value = true
    else void start(question, runAiReview)
  }

  async function runAiReview() {
    const content = text()
    const found = await askJudgement({
      what: '审稿',
      subject,
      action: 'ai_review',
      about: { content },
      read: (reply) => readReview(reply?.data?.review ?? reply?.review ?? reply?.data),
      isWanted,
    })
    if (!found) return
    result.value = found
    reviewed = content
    resultVisible.value = true
  }

  function closeReviewResult(by: 'mark' | 'slip') {
    if (running.value) return showToast(leavingWarning)
    resultVisible.value = false
    if (by === 'mark') reviewed = undefined
  }

  return { running, resultVisible, result, confirmAiReview, closeReviewResult }
}
