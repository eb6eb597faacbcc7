import { ref, watch } from 'vue'
import { api } from '@/api'
import { isReplyLost, isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import type { VerifyStatus } from '@/api/records/signing'
import { nestedReplyData, parseRecord, readableReason } from '@/api/replies'
import type { useRemoteValue } from '@/composables/useRemoteValue'
import { getStorage } from '@/platform/storage'
import { hasLoginToken } from '@/shell/login-gates'
import { readUser } from '@/shell/session'
import { defaultUnknownText } from '@/shell/report-outcome'
import { hasDeclined } from '../has-declined'
import { say } from '../say'
import { hasFailed, isVerified } from '../stages'
import { mistakeIn, sentForm, type IdentityForm } from './identity-fields'
import { obstacleOf } from './identity-words'

const failedText = '核验失败'

/** A request that was taken may say so above a check that has failed. */
const whyFailed = (reply: ApiReply) =>
  [readableReason(reply), nestedReplyData(reply).verify_status_text].find(
    (text) => text && !text.includes('成功'),
  ) ?? failedText

const storedPhone = () => String((parseRecord(getStorage('userInfo')) ?? readUser())?.phone ?? '')

/** The form in which authors prove who they are. What they type stays as long as the page, and nowhere else. */
export function useIdentityCheck(
  identity: ReturnType<typeof useRemoteValue<VerifyStatus>>,
  onPassed: () => unknown,
) {
  const form = ref<IdentityForm>({ real_name: '', id_card: '', bank_card: '', bank_phone: '', agree: false })
  const isOpen = ref(false)
  const checking = ref(false)
  const { value: known, failed } = identity

  function open(stage: number) {
    const obstacle = known.value ? obstacleOf(stage, known.value) : '加载中...'
    if (obstacle) return say(obstacle)
    form.value.bank_phone ||= storedPhone()
    isOpen.value = true
  }

  // However that became known.
  watch(
    () => isVerified(known.value),
    (isPassed) => {
      if (!isPassed) return
      isOpen.value = false
      form.value.id_card = form.value.bank_card = ''
    },
  )

  /** Lays what the reply tells over what is known, and asks for the rest. Nothing where both stay silent. */
  async function findState(reply?: ApiReply): Promise<VerifyStatus | undefined> {
    const told: VerifyStatus = reply ? nestedReplyData(reply) : {}
    if (reply) identity.setValue({ ...known.value, ...told })
    await identity.load()
    if (!failed.value || told.verify_status !== undefined) return known.value
    identity.clear()
  }

  async function check() {
    const reply = await outcomeOf(api.submitBank4(sentForm(form.value)))
    const reason = readableReason(reply) || failedText
    const isLost = isOutcomeUnknown(reply)
    if (!isLost && hasDeclined(reply)) {
      void identity.load()
      return reason
    }
    const state = await findState(isLost ? undefined : reply)
    if (!state) return defaultUnknownText
    if (isVerified(state)) {
      void onPassed()
      return '实名核验通过'
    }
    // Nothing has come of it.
    if (isLost && !(isReplyLost(reply) && Number(state.verify_status))) return reason
    // The state that is asked for afterwards may know nothing of a failed check.
    if (!isLost && hasFailed(nestedReplyData(reply))) return whyFailed(reply)
    if (hasFailed(state)) return failedText
    // Taken, but not decided yet.
    if (!isLost) isOpen.value = false
    return state.verify_status_text || '未核验'
  }

  async function submit() {
    if (checking.value) return
    const mistake = mistakeIn(form.value)
    if (mistake) return say(mistake)
    checking.value = true
    const outcome = await check()
    checking.value = false
    // That the login has ended is told by the login page.
    if (hasLoginToken()) say(outcome)
  }

  return { form, isOpen, checking, open, submit }
}
