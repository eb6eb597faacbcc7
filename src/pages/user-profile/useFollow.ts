import { computed, ref } from 'vue'
import { api } from '@/api'
import type { PersonState } from '@/components/people/usePerson'
import { createToggleSender } from '@/composables/toggle-once'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'
import { reportOutcome } from '@/shell/report-outcome'

const followPauseMs = 30_000

/**
 * Follows or unfollows a person. After unfollowing, the user has to wait up to 30 seconds before they can follow the
 * person again. Unfollowing is possible at any time.
 */
export function useFollow(personState: PersonState) {
  const isSending = ref(false)
  const isPaused = ref(false)
  const isFollowing = computed(() => Boolean(personState.person?.is_following))
  const isDisabled = computed(() => isSending.value || (isPaused.value && !isFollowing.value))

  const sendToggle = createToggleSender()
  const send = () => api.followUser({ target_user_id: personState.id })
  async function checkIsOn() {
    if (!(await personState.reload())) throw new Error()
    return isFollowing.value
  }

  async function toggle() {
    if (!hasLoginToken()) return void confirmLogin('关注', { returnsToPage: true })
    if (isFollowing.value && !(await showConfirm('确定要取消关注吗？'))) return
    if (isDisabled.value) return
    isSending.value = true
    isPaused.value = true
    setTimeout(() => (isPaused.value = false), followPauseMs)
    const reply = await reportOutcome(
      sendToggle({ id: personState.id, isOn: isFollowing.value, send, checkIsOn }),
      {
        refusalText: '操作失败',
        noReplyText: '操作失败，请重试',
        showMessage: showAlert,
      },
    )
    // If the reply contains no data, the profile is loaded again for the new number of followers.
    if (reply && !reply.data) await personState.reload()
    isSending.value = false
    if (!reply?.data) return
    const { is_following, followers_count } = reply.data
    personState.mergeProfile({ is_following, followers_count })
  }

  return { isSending, isFollowing, isDisabled, toggle }
}
