import { expect, test } from 'vitest'
import { commissionText, registrationRewardText } from './reward-texts'

test.each([
  [
    'VIP days and credits if the service gives both',
    { reward_type: 'both', vip_days: 3, word_count: '5000' },
    '3 天会员 + 5000 字包',
  ],
  [
    'only VIP days if these are the reward, even if the service also sends a number of credits',
    { reward_type: 'vip_days', vip_days: '7', word_count: 5000 },
    '7 天会员',
  ],
  ['credits if the service does not say which kind of reward it gives', { word_count: 5000 }, '5000 字包'],
  ['no VIP days if the service does not say which kind of reward it gives', { vip_days: 7 }, ''],
  ['nothing if the reward is 0 credits', { word_count: 0 }, ''],
  ['nothing until the app has loaded the reward', undefined, ''],
])('for the registration of an invited friend, the user is promised %s', (_, config, gifts) => {
  const text = registrationRewardText(config)
  expect(text).toBe(gifts && `好友通过你的邀请码注册成功，你可获得 ${gifts}`)
})

test.each([
  ['shows the share without superfluous zeros', { commission_rate: '12.50' }, [], '12.5%'],
  [
    'shows the share that belongs to the level of the user',
    { commission_rate: 10 },
    [{ commission_rate: 8 }],
    '10%',
  ],
  [
    'shows the share of the lowest level if the user has no level yet',
    {},
    [{ commission_rate: 8 }, { commission_rate: 9 }],
    '8%',
  ],
  ['is hidden if the service does not say how large the share is', null, [{}], ''],
  ['is hidden if the service sends nothing about such shares', undefined, [], ''],
])('the user earns a share of what invited friends pay: the text about this %s', (_, level, levels, rate) => {
  const text = commissionText(level, levels)
  if (rate) expect(text).toContain(`订单实付金额的 ${rate} 作为返佣`)
  else expect(text).toBe('')
})
