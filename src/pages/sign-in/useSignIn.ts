import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { SignInReward, SignInStatus } from '@/api/records/daily-tasks'
import { numberOr, numberOrZero, recordOrEmpty } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { onShow } from '@/platform/page-hooks'
import { formatDate } from '@/shell/formatters'
import { hasLoginToken } from '@/shell/login-gates'
import { reportOutcome } from '@/shell/report-outcome'
import { rewardsIn, usualRewards } from './rewards'

const todayText = () => formatDate(new Date())

/** What the user has signed so far, and today's sign-in. `onReward` hears that there is a new reward. */
export function useSignIn(onReward: () => void) {
  const today = ref(todayText())
  const config = useRemoteValue(api.getSignInConfig, rewardsIn)
  const rewards = computed(() => config.value.value ?? usualRewards)

  const status = useRemoteValue(api.getSignInStatus, (data) => {
    const { today_signed, total_days, continuous_days } = recordOrEmpty(data) as Partial<SignInStatus>
    return {
      signedOn: today_signed ? today.value : '',
      days: numberOrZero(total_days),
      streak: numberOrZero(continuous_days),
    }
  })
  const isSignedToday = computed(() => status.value.value?.signedOn === today.value)

  // A phone keeps the page for days, and every day has a sign-in of its own.
  let loadedOn = ''
  async function load() {
    today.value = todayText()
    await status.load()
    if (!status.failed.value) loadedOn = today.value
  }
  onShow(() => {
    if (!hasLoginToken() || loadedOn === todayText()) return
    void config.load()
    void load()
  })

  /** What today has brought, as long as the user reads it. */
  const reward = shallowRef<{ words: number; vipDays: number; streak: number }>()
  const signing = ref(false)

  async function signIn() {
    if (signing.value) return
    signing.value = true
    today.value = todayText()
    const reply = await reportOutcome(api.signInToday(), {
      refusalText: '签到失败',
      noReplyText: '签到失败，请稍后重试',
      async checkDone() {
        await load()
        return status.failed.value ? undefined : isSignedToday.value
      },
    })
    signing.value = false
    if (reply) take(recordOrEmpty(reply.data))
  }

  function take({ reward_words, reward_vip_days, continuous_days }: SignInReward) {
    const { days = 0, streak: before = 0 } = status.value.value ?? {}
    // Found by looking, it is counted already.
    const isCounted = isSignedToday.value
    const streak = isCounted ? before : numberOr(continuous_days, before + 1)
    if (!isCounted) status.setValue({ signedOn: today.value, days: days + 1, streak })
    reward.value = {
      words: Number(reward_words) || rewards.value.words,
      vipDays: numberOrZero(reward_vip_days),
      streak,
    }
    onReward()
  }

  return { today, rewards, status, isSignedToday, load, reward, signing, signIn }
}
