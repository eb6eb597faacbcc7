import type { NewUserReward } from '@/api/records/invite'

interface Gift {
  label: string
  amount: string
}

const defaultRewardText = '注册即送5分钟会员+1万字包'

/**
 * Returns the title and the lines of the box that shows the reward for new users. Both are empty if the kind of
 * reward is unknown.
 */
export function rewardBoxContent(reward: NewUserReward): { title: string; gifts: Gift[] } {
  const { reward_type: kind, vip_days: days = 0, word_count: credits = 0, package_info: pack } = reward
  const gifts: Gift[] = []
  switch (kind) {
    case 'combined_package':
      if (!pack) break
      if (Number(pack.vip_days) > 0) gifts.push({ label: '赠送VIP会员', amount: `${pack.vip_days}天` })
      if (Number(pack.word_count) > 0) gifts.push({ label: '赠送创作字数', amount: `${pack.word_count}字` })
      return { title: pack.name, gifts }
    case 'vip_days':
    case 'both':
      if (days > 0) gifts.push({ label: 'VIP会员', amount: `${days}天` })
      if (credits > 0) gifts.push({ label: '+ 创作字数', amount: `${credits}字` })
      return { title: '新用户注册即送', gifts }
    case 'word_count':
      return { title: '新用户注册即送', gifts: [{ label: '创作字数', amount: `${credits}字` }] }
  }
  return { title: '', gifts }
}

export function welcomeText(reward: NewUserReward | undefined) {
  return `注册成功!${reward?.enabled === 1 ? rewardText(reward) : defaultRewardText}`
}

function rewardText({
  reward_type: kind,
  vip_days: days = 0,
  word_count: credits = 0,
  package_info,
}: NewUserReward) {
  if (kind === 'combined_package' && package_info) return `注册即送${package_info.name}`
  if (kind === 'word_count') return credits > 0 ? `注册即送${credits}字` : ''
  if (kind !== 'vip_days' && kind !== 'both') return ''
  const gifts = [days > 0 && `VIP会员${days}天`, credits > 0 && `${credits}字`].filter(Boolean)
  return gifts.length ? `注册即送${gifts.join('+')}` : ''
}
