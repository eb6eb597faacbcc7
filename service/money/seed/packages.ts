import type { GoodsType, WelfarePackage } from '../../../src/api/records/order.ts'

/**
 * Everything that can be bought, by type. The price of 啾币 (coins for gifts) is in fen, all other prices are in yuan.
 */
export const seedPackages = (): Record<GoodsType, WelfarePackage[]> => ({
  combined: [
    {
      id: 1,
      name: '创作月卡',
      description: '每天写一点，正好够用',
      badge: '最受欢迎',
      price: 30,
      original_price: 45,
      vip_days: 30,
      word_count: 200_000,
    },
    { id: 2, name: '创作季卡', price: 78, original_price: 135, vip_days: 90, word_count: 660_000 },
    {
      id: 3,
      name: '创作年卡',
      description: '写完一部长篇的时间',
      badge: '每月低至22元',
      badge_color: '#3b82f6',
      price: 268,
      original_price: 540,
      vip_days: 365,
      word_count: 3_000_000,
    },
  ],
  word: [
    { id: 11, name: '试写包', price: '9.90', word_count: 50_000 },
    { id: 12, name: '短篇包', description: '约四篇两万字短篇', price: 28, word_count: 200_000 },
    { id: 13, name: '长篇包', badge: '加赠12%', price: 128, original_price: 140, word_count: 1_120_000 },
    { id: 14, name: '连载包', price: 258, word_count: 2_400_000 },
  ],
  vip: [
    { id: 21, name: '会员月卡', price: 18, days: 30 },
    { id: 22, name: '会员季卡', badge: '省9元', price: 45, original_price: 54, days: 90 },
    { id: 23, name: '会员年卡', price: 158, original_price: 216, days: 365 },
  ],
  chirp: [
    { id: 31, title: '60 啾币', price_cents: 600, coins: 60 },
    { id: 32, title: '300 啾币', price_cents: 3000, coins: 300, description: '够送一份「灯火」' },
    { id: 33, title: '1,280 啾币', price_cents: 12_800, coins: 1280, badge: '常买' },
    { id: 34, title: '3,280 啾币', price_cents: 32_800, coins: 3280 },
  ] as unknown as WelfarePackage[],
})

export const membershipAgreement = `一、服务内容
会员有效期内，你可以使用全部创作工具。字包用于支付 AI 生成所消耗的字数，购买后长期有效。

二、开通与续费
会员自支付成功起生效；有效期内再次购买的，天数顺延。我们不会自动续费，每一次付款都由你亲自确认。

三、优惠券
每笔订单可使用一张优惠券，以券面注明的范围和有效期为准。未支付的订单关闭后，优惠券仍可使用。

四、退款
虚拟权益一经使用不支持退款。因系统故障造成的重复扣款，我们会在核实后原路退回。

五、账号使用
会员权益仅限本人账号使用，请勿转让、出租或转售。

六、协议变更
协议如有调整，我们会提前在公告中说明。继续使用即表示你接受调整后的内容。`
