import { expect, test } from 'vitest'
import { commissionText, registrationRewardText } from './reward-texts'

test.each([
  [{ reward_type: 'both', vip_days: 3, word_count: '5000' }, '3 天会员 + 5000 字包'],
  [{ reward_type: 'vip_days', vip_days: '7', word_count: 5000 }, '7 天会员'],
  [{ word_count: 5000 }, '5000 字包'],
  [{ vip_days: 7 }, ''],
  [{ word_count: 0 }, ''],
  [undefined, ''],
])('with the settings %o, a user whose friend registers gets the reward "%s"', (config, gifts) => {
  const text = registrationRewardText(config)
  expect(text).toBe(gifts && `好友通过你的邀请码注册成功，你可获得 ${gifts}`)
})

test.each([
  [{ commission_rate: '12.50' }, [], '12.5%'],
  [{ commission_rate: 10 }, [{ commission_rate: 8 }], '10%'],
  [{}, [{ commission_rate: 8 }, { commission_rate: 9 }], '8%'],
  [null, [{}], ''],
  [undefined, [], ''],
])(
  'with the invitation level %o (all levels: %o), a user gets the share "%s" of what invited friends pay',
  (level, levels, rate) => {
    const text = commissionText(level, levels)
    if (rate) expect(text).toContain(`订单实付金额的 ${rate} 作为返佣`)
    else expect(text).toBe('')
  },
)
