import type { InviteRewardConfig, TeamInfo, TeamLevel } from '@/api/records/invite'

const toInteger = (value: unknown) => Number.parseInt(String(value ?? ''), 10) || 0

/**
 * Describes what the user gets when an invited friend registers. Empty if there is no reward, or if `config` is not
 * loaded.
 */
export function registrationRewardText(config: InviteRewardConfig | undefined): string {
  if (!config) return ''
  const kind = config.reward_type || 'word_count'
  const days = kind === 'vip_days' || kind === 'both' ? toInteger(config.vip_days) : 0
  const credits = kind === 'word_count' || kind === 'both' ? toInteger(config.word_count) : 0
  const parts = [days > 0 && `${days} 天会员`, credits > 0 && `${credits} 字包`].filter(Boolean)
  return parts.length ? `好友通过你的邀请码注册成功，你可获得 ${parts.join(' + ')}` : ''
}

/**
 * Describes which share of a friend's purchases the user gets. Users without a level get the share of the first
 * level. Empty if the share is unknown.
 */
export function commissionText(level: TeamInfo['level'], levels: TeamLevel[]): string {
  const rate = [level, levels[0]]
    .map((one) => Number.parseFloat(String(one?.commission_rate)))
    .find(Number.isFinite)
  if (rate === undefined) return ''
  return `好友购买会员或字包套餐时，你可获得订单实付金额的 ${rate}% 作为返佣，佣金计入余额可提现`
}
