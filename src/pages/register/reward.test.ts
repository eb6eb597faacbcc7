import { expect, test } from 'vitest'
import type { NewUserReward } from '@/api/records/invite'
import { rewardBoxContent, welcomeText } from './reward'

const pack = { name: '执笔礼包', vip_days: 0, word_count: 8000 }

test.each<[string, Partial<NewUserReward> | undefined, string, string[]]>([
  ['the standard reward if the service sends none', undefined, '注册即送5分钟会员+1万字包', []],
  [
    'the standard reward if the one that the service sends is disabled',
    { enabled: 0, reward_type: 'word_count', word_count: 5 },
    '注册即送5分钟会员+1万字包',
    ['创作字数 5字'],
  ],
  [
    'only VIP days if the reward contains no credits',
    { reward_type: 'both', vip_days: 7, word_count: 0 },
    '注册即送VIP会员7天',
    ['VIP会员 7天'],
  ],
  [
    'only credits if the reward contains no VIP days',
    { reward_type: 'both', vip_days: 0, word_count: 5000 },
    '注册即送5000字',
    ['+ 创作字数 5000字'],
  ],
  [
    'VIP days and credits if the reward contains both',
    { reward_type: 'vip_days', vip_days: 3, word_count: 100 },
    '注册即送VIP会员3天+100字',
    ['VIP会员 3天', '+ 创作字数 100字'],
  ],
  [
    'nothing if the reward consists of 0 VIP days and 0 credits',
    { reward_type: 'both', vip_days: 0, word_count: 0 },
    '',
    [],
  ],
  [
    'nothing if the reward consists of 0 credits',
    { reward_type: 'word_count', word_count: 0 },
    '',
    ['创作字数 0字'],
  ],
  [
    'the gift package 执笔礼包 if this is the reward',
    { reward_type: 'combined_package', package_info: pack },
    '注册即送执笔礼包',
    ['赠送创作字数 8000字'],
  ],
  [
    'nothing if the reward is a gift package that the service does not describe',
    { reward_type: 'combined_package' },
    '',
    [],
  ],
])('after the registration, a new user is promised %s', (_, given, announced, lines) => {
  const reward = given && ({ enabled: 1, ...given } as NewUserReward)
  expect(welcomeText(reward)).toBe(`注册成功!${announced}`)
  if (reward)
    expect(rewardBoxContent(reward).gifts.map((gift) => `${gift.label} ${gift.amount}`)).toEqual(lines)
})
