import type { InviteRewardConfig, TeamInfo, TeamLevel } from '@/api/records/invite'

const whole = (value: unknown) => Number.parseInt(String(value ?? ''), 10) || 0

/** What a friend's registration brings; empty when that is nothing, or not known. */
export function registrationReward(config: InviteRewardConfig | undefined): string {
  if (!config) return ''
  const kind = config.reward_type || 'word_count'
  const days = kind === 'vip_days' || kind === 'both' ? whole(config.vip_days) : 0
  const words = kind === 'word_count' || kind === 'both' ? whole(config.word_count) : 0
  const parts = [days > 0 && `${days} 天会员`, words > 0 && `${words} 字包`].filter(Boolean)
  return parts.length ? `好友通过你的邀请码注册成功，你可获得 ${parts.join(' + ')}` : ''
}

/** What a friend's purchases bring. Who has no level yet has the first one. */
export function commissionText(level: TeamInfo['level'], levels: TeamLevel[]): string {
  const rate = [level, levels[0]]
    .map((one) => Number.parseFloat(String(one?.commission_rate)))
    .find(Number.isFinite)
  if (rate === undefined) return ''
  return `好友购买会员或字包套餐时，你可获得订单实付金额的 ${rate}% 作为返佣，佣金计入余额可提现`
}
