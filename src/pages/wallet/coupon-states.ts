export const couponStates = { unused: '未使用', used: '已使用', expired: '已过期' }
export type CouponState = keyof typeof couponStates
