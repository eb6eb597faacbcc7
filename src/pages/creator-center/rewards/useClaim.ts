import { ref } from 'vue'
import { showAlert } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { creatorCenterPost } from '../requests'

/** Claims one reward at a time, and tells the user whether it was received. */
export function useClaim() {
  const claiming = ref(false)

  /**
   * Resolves with true if the creator has received the reward. If the reply is lost, `checkClaimed` is called to find
   * out whether the reward was given.
   */
  async function claim(
    action: string,
    body: object,
    checkClaimed: () => Promise<boolean | undefined>,
  ): Promise<boolean> {
    if (claiming.value) return false
    claiming.value = true
    const reply = await reportOutcome(creatorCenterPost(action, body), {
      refusalText: '领取失败',
      noReplyText: '领取失败，请稍后重试',
      checkDone: checkClaimed,
      showMessage: showAlert,
    })
    claiming.value = false
    if (reply) void showAlert('领取成功，已发放到你的账号')
    return Boolean(reply)
  }

  return { claiming, claim }
}
