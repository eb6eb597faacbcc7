import { computed, ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import type { TimelineUpgradeStatus } from '@/api/records/plot-line'
import { nestedReplyData, numberOrZero } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import { reportOutcome } from '@/shell/report-outcome'

const secondsPerChapter = 40
const defaultChapterCount = 10

export function minutesLeft({ total_chapters, upgrade_progress }: TimelineUpgradeStatus) {
  const chapters =
    ((100 - numberOrZero(upgrade_progress)) / 100) * (Number(total_chapters) || defaultChapterCount)
  return Math.ceil((secondsPerChapter * Math.ceil(chapters)) / 60)
}

/**
 * The timeline upgrade of an older novel: the service reads all chapters once and extracts their events. The progress
 * is requested every two seconds, until the upgrade has ended or the page is closed.
 */
export function useTimelineUpgrade(novelId: string, onCompleted: () => void) {
  const status = ref<TimelineUpgradeStatus>({})
  const reprocessesAll = ref(true)
  const starting = ref(false)
  /** The number of progress requests that have failed in a row. */
  const failedCheckCount = ref(0)

  async function loadStatus() {
    const newStatus = nestedReplyData(await outcomeOf(api.getUpgradeProgress(novelId)))
    if (!newStatus.upgrade_status) {
      failedCheckCount.value++
      throw new Error()
    }
    failedCheckCount.value = 0
    return (status.value = newStatus)
  }

  const { polling, start: pollUpgradeProgress } = usePoll(loadStatus, {
    intervalMs: 2000,
    delayMs: 2000,
    handleReply({ upgrade_status }) {
      if (upgrade_status === 'completed') onCompleted()
      return upgrade_status === 'completed' || upgrade_status === 'failed'
    },
  })

  async function refresh() {
    const newStatus = await loadStatus().catch(() => null)
    if (newStatus?.upgrade_status === 'processing' && !polling.value) void pollUpgradeProgress()
  }

  const checkStarted = () =>
    loadStatus().then(
      ({ upgrade_status = '' }) => ['processing', 'completed'].includes(upgrade_status),
      () => false,
    )

  async function start() {
    if (status.value.upgrade_status === 'processing') return showToast('正在升级中，请勿重复点击')
    if (starting.value) return
    starting.value = true
    showLoading('开始升级...')
    const noReplyText = '升级失败，请重试'
    const request = api.startUpgrade(novelId, reprocessesAll.value)
    const hasBegun = await reportOutcome(request, {
      refusalText: noReplyText,
      noReplyText,
      checkDone: checkStarted,
    })
    hideLoading()
    starting.value = false
    if (!hasBegun) return
    status.value = { ...status.value, upgrade_status: 'processing', upgrade_progress: 0 }
    void pollUpgradeProgress()
  }

  const offersReprocessing = computed(
    () => Number(status.value.upgraded_chapter_count) > 0 && status.value.upgrade_status !== 'completed',
  )
  const isNeeded = computed(
    () => Number(status.value.needs_upgrade) === 1 && status.value.upgrade_status === 'pending',
  )

  return { status, reprocessesAll, offersReprocessing, isNeeded, failedCheckCount, refresh, start }
}
