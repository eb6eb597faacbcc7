import { computed } from 'vue'
import { api } from '@/api'
import { SHARING_ORIGIN } from '@/api/origin'
import { withSuccessFlag } from '@/api/outcomes'
import { useRemoteValue } from '@/composables/useRemoteValue'

/** What the user's invitations have brought, and the link that invites. */
export function useTeam() {
  const { value: team, failed, load } = useRemoteValue(withSuccessFlag(api.getTeamInfo), (data) => data)
  const link = computed(() => {
    const code = team.value?.invite_code
    return code ? `${SHARING_ORIGIN}/#/register?invite=${encodeURIComponent(code)}` : ''
  })

  /** Without a code there is no link: it is asked for once more. */
  async function findLink(): Promise<string> {
    if (!link.value) await load()
    return link.value
  }

  return { team, failed, link, load, findLink }
}
