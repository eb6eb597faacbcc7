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
import { isContractRefusal } from '../is-contract-refusal'
import { showLongToast } from '../show-long-toast'
import { hasFailedVerification, isVerified } from '../stages'
import { mistakeIn, requestBody, type IdentityForm } from './identity-fields'
import { obstacleOf } from './identity-texts'

const failedText = '核验失败'

/**
 * Returns why the identity check has failed. Messages with 成功 only say that the service has received the form, so
 * they are ignored.
 */
const failureReason = (reply: ApiReply) =>
  [readableReason(reply), nestedReplyData(reply).verify_status_text].find(
    (text) => text && !text.includes('成功'),
  ) ?? failedText

const storedPhone = () => String((parseRecord(getStorage('userInfo')) ?? readUser())?.phone ?? '')

/**
 * The form in which authors verify their identity. What they type is never stored on the device, and lost when the
 * page closes.
 */
export function useIdentityCheck(
  identity: ReturnType<typeof useRemoteValue<VerifyStatus>>,
  onPassed: () => unknown,
) {
  const form = ref<IdentityForm>({ real_name: '', id_card: '', bank_card: '', bank_phone: '', agree: false })
  const isFormOpen = ref(false)
  const checking = ref(false)
  const { value: identityStatus, failed } = identity

  function openForm(stage: number) {
    const obstacle = identityStatus.value ? obstacleOf(stage, identityStatus.value) : '加载中...'
    if (obstacle) return showLongToast(obstacle)
    form.value.bank_phone ||= storedPhone()
    isFormOpen.value = true
  }

  // The service may verify the identity some time after the form was sent. When the page learns of it, the form is no
  // longer needed, so close it and remove the card numbers.
  watch(
    () => isVerified(identityStatus.value),
    (isPassed) => {
      if (!isPassed) return
      isFormOpen.value = false
      form.value.id_card = form.value.bank_card = ''
    },
  )

  /**
   * Updates the identity status with the reply to a check, then loads the complete status. Returns undefined if the
   * result of the check is still unknown.
   */
  async function loadNewStatus(reply?: ApiReply): Promise<VerifyStatus | undefined> {
    const replyStatus: VerifyStatus = reply ? nestedReplyData(reply) : {}
    if (reply) identity.setValue({ ...identityStatus.value, ...replyStatus })
    const isLoaded = await identity.load()
    if (isLoaded || replyStatus.verify_status !== undefined) return identityStatus.value
    if (failed.value) identity.clear()
    return undefined
  }

  async function sendForm() {
    const reply = await outcomeOf(api.submitBank4(requestBody(form.value)))
    const reason = readableReason(reply) || failedText
    const isResultUnknown = isOutcomeUnknown(reply)
    if (!isResultUnknown && isContractRefusal(reply)) {
      void identity.load()
      return reason
    }
    const newStatus = await loadNewStatus(isResultUnknown ? undefined : reply)
    if (!newStatus) return defaultUnknownText
    if (isVerified(newStatus)) {
      void onPassed()
      return '实名核验通过'
    }
    // If the result is unknown, return the error. One exception: the reply was lost, but `verify_status` shows that
    // the service has received the form. Then the code below handles the new status.
    if (isResultUnknown && !(isReplyLost(reply) && Number(newStatus.verify_status))) return reason
    // The status that was loaded after the check may not mention that it failed, so look into the reply first.
    if (!isResultUnknown && hasFailedVerification(nestedReplyData(reply))) return failureReason(reply)
    if (hasFailedVerification(newStatus)) return failedText
    // The check has no result yet. If the service has replied, it has received the form, so the form can close. After
    // a lost reply the form stays open, because the user may have to send it again.
    if (!isResultUnknown) isFormOpen.value = false
    return newStatus.verify_status_text || '未核验'
  }

  async function submit() {
    if (checking.value) return
    const mistake = mistakeIn(form.value)
    if (mistake) return showLongToast(mistake)
    checking.value = true
    const resultText = await sendForm()
    checking.value = false
    // The user needs no message if the login has expired: the login page has opened and says so.
    if (hasLoginToken()) showLongToast(resultText)
  }

  return { form, isFormOpen, checking, openForm, submit }
}
