import { ref } from 'vue'
import { onAppEvent } from '@/platform/events'
import { writingV2Request } from '../request'
import { session } from '../session'

/** Why a user is muted, and until when. */
export interface MuteRestriction {
  reason?: string
  /** In Beijing time. Empty if the user is muted for good. */
  expires_at?: string
}
export type MuteScope = 'publish' | 'comment'

/** Returns the text that tells muted users why they cannot post or comment. It is empty for everybody else. */
export function writingMuteMessage(
  restriction: MuteRestriction | null | undefined,
  scope: MuteScope,
): string {
  const { reason, expires_at } = restriction ?? {}
  if (!reason) return ''
  const end = expires_at ? Date.parse(`${expires_at.replace(' ', 'T')}+08:00`) : NaN
  if (end <= Date.now()) return ''
  const action = scope === 'publish' ? '发布内容' : '发表评论或回复'
  const until = expires_at ? `。解禁时间：${expires_at.slice(0, 16)}（北京时间）` : ''
  return `暂时无法${action}。原因：${reason}${until}`
}

/**
 * Whether the signed-in user is muted. If this cannot be loaded, the user can try to send a text, and the service
 * decides.
 */
export function useCommunityMute() {
  const communityMutes = ref<Partial<Record<MuteScope, MuteRestriction>>>({})

  async function refreshCommunityMute() {
    if (!session.token) return
    communityMutes.value = (await writingV2Request('mute_status').catch(() => null)) ?? {}
  }
  onAppEvent('loginSuccess', refreshCommunityMute)
  const muteMessage = (scope: MuteScope) => writingMuteMessage(communityMutes.value[scope], scope)

  return { muteMessage, refreshCommunityMute }
}
