import { computed, ref, shallowRef } from 'vue'
import type { GenerationHistoryItem } from '@/api/records/generation'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { askJudgement } from './ask-judgement'
import { readComparison, sides, type Side, type VersionCompareResult } from './comparison'
import { paidJudgements } from './paid-judgements'
import type { VersionedText } from './versioned-text'

type Versions = Record<Side, GenerationHistoryItem>
interface Comparison {
  result: VersionCompareResult
  /** Which of the two versions it calls A. */
  a: Id
}

export const leavingWarning = '分析期间请勿切屏或关闭页面'

export const isSame = (one?: GenerationHistoryItem, other?: GenerationHistoryItem) =>
  one !== undefined && isSameId(one.id, other?.id)

/** The way of two stored versions to the judgement between them. */
export function useVersionCompare(subject: VersionedText, history: () => GenerationHistoryItem[]) {
  const isWanted = useStillWanted()
  const { running, request } = usePaidRequest(isWanted)
  const pickerVisible = ref(false)
  const resultVisible = ref(false)
  const picked = ref<Partial<Versions>>({})
  const compared = shallowRef<{ versions: Versions; result: VersionCompareResult }>()
  const adoptedSide = ref<Side>()
  const judgements = paidJudgements<Comparison>(subject)

  const completed = computed(() => history().filter(({ status }) => status === 'completed'))
  /** Of the picked versions, whichever stands on which side. */
  const aboutPicked = () => sides.map((side) => String(picked.value[side]?.id)).sort()
  const paid = computed(() => judgements.find(aboutPicked()))

  function openVersionCompare() {
    if (completed.value.length < 2) return showToast('需要至少2个完成的历史版本才能使用AI智选')
    const last = compared.value?.versions
    const isListed = last && sides.every((side) => completed.value.some((item) => isSame(item, last[side])))
    picked.value = isListed ? { ...last } : {}
    pickerVisible.value = true
  }

  function show({ result, a: first }: Comparison, { a, b }: Versions) {
    const versions = isSameId(a.id, first) ? { a, b } : { a: b, b: a }
    if (!sides.every((side) => isSame(versions[side], compared.value?.versions[side])))
      adoptedSide.value = undefined
    compared.value = { versions, result }
    pickerVisible.value = false
    resultVisible.value = true
  }

  async function runVersionCompare() {
    const { a, b } = picked.value
    if (!a || !b) return showToast('请选择两个版本进行对比')
    if (paid.value) return show(paid.value, { a, b })
    const about = aboutPicked()
    const result = await askJudgement({
      what: '智选',
      subject,
      action: subject.actions.compare,
      about: { version_a_id: a.id, version_b_id: b.id, content_a: a.content, content_b: b.content },
      read: (reply) => readComparison(reply.data?.comparison ?? reply.data?.compare ?? reply.data),
      request,
      async agree() {
        // Its button has named the price.
        pickerVisible.value = false
        return true
      },
      isWanted,
    })
    if (!result) return
    const comparison = { result, a: a.id }
    judgements.keep(about, comparison)
    show(comparison, { a, b })
  }

  function closeCompareResult() {
    if (running.value) showToast(leavingWarning)
    else resultVisible.value = false
  }

  /** The chosen version. */
  function adoptComparedVersion(): GenerationHistoryItem | undefined {
    if (!adoptedSide.value) return void showToast('请先选择一个版本')
    resultVisible.value = false
    return compared.value!.versions[adoptedSide.value]
  }

  return {
    running,
    pickerVisible,
    resultVisible,
    picked,
    completed,
    compared,
    adoptedSide,
    paid,
    openVersionCompare,
    runVersionCompare,
    closeCompareResult,
    adoptComparedVersion,
  }
}

export type VersionCompare = ReturnType<typeof useVersionCompare>
