import { computed } from 'vue'
import { api } from '@/api'
import { SHARING_ORIGIN } from '@/api/origin'
import { withSuccessFlag } from '@/api/outcomes'
import { useRemoteValue } from '@/composables/useRemoteValue'

/**
 * The invitations of the user: `invitations` contains the invitation code, the number of invited friends and the balance.
 */
export function useInvitations() {
  const {
    value: invitations,
    failed,
    load,
  } = useRemoteValue(withSuccessFlag(api.getTeamInfo), (data) => data)
  const link = computed(() => {
    const code = invitations.value?.invite_code
    return code ? `${SHARING_ORIGIN}/#/register?invite=${encodeURIComponent(code)}` : ''
  })

  /**
   * Returns the link for inviting friends. If the invitation code is missing, tries to load it first. Returns an
   * empty string if that fails.
   */
  async function findLink(): Promise<string> {
    if (!link.value) await load()
    return link.value
  }

  return { invitations, failed, link, load, findLink }
}
