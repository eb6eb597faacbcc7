import { expect, test } from 'vitest'
import { commissionText, registrationRewardText } from './reward-texts'

test.each([
  [
    'VIP days and credits if the service gives both',
    { reward_type: 'both', vip_days: 3, word_count: '5000' },
    '3 天会员 + 5000 字包',
  ],
  [
    'only VIP days if the service gives these, even if its settings also contain a number of credits',
    { reward_type: 'vip_days', vip_days: '7', word_count: 5000 },
    '7 天会员',
  ],
  ['credits if the service does not say which kind of reward it gives', { word_count: 5000 }, '5000 字包'],
  ['nothing if the settings contain VIP days, but do not say that these are the reward', { vip_days: 7 }, ''],
  ['nothing if the reward is 0 credits', { word_count: 0 }, ''],
  ['nothing until the settings are loaded', undefined, ''],
])('for the registration of an invited friend, the user is promised %s', (_, config, gifts) => {
  const text = registrationRewardText(config)
  expect(text).toBe(gifts && `好友通过你的邀请码注册成功，你可获得 ${gifts}`)
})

test.each([
  ['shows the share without superfluous zeros', { commission_rate: '12.50' }, [], '12.5%'],
  [
    'shows the share for the level of the user, even if the share for the first level is another one',
    { commission_rate: 10 },
    [{ commission_rate: 8 }],
    '10%',
  ],
  [
    'shows the share for the first level if the service sends none for the level of the user',
    {},
    [{ commission_rate: 8 }, { commission_rate: 9 }],
    '8%',
  ],
  ['is hidden if the service sends no share for any level', null, [{}], ''],
  ['is hidden if the service sends no levels', undefined, [], ''],
])('the user earns a share of what invited friends pay: the text about this %s', (_, level, levels, rate) => {
  const text = commissionText(level, levels)
  if (rate) expect(text).toContain(`订单实付金额的 ${rate} 作为返佣`)
  else expect(text).toBe('')
})
