import { expect, test } from 'vitest'
import type { NewUserReward } from '@/api/records/invite'
import { rewardBoxContent, welcomeText } from './reward'

const pack = { name: '执笔礼包', vip_days: 0, word_count: 8000 }

test.each<[Partial<NewUserReward> | undefined, string, string[]]>([
  [undefined, '注册即送5分钟会员+1万字包', []],
  [{ enabled: 0, reward_type: 'word_count', word_count: 5 }, '注册即送5分钟会员+1万字包', ['创作字数 5字']],
  [{ reward_type: 'both', vip_days: 7, word_count: 0 }, '注册即送VIP会员7天', ['VIP会员 7天']],
  [{ reward_type: 'both', vip_days: 0, word_count: 5000 }, '注册即送5000字', ['+ 创作字数 5000字']],
  [
    { reward_type: 'vip_days', vip_days: 3, word_count: 100 },
    '注册即送VIP会员3天+100字',
    ['VIP会员 3天', '+ 创作字数 100字'],
  ],
  [{ reward_type: 'both', vip_days: 0, word_count: 0 }, '', []],
  [{ reward_type: 'word_count', word_count: 0 }, '', ['创作字数 0字']],
  [{ reward_type: 'combined_package', package_info: pack }, '注册即送执笔礼包', ['赠送创作字数 8000字']],
  [{ reward_type: 'combined_package' }, '', []],
])(
  'a new user whose reward is %o is told "%s" (a standard text if the reward is missing or not enabled)',
  (given, announced, lines) => {
    const reward = given && ({ enabled: 1, ...given } as NewUserReward)
    expect(welcomeText(reward)).toBe(`注册成功!${announced}`)
    if (reward)
      expect(rewardBoxContent(reward).gifts.map((gift) => `${gift.label} ${gift.amount}`)).toEqual(lines)
  },
)
