import { computed, ref, shallowRef } from 'vue'
import type { GenerationHistoryItem } from '@/api/records/generation'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { requestJudgement } from './request-judgement'
import { readComparison, versionKeys, type VersionKey, type VersionCompareResult } from './comparison'
import { judgementStore } from './judgement-store'
import type { VersionedTextRules } from './versioned-text'

type Versions = Record<VersionKey, GenerationHistoryItem>
interface Comparison {
  result: VersionCompareResult
  /**
   * The id of the version that is called "version A" in `result`. It is needed if the user later picks the same two
   * versions in the other order.
   */
  a: Id
}

export const leavingWarning = '分析期间请勿切屏或关闭页面'

export const isSameVersion = (one?: GenerationHistoryItem, other?: GenerationHistoryItem) =>
  one !== undefined && isSameId(one.id, other?.id)

/** Lets AI compare two versions of a text (智选). The user can then adopt the better one. */
export function useVersionCompare(textRules: VersionedTextRules, history: () => GenerationHistoryItem[]) {
  const isWanted = useStillWanted()
  const { running: compareRunning, sendPaid } = usePaidRequest(isWanted)
  const compareVisible = ref(false)
  const compareResultVisible = ref(false)
  const pickedVersions = ref<Partial<Versions>>({})
  const shownComparison = shallowRef<{ versions: Versions; result: VersionCompareResult }>()
  const adoptedSide = ref<VersionKey>()
  const storedComparisons = judgementStore<Comparison>(textRules)

  const completedVersions = computed(() => history().filter(({ status }) => status === 'completed'))
  /**
   * The ids of the picked versions. They are sorted, so that a paid comparison is found whichever version was picked
   * first.
   */
  const pickedIds = () => versionKeys.map((side) => String(pickedVersions.value[side]?.id)).sort()
  const paidComparison = computed(() => storedComparisons.find(pickedIds()))

  function openVersionCompare() {
    if (completedVersions.value.length < 2) return showToast('需要至少2个完成的历史版本才能使用AI智选')
    const lastVersions = shownComparison.value?.versions
    const isListed =
      lastVersions &&
      versionKeys.every((side) =>
        completedVersions.value.some((item) => isSameVersion(item, lastVersions[side])),
      )
    pickedVersions.value = isListed ? { ...lastVersions } : {}
    compareVisible.value = true
  }
  const closeVersionCompare = () => void (compareVisible.value = false)

  function showResult({ result, a: versionAId }: Comparison, { a, b }: Versions) {
    const versions = isSameId(a.id, versionAId) ? { a, b } : { a: b, b: a }
    if (!versionKeys.every((side) => isSameVersion(versions[side], shownComparison.value?.versions[side])))
      adoptedSide.value = undefined
    shownComparison.value = { versions, result }
    closeVersionCompare()
    compareResultVisible.value = true
  }

  async function runVersionCompare() {
    const { a, b } = pickedVersions.value
    if (!a || !b) return showToast('请选择两个版本进行对比')
    if (paidComparison.value) return showResult(paidComparison.value, { a, b })
    const comparedIds = pickedIds()
    const result = await requestJudgement({
      kind: '智选',
      textRules,
      action: textRules.actions.compare,
      fields: { version_a_id: a.id, version_b_id: b.id, content_a: a.content, content_b: b.content },
      read: (reply) => readComparison(reply.data?.comparison ?? reply.data?.compare ?? reply.data),
      sendPaid,
      async confirmPrice() {
        // No further question is needed: the button that the user has tapped shows the price.
        closeVersionCompare()
        return true
      },
      isWanted,
    })
    if (!result) return
    const comparison = { result, a: a.id }
    storedComparisons.store(comparedIds, comparison)
    showResult(comparison, { a, b })
  }

  function closeCompareResult() {
    if (compareRunning.value) showToast(leavingWarning)
    else compareResultVisible.value = false
  }

  function adoptComparedVersion(): GenerationHistoryItem | undefined {
    if (!adoptedSide.value) return void showToast('请先选择一个版本')
    compareResultVisible.value = false
    return shownComparison.value!.versions[adoptedSide.value]
  }

  return {
    compareRunning,
    compareVisible,
    compareResultVisible,
    pickedVersions,
    completedVersions,
    shownComparison,
    adoptedSide,
    paidComparison,
    openVersionCompare,
    closeVersionCompare,
    runVersionCompare,
    closeCompareResult,
    adoptComparedVersion,
  }
}

export type VersionCompareState = ReturnType<typeof useVersionCompare>
