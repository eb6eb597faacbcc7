import { computed, ref } from 'vue'
import { api } from '@/api'
import type { Visit } from '@/components/people/usePerson'
import { toggleOnce } from '@/composables/toggle-once'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'
import { reportOutcome } from '@/shell/report-outcome'

const pause = 30_000

/** Follows the person, or no longer; whoever has just changed their mind waits before they follow again. */
export function useFollow(visit: Visit) {
  const busy = ref(false)
  const paused = ref(false)
  const isFollowing = computed(() => Boolean(visit.person?.is_following))
  const disabled = computed(() => busy.value || (paused.value && !isFollowing.value))

  const once = toggleOnce()
  const send = () => api.followUser({ target_user_id: visit.id })
  async function loadIsOn() {
    if (!(await visit.reload())) throw new Error()
    return isFollowing.value
  }

  async function toggle() {
    if (!hasLoginToken()) return void confirmLogin('关注', { returns: true })
    if (isFollowing.value && !(await showConfirm('确定要取消关注吗？'))) return
    if (disabled.value) return
    busy.value = true
    paused.value = true
    setTimeout(() => (paused.value = false), pause)
    const reply = await reportOutcome(once({ id: visit.id, isOn: isFollowing.value, send, loadIsOn }), {
      refusalText: '操作失败',
      noReplyText: '操作失败，请重试',
      showMessage: showAlert,
    })
    // It may say no more than yes.
    if (reply && !reply.data) await visit.reload()
    busy.value = false
    if (!reply?.data) return
    const { is_following, followers_count } = reply.data
    visit.change({ is_following, followers_count })
  }

  return { busy, isFollowing, disabled, toggle }
}
