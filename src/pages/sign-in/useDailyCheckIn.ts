import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { SignInReward, SignInStatus } from '@/api/records/daily-tasks'
import { numberOr, numberOrZero, recordOrEmpty } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { onShow } from '@/platform/page-hooks'
import { formatDate } from '@/shell/formatters'
import { hasLoginToken } from '@/shell/login-gates'
import { reportOutcome } from '@/shell/report-outcome'
import { readRewards, defaultRewards } from './rewards'

const todayText = () => formatDate(new Date())

/**
 * The daily check-in (签到), for which users get credits. Loads the rewards and the number of days in a row with a
 * check-in. `onReward` is called after each reward, which changes the user's credits.
 */
export function useDailyCheckIn(onReward: () => void) {
  const today = ref(todayText())
  const config = useRemoteValue(api.getSignInConfig, readRewards)
  const rewards = computed(() => config.value.value ?? defaultRewards)

  const status = useRemoteValue(api.getSignInStatus, (data) => {
    const { today_signed, total_days, continuous_days } = recordOrEmpty(data) as Partial<SignInStatus>
    return {
      checkedInOn: today_signed ? today.value : '',
      totalDays: numberOrZero(total_days),
      streak: numberOrZero(continuous_days),
    }
  })
  const isCheckedInToday = computed(() => status.value.value?.checkedInOn === today.value)

  // The day on which the status was last loaded. If the app stays open until the next day, the status is loaded
  // again, since the user can check in again.
  let loadedOn = ''
  async function loadStatus() {
    today.value = todayText()
    const isLoaded = await status.load()
    if (isLoaded) loadedOn = today.value
    return isLoaded
  }
  onShow(() => {
    if (!hasLoginToken() || loadedOn === todayText()) return
    void config.load()
    void loadStatus()
  })

  /** The reward of today's check-in, while its dialog is open. */
  const receivedReward = shallowRef<{ credits: number; vipDays: number; streak: number }>()
  const isCheckingIn = ref(false)

  async function checkIn() {
    if (isCheckingIn.value) return
    isCheckingIn.value = true
    today.value = todayText()
    const reply = await reportOutcome(api.signInToday(), {
      refusalText: '签到失败',
      noReplyText: '签到失败，请稍后重试',
      checkDone: async () => ((await loadStatus()) ? isCheckedInToday.value : undefined),
    })
    isCheckingIn.value = false
    if (reply) applyReward(recordOrEmpty(reply.data))
  }

  function applyReward({ reward_words, reward_vip_days, continuous_days }: SignInReward) {
    const { totalDays = 0, streak: before = 0 } = status.value.value ?? {}
    // If the service's reply to the check-in was lost, `checkIn` has loaded the status again. This status already
    // includes today, so do not add today a second time.
    const isCounted = isCheckedInToday.value
    const streak = isCounted ? before : numberOr(continuous_days, before + 1)
    if (!isCounted) status.setValue({ checkedInOn: today.value, totalDays: totalDays + 1, streak })
    receivedReward.value = {
      credits: Number(reward_words) || rewards.value.dailyCredits,
      vipDays: numberOrZero(reward_vip_days),
      streak,
    }
    onReward()
  }

  return { today, rewards, status, isCheckedInToday, loadStatus, receivedReward, isCheckingIn, checkIn }
}
