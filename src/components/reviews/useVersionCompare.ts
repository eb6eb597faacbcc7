import { computed, ref, shallowRef } from 'vue'
import type { GenerationHistoryItem } from '@/api/records/generation'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { askJudgement } from './ask-judgement'
import { readComparison, sides, type Side, type VersionCompareResult } from './comparison'
import type { VersionedText } from './versioned-text'

type Versions = Record<Side, GenerationHistoryItem>

export const leavingWarning = '分析期间请勿切屏或关闭页面'

export const isSame = (one?: GenerationHistoryItem, other?: GenerationHistoryItem) =>
  one !== undefined && String(one.id) === String(other?.id)

/** The way of two stored versions to the judgement between them. */
export function useVersionCompare(subject: VersionedText, history: () => GenerationHistoryItem[]) {
  const isWanted = useStillWanted()
  const running = ref(false)
  const pickerVisible = ref(false)
  const resultVisible = ref(false)
  const picked = ref<Partial<Versions>>({})
  const compared = shallowRef<{ versions: Versions; result: VersionCompareResult }>()
  const adoptedSide = ref<Side>()
  /** The result was paid for and not put away: it opens again for the same versions. */
  const isKept = ref(false)

  const completed = computed(() => history().filter(({ status }) => status === 'completed'))
  const isPaid = computed(
    () => isKept.value && sides.every((side) => isSame(picked.value[side], compared.value?.versions[side])),
  )

  function openVersionCompare() {
    if (completed.value.length < 2) return showToast('需要至少2个完成的历史版本才能使用AI智选')
    picked.value = isKept.value ? { ...compared.value!.versions } : {}
    pickerVisible.value = true
  }

  async function runVersionCompare() {
    const { a, b } = picked.value
    if (running.value) return
    if (!a || !b) return showToast('请选择两个版本进行对比')
    pickerVisible.value = false
    if (isPaid.value) return void (resultVisible.value = true)
    running.value = true
    const result = await askJudgement({
      what: '智选',
      subject,
      action: subject.actions.compare,
      about: { version_a_id: a.id, version_b_id: b.id, content_a: a.content, content_b: b.content },
      read: (reply) => readComparison(reply?.data?.comparison ?? reply?.data?.compare ?? reply?.data),
      isWanted,
    })
    running.value = false
    if (!result) return
    compared.value = { versions: { a, b }, result }
    adoptedSide.value = undefined
    isKept.value = true
    resultVisible.value = true
  }

  function closeCompareResult(by: 'mark' | 'slip') {
    if (running.value) return showToast(leavingWarning)
    resultVisible.value = false
    if (by === 'mark') isKept.value = false
  }

  /** The chosen version. Its restore asks first, and a "no" there loses no paid result: that is kept. */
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
    isPaid,
    openVersionCompare,
    runVersionCompare,
    closeCompareResult,
    adoptComparedVersion,
  }
}

export type VersionCompare = ReturnType<typeof useVersionCompare>
