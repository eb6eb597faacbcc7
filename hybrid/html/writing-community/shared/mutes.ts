import { ref } from 'vue'
import { onAppEvent } from '@/platform/events'
import { writingV2Request } from '../request'
import { session } from '../session'

/** Something that a user may not do for a while. */
export interface MuteRestriction {
  reason?: string
  /** In Beijing time; empty for one without an end. */
  expires_at?: string
}
export type MuteScope = 'publish' | 'comment'

/** Why a user cannot do something now; empty when they can. */
export function writingMuteMessage(
  restriction: MuteRestriction | null | undefined,
  scope: MuteScope,
): string {
  const { reason, expires_at } = restriction ?? {}
  if (!reason) return ''
  const end = expires_at ? Date.parse(`${expires_at.replace(' ', 'T')}+08:00`) : NaN
  if (end <= Date.now()) return ''
  const deed = scope === 'publish' ? '发布内容' : '发表评论或回复'
  const until = expires_at ? `。解禁时间：${expires_at.slice(0, 16)}（北京时间）` : ''
  return `暂时无法${deed}。原因：${reason}${until}`
}

/** What the signed-in user may not do. Whoever cannot be asked about may do everything: the service decides. */
export function useCommunityMute() {
  const mutes = ref<Partial<Record<MuteScope, MuteRestriction>>>({})

  async function refreshCommunityMute() {
    if (!session.token) return
    mutes.value = (await writingV2Request('mute_status').catch(() => null)) ?? {}
  }
  onAppEvent('loginSuccess', refreshCommunityMute)
  const muteMessage = (scope: MuteScope) => writingMuteMessage(mutes.value[scope], scope)

  return { muteMessage, refreshCommunityMute }
}
